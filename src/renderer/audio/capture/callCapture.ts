import type { CallSource, SendAudioEvent } from '@common/voice/audioProtocol';
import { type Capture, openCapture } from '@renderer/shared/audio/captureGraph';
import { BothSides, microphoneFailure } from './bothSides';
import { Chunker } from './chunker';

/** Streams the two sides of a call, each through a graph of its own. */
export class CallCapture {
  private sides: BothSides | null = null;
  private captures: Capture[] = [];
  private pendingStart: Promise<void> | null = null;
  private isListening = false;
  private isStopWaiting = false;

  constructor(private readonly send: SendAudioEvent) {}

  async start(microphoneLabel: string | null): Promise<void> {
    // Started, stopped and started again while the devices were still opening: the first start serves.
    if (this.isStopWaiting) {
      this.isStopWaiting = false;
      return;
    }
    if (this.isListening || this.pendingStart) {
      this.fail('Already listening to a call');
      return;
    }
    this.pendingStart = BothSides.open(microphoneLabel, 'Call listening').then(
      (sides) => this.listen(sides),
      (error) => this.fail(microphoneFailure(error)),
    );
    await this.pendingStart;
    this.pendingStart = null;
  }

  async stop(): Promise<void> {
    // Without a start to wait for, the stop is immediate, so that a start right behind it is not refused.
    if (this.pendingStart) {
      this.isStopWaiting = true;
      await this.pendingStart;
      if (!this.isStopWaiting) return;
      this.isStopWaiting = false;
    }
    this.release();
    this.send({ type: 'callListeningStopped' });
  }

  private async listen(sides: BothSides): Promise<void> {
    this.sides = sides;
    try {
      const you = await this.captureSide(sides.micStream, 'you');
      if (sides.systemStream) await this.captureSide(sides.systemStream, 'them');
      this.isListening = true;
      this.send({ type: 'callListeningStarted', isSystemAudioCaptured: sides.isSystemAudioCaptured });
      sides.watch({
        onMicrophoneReplaced: (stream) => you.switchTo(stream),
        onMicrophoneLost: (message) => this.abandon(message),
        onSystemAudioEnded: () => this.send({ type: 'callSystemAudioEnded' }),
      });
    } catch (error) {
      this.abandon(`Couldn't listen to the call: ${error}`);
    }
  }

  private async captureSide(stream: MediaStream, source: CallSource): Promise<Capture> {
    const chunker = new Chunker((pcm16Data) => this.send({ type: 'callAudioChunk', source, pcm16Data }));
    const capture = await openCapture(stream, (block) => {
      // The first side flows while the second is still opening, and no chunk may come before the started event.
      if (this.isListening) chunker.push(block);
    });
    this.captures.push(capture);
    return capture;
  }

  private abandon(message: string): void {
    this.release();
    this.fail(message);
  }

  private release(): void {
    this.isListening = false;
    for (const capture of this.captures.splice(0)) capture.close();
    this.sides?.release();
    this.sides = null;
  }

  private fail(message: string): void {
    this.send({ type: 'callListeningError', message });
  }
}
