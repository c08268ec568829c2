import { ProgramDecoder } from './programDecoder';
import { type DrawBeat, splitProgram } from './splitProgram';

type BeatHandlers = {
  /** A beat's line is complete, as a rule long before its code is. */
  onSay(beatIndex: number, text: string): void;
  onBeat(beat: DrawBeat): void;
};

/** Raises each line and each beat of one draw call once, as early as its streamed input allows. */
export class DrawProgramStream {
  private readonly decoder = new ProgramDecoder();
  private readonly saidBeats = new Set<number>();
  private readonly ranBeats = new Set<number>();
  private latestProgram = '';
  private isFinished = false;

  constructor(private readonly handlers: BeatHandlers) {}

  /** Takes all of the call's input JSON so far. */
  push(partialJSON: string): void {
    if (this.isFinished) return;
    const decoded = this.decoder.read(partialJSON);
    if (!decoded) return;
    this.latestProgram = decoded.program;
    this.advance();
  }

  /** Without a usable `finalProgram`, as when the reply was cut off, what was streamed is the program. */
  finish(finalProgram: string | null): void {
    if (this.isFinished) return;
    this.isFinished = true;
    if (finalProgram && finalProgram.length >= this.latestProgram.length) this.latestProgram = finalProgram;
    this.advance();
  }

  private advance(): void {
    for (const beat of splitProgram(this.latestProgram, this.isFinished)) {
      if (beat.say && !this.saidBeats.has(beat.index)) {
        this.saidBeats.add(beat.index);
        this.handlers.onSay(beat.index, beat.say);
      }
      if (beat.isComplete && !this.ranBeats.has(beat.index)) {
        this.ranBeats.add(beat.index);
        this.handlers.onBeat(beat);
      }
    }
  }
}
