/*
 * Runs a voice recording from opening the microphone to the cloud's answer and publishes each step
 * in a store that components can subscribe to. `start` opens the recorder and a ticker; `finish`
 * stops both, checks the samples and sends them as WAV; `reset` abandons everything. Since opening
 * and sending take time, each remembers the attempt it belongs to and drops its result if a reset
 * came in between.
 */
import { secondMs } from '@common/durations';
import type { VoiceEnrollmentResult } from '@common/meetings/meetingsState';
import { captureSampleRate, computeRootMeanSquare } from '@common/voice/pcm';
import { encodeWav } from '@common/voice/wav';
import { createStore } from 'zustand';
import { startVoiceRecorder, type VoiceRecorder } from './voiceRecorder';

export const targetSeconds = 30;
export const minimumSeconds = 15;
const maximumSeconds = 45;
/** The samples lag a little behind the clock that lets the user finish. */
const graceSeconds = 0.5;
const silentLevel = 0.004;
/**
 * With a tick every 90 ms, 14 bars show about the last 1.3 seconds.
 */
const levelBarCount = 14;
const levelGain = 9;
const tickMs = 90;

export type EnrollmentPhase = 'ready' | 'starting' | 'recording' | 'sending' | 'enrolled' | 'failed';

export interface EnrollmentView {
  phase: EnrollmentPhase;
  message: string | null;
  elapsedSeconds: number;
  /** From 0 to 1, the newest last. */
  levels: number[];
}

const readyView: EnrollmentView = {
  phase: 'ready',
  message: null,
  elapsedSeconds: 0,
  levels: Array.from({ length: levelBarCount }, () => 0),
};

/** Records the reading, checks it and hands it over as the voice print. */
export class Enrollment {
  readonly view = createStore<EnrollmentView>(() => readyView);
  /**
   * Set only while recording. Recorder and ticker are kept as one, so neither can be let go
   * without the other.
   */
  private running: { recorder: VoiceRecorder; ticker: ReturnType<typeof setInterval> } | null = null;
  private latestLevel = 0;
  /** Grows at every reset: a microphone or an answer that comes after one is not wanted any more. */
  private attempt = 0;

  async start(microphoneLabel: string | null): Promise<void> {
    this.reset();
    // Read after the reset, which has just raised it; read before, it would never match.
    const { attempt } = this;
    this.view.setState({ phase: 'starting' });
    try {
      const recorder = await startVoiceRecorder(microphoneLabel, (level) => {
        this.latestLevel = level;
      });
      // Without the cancel, a microphone that opens after a reset would stay open with nothing
      // holding on to it.
      if (attempt === this.attempt) this.record(recorder);
      else recorder.cancel();
    } catch (error) {
      console.warn('⚠️ Could not open the microphone for the voice print:', error);
      if (attempt === this.attempt) this.fail("Couldn't open the microphone. Check it's connected, then try again.");
    }
  }

  async finish(): Promise<void> {
    // Taking the recorder makes a second call harmless: if Done and the 45-second limit both come,
    // the later one finds none and returns.
    const samples = this.takeRecorder()?.stop();
    if (!samples) return;
    const problem = problemWith(samples);
    if (problem) return this.fail(problem);

    const { attempt } = this;
    this.view.setState({ phase: 'sending' });
    const { isEnrolled, message } = await sendVoicePrint(samples);
    // After a reset the view belongs to a newer attempt, and a late answer must not overwrite it.
    if (attempt !== this.attempt) return;
    if (isEnrolled) this.view.setState({ phase: 'enrolled' });
    else this.fail(message ?? "That didn't work. Try once more.");
  }

  /** Closes the microphone and drops what it heard. */
  reset(): void {
    this.attempt++;
    this.takeRecorder()?.cancel();
    this.view.setState(readyView);
  }

  private record(recorder: VoiceRecorder): void {
    const startedAt = performance.now();
    // Measured from the start time and not by counting ticks, because intervals can come late.
    const ticker = setInterval(() => this.tick((performance.now() - startedAt) / secondMs), tickMs);
    this.running = { recorder, ticker };
    this.view.setState({ phase: 'recording' });
  }

  private tick(elapsedSeconds: number): void {
    // Speech levels are small, so they are raised for the bars: 0.05 becomes 0.45, while 0.2 would
    // be 1.8 and is held at 1.
    const newest = Math.min(1, this.latestLevel * levelGain);
    // Dropping the oldest for each new one keeps the number of bars constant.
    this.view.setState(({ levels }) => ({ elapsedSeconds, levels: [...levels.slice(1), newest] }));
    if (elapsedSeconds >= maximumSeconds) void this.finish();
  }

  /**
   * Hands the recorder over to the caller, who must stop or cancel it. With nothing running it
   * returns undefined, and `clearInterval` ignores the missing ticker.
   */
  private takeRecorder(): VoiceRecorder | undefined {
    const { running } = this;
    this.running = null;
    clearInterval(running?.ticker);
    return running?.recorder;
  }

  private fail(message: string): void {
    // The store merges this in, so the time and levels reached stay visible until the next `start`
    // resets them.
    this.view.setState({ phase: 'failed', message });
  }
}

function problemWith(samples: Float32Array): string | null {
  // Counts recorded samples, not clock time: the bound is 15 − 0.5 = 14.5 seconds. It comes before
  // the silence check, so a short, silent recording is called short.
  if (samples.length / captureSampleRate < minimumSeconds - graceSeconds) {
    return 'That was a little short. Read the whole passage, about 30 seconds.';
  }
  const isSilent = computeRootMeanSquare(samples) < silentLevel;
  return isSilent ? "Pavu couldn't hear you. Move closer to the mic and try again." : null;
}

/**
 * Gives a failed call the same shape as a refusal, so `finish` always leaves the sending phase by
 * one path.
 */
async function sendVoicePrint(samples: Float32Array): Promise<VoiceEnrollmentResult> {
  try {
    return await pavu.enrollVoice(encodeWav(samples, captureSampleRate));
  } catch {
    return { isEnrolled: false, message: "Couldn't reach Pavu Cloud. Check your connection and try again." };
  }
}
