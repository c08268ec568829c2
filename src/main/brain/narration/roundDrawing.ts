/*
 * Turns the JSON of draw calls, as it streams in, into spoken lines and drawn beats. Partial input
 * goes into one program stream per call, whose callbacks speak through the narration and the
 * turn's speech and pass beats to the toolkit. Finished calls are matched to those streams by
 * position alone, so both must arrive in the same order. Once the scene's signal is aborted, the
 * callbacks do nothing.
 */
import { errorMessage } from '@common/errors';
import { spokenLengthOf } from '@common/voice/spokenLength';
import { DrawProgramStream } from '../drawProgram/drawProgramStream';
import { continues } from '../drawProgram/programDecoder';
import type { DrawBeat } from '../drawProgram/splitProgram';
import type { ToolUseBlock } from '../messages';
import type { TurnToolkit } from '../tools/turnToolkit';
import type { RoundNarration } from './roundNarration';
import type { TurnSpeech } from './turnSpeech';

type DrawStreamEntry = { stream: DrawProgramStream; lastJSON: string };
type RoundScene = { turnId: string; roundIndex: number; signal: AbortSignal };

/** The draw calls of one round: speaks their lines as they stream in, and hands their beats to the director. */
export class RoundDrawing {
  beatsThisRound = 0;
  linesSaidThisRound = 0;
  private readonly drawStreams: DrawStreamEntry[] = [];
  private finishedCallCount = 0;

  constructor(
    private readonly toolkit: TurnToolkit,
    private readonly speech: TurnSpeech,
    private readonly narration: RoundNarration,
    private readonly scene: RoundScene,
  ) {}

  push(partialJSON: string): void {
    const entry = this.streamFor(partialJSON);
    entry.lastJSON = partialJSON;
    entry.stream.push(partialJSON);
  }

  /** Runs what is left of the next draw call; the calls must come in the order of the response. */
  finishCall({ input }: ToolUseBlock): void {
    // A call that never streamed finds no entry at its position and opens one, which keeps the
    // count and the list in step: with one stream open, the second call finds nothing at index 1.
    const { stream } = this.drawStreams[this.finishedCallCount++] ?? this.openDrawStream();
    stream.finish(typeof input.program === 'string' ? input.program : null);
  }

  finishAll(drawCalls: ToolUseBlock[]): void {
    for (const call of drawCalls) this.finishCall(call);
    for (const { stream } of this.drawStreams) stream.finish(null);
  }

  /** Input that does not continue the last belongs to another call, which must not draw ahead of the last one's end. */
  private streamFor(partialJSON: string): DrawStreamEntry {
    const latest = this.drawStreams.at(-1);
    if (latest && continues(partialJSON, latest.lastJSON)) return latest;
    latest?.stream.finish(null);
    return this.openDrawStream();
  }

  private openDrawStream(): DrawStreamEntry {
    const { turnId, roundIndex, signal } = this.scene;
    const callKey = `${turnId}-${roundIndex}-${this.drawStreams.length}`;
    // Filled by a beat's line and read when the beat itself arrives, which ties the drawing to
    // where its line starts. A beat without a line takes the end of what was said so far.
    const offsetsByBeat = new Map<number, number>();
    let hasBegun = false;

    const stream = new DrawProgramStream({
      onSay: (beatIndex, text) => {
        if (!signal.aborted) offsetsByBeat.set(beatIndex, this.speak(text));
      },
      onBeat: (beat) => {
        if (signal.aborted) return;
        this.beatsThisRound++;
        // A failed start is tried again at the next beat, and a successful one is not repeated.
        // Beats that come before it are counted but not drawn.
        hasBegun ||= this.tryToBegin(callKey);
        if (hasBegun) this.draw(beat, offsetsByBeat.get(beat.index) ?? this.speech.spokenWords.length);
      },
    });
    const entry = { stream, lastJSON: '' };
    this.drawStreams.push(entry);
    return entry;
  }

  private speak(line: string): number {
    this.linesSaidThisRound++;
    // Must precede the step: the milestone may itself be spoken, and the offset has to count its
    // words.
    this.narration.speakMilestone();
    return this.speech.speakStep(line);
  }

  private tryToBegin(callKey: string): boolean {
    try {
      this.toolkit.beginDrawing({ turnKey: this.scene.turnId, callKey });
      return true;
    } catch (error) {
      console.warn('⚠️ Could not start drawing:', errorMessage(error));
      return false;
    }
  }

  private draw(beat: DrawBeat, atSpokenOffset: number): void {
    const sayLength = spokenLengthOf(beat.say ?? '');
    try {
      this.toolkit.drawing.runBeat({ beat, atSpokenOffset, sayLength, speak: (text) => this.speak(text) });
    } catch (error) {
      console.warn('⚠️ Could not draw a beat:', errorMessage(error));
    }
  }
}
