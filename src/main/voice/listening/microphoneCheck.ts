/*
 * Runs one check from opening the microphone to a verdict. Chunks from the lease go to a probe,
 * which ends the listening with a problem or an utterance; the utterance goes to a local
 * recognition session, and its text is judged. `state` changes through `update`, which emits the
 * new object. Microphone, watchdog and session are let go together by `release`, which runs before
 * a new start, before transcribing and before a failure is shown.
 */
import { EventEmitter } from 'node:events';
import { errorMessage } from '@common/errors';
import { redactSecrets } from '@common/redactSecrets';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { idleMicCheckState, type MicCheckProblem, type MicCheckState } from '@common/voice/micCheckState';
import { hasMicrophonePermission } from '@main/shell/permissions/microphonePermission';
import { Timer } from '@main/shell/timing';
import { LocalSpeechRecognitionProvider } from '../recognition/localSpeechRecognition';
import { PendingSession } from '../recognition/pendingSession';
import { ownNameKeyterms } from '../vocabulary/keyterms';
import { MicrophoneLease } from './microphoneLease';
import { MicrophoneProbe } from './microphoneProbe';

const watchdogIntervalMs = 500;
/**
 * Compared on the watchdog's ticks, so a gap that starts on a tick is noticed at 3000 ms, not
 * 2500.
 */
const maximumChunkGapMs = 2500;
/** A Bluetooth headset, or any microphone on a busy computer, takes seconds to open. */
const maximumOpeningMs = 10_000;
/**
 * Whole words, in either case: "hi" matches, "this" does not.
 */
const expectedPhrasePattern = /\b(?:hear|hey|hi|hello|pavu|pavo|pavoo|pabu)\b/i;

/** Onboarding's "can you hear me?": listens for one utterance and transcribes it, always on this machine. */
export class MicrophoneCheck extends EventEmitter<{ change: [MicCheckState] }> {
  private readonly provider = new LocalSpeechRecognitionProvider();
  private readonly microphone = new MicrophoneLease((event) => this.handleAudioEvent(event));
  private readonly watchdog = new Timer();
  private state = idleMicCheckState;
  private probe = new MicrophoneProbe();
  private session: PendingSession | null = null;
  /**
   * Time in ms after which the watchdog gives up on the next chunk. It has no effect while the
   * watchdog is stopped.
   */
  private nextChunkDueAt = 0;

  /**
   * False from the moment transcription starts, since the microphone is closed by then.
   */
  get isActive(): boolean {
    return this.microphone.isMicrophoneRunning;
  }

  getState(): MicCheckState {
    return this.state;
  }

  /** `isAuto` says that the user has chosen no microphone, so a silent one may be swapped for another. */
  start(microphoneLabel: string | null, { isAuto }: { isAuto: boolean }): void {
    // The lease ignores a start while it is held, so without this a restart would keep the old
    // microphone.
    this.release();
    if (!hasMicrophonePermission()) {
      this.update({ ...idleMicCheckState, phase: 'problem', problem: 'no-permission' });
      return;
    }

    this.probe = new MicrophoneProbe();
    this.nextChunkDueAt = Date.now() + maximumOpeningMs;
    this.watchdog.repeat(watchdogIntervalMs, () => {
      if (Date.now() > this.nextChunkDueAt) this.fail(this.probe.hasHeardSound ? 'error' : 'silent');
    });
    this.microphone.start({ preferredMicrophoneLabel: microphoneLabel, allowSilentDeviceRescue: isAuto });
    this.update({ ...idleMicCheckState, phase: 'starting', microphoneLabel });
  }

  stop(): void {
    this.release();
    if (this.state.phase !== 'idle') this.update(idleMicCheckState);
  }

  private handleAudioEvent(event: AudioEvent): void {
    switch (event.type) {
      case 'microphoneStarted':
        // Whatever came before this was from another device, such as the last sound of the one just closed.
        this.probe = new MicrophoneProbe();
        // Set outright, without `Math.max`: once the device is open, the long allowance for
        // opening ends.
        this.nextChunkDueAt = Date.now() + maximumChunkGapMs;
        this.update({ phase: 'listening', microphoneLabel: event.microphoneLabel });
        break;
      case 'microphoneSwitched':
        // The new device has to open too, so it gets the long allowance until its own start is
        // reported.
        this.nextChunkDueAt = Date.now() + maximumOpeningMs;
        this.update({ switchedFromLabel: event.fromLabel, microphoneLabel: event.toLabel });
        break;
      case 'microphoneError':
        console.warn(`🎙️ Mic check could not open the microphone: ${event.message}`);
        this.fail(/NotAllowed|Permission/i.test(event.message) ? 'no-permission' : 'error');
        break;
      case 'microphoneChunk':
        this.hear(event.pcm16Data);
        break;
    }
  }

  private hear(chunk: Uint8Array): void {
    // A chunk may extend the limit but not shorten it. One that arrives 100 ms into opening would
    // otherwise cut the 10000 ms to 2600.
    this.nextChunkDueAt = Math.max(this.nextChunkDueAt, Date.now() + maximumChunkGapMs);
    const { meter, problem, utterance } = this.probe.measurePCM16Chunk(chunk);
    this.update({ phase: 'listening', ...meter });
    if (problem) this.fail(problem);
    else if (utterance) this.transcribe(utterance);
  }

  private transcribe(utterance: Uint8Array[]): void {
    // Closes the microphone. It has to come before the new session is stored, because `release`
    // cancels the stored one.
    this.release();
    const onError = (error: unknown) => {
      console.warn(`🎙️ Mic check transcription failed: ${errorMessage(error)}`);
      this.fail('error');
    };
    this.session = new PendingSession(this.provider, {
      keyterms: ownNameKeyterms,
      onFinalTranscriptReady: (text) => this.judge(text.trim()),
      onError,
    });
    this.session.opened.catch(onError);
    for (const chunk of utterance) this.session.appendPCM16Audio(chunk);
    this.session.requestFinalTranscript();
    this.update({ phase: 'transcribing', level: 0 });
  }

  private judge(transcript: string): void {
    // An empty transcript ends here too, as does one with no Latin letter.
    if (!/[a-z]/i.test(transcript)) {
      this.fail('unclear');
      return;
    }
    const isMatch = expectedPhrasePattern.test(transcript);
    console.log(`🎙️ Mic check heard: "${redactSecrets(transcript)}"${isMatch ? ' ✓' : ''}`);
    this.update({ phase: 'heard', transcript, isMatch });
  }

  /**
   * Fields not named here, such as `microphoneLabel` and `isLevelLow`, keep their last value.
   */
  private fail(problem: MicCheckProblem): void {
    this.release();
    this.update({ phase: 'problem', problem, level: 0, isSpeechDetected: false });
  }

  private release(): void {
    this.watchdog.stop();
    this.microphone.stop();
    this.session?.cancel();
    this.session = null;
  }

  private update(changes: Partial<MicCheckState>): void {
    this.state = { ...this.state, ...changes };
    this.emit('change', this.state);
  }
}
