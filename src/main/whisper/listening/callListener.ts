/*
 * Runs one call at a time, from starting the audio capture to letting everything go. Sound arrives
 * as `audioWindowBridge` events and goes to the `CallSide` of its speaker; finished lines come
 * back through the side's handlers into a `CallTranscript`, and each change is announced with a
 * freshly built state. `pendingStart` and `call` decide the phase, and every way of ending a call
 * passes through `release`, which clears both.
 */
import { EventEmitter } from 'node:events';
import { hourMs, minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { StartOutcome } from '@common/startOutcome';
import { countOf } from '@common/text';
import type { AudioEvent, CallSource } from '@common/voice/audioProtocol';
import type { CallListeningState, CallSegment } from '@common/whisper/callListening';
import { Timer } from '@main/shell/timing';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { withReason } from '../withReason';
import { formatCallBlock } from './callBlock';
import { type CallRecognition, CallSide } from './callSide';
import { CallTranscript } from './callTranscript';
import { startCallCapture } from './startCallCapture';

const silenceStopMs = 12 * minuteMs;
const maximumCallMs = 3 * hourMs;
const interimEmitGapMs = 120;
const recentSegmentCount = 6;

export interface CallListenerHost extends CallRecognition {
  preferredMicrophoneLabel(): string | null;
}

interface CallListenerEvents {
  change: [CallListeningState];
  /** A line that was added, or that grew. */
  segment: [CallSegment];
  /** After a long silence, at the time limit or on an audio failure. The listener has forgotten the transcript. */
  stoppedByItself: [reason: string, transcript: readonly CallSegment[]];
}

/** All that lives from one start to the next stop. */
interface Call {
  startedAt: number;
  isSystemAudioCaptured: boolean;
  sides: Record<CallSource, CallSide>;
  transcript: CallTranscript;
}

/** Keeps a running two-sided transcript of a call. Its words never reach the log. */
export class CallListener extends EventEmitter<CallListenerEvents> {
  /**
   * Set while the capture is being started. Aborting it is how a stop reaches a `start` that is
   * still waiting.
   */
  private pendingStart: AbortController | null = null;
  private call: Call | null = null;
  /**
   * Outlives the call, so that the idle state can still tell why listening failed; the next start
   * clears it.
   */
  private error: string | null = null;
  /**
   * This and the next two flags belong to the listener, not to a call: they can change while none
   * is running and hold for the next one.
   */
  private isPavuSpeaking = false;
  private isUserTalkingToPavu = false;
  private isUserPaused = false;
  private lastInterimEmitAt = 0;
  private readonly silenceTimer = new Timer();
  private readonly maximumLengthTimer = new Timer();
  private readonly interimTimer = new Timer();

  constructor(private readonly host: CallListenerHost) {
    super();
  }

  get state(): CallListeningState {
    const { call, error } = this;
    const phaseWithoutCall = this.pendingStart ? 'starting' : 'idle';
    return {
      phase: call ? 'listening' : phaseWithoutCall,
      startedAt: call?.startedAt ?? null,
      isSystemAudioCaptured: call?.isSystemAudioCaptured ?? false,
      recentSegments: this.transcript.slice(-recentSegmentCount),
      interim: { you: call?.sides.you.interim ?? '', them: call?.sides.them.interim ?? '' },
      isLive: call !== null && (call.sides.you.isLive || call.sides.them.isLive),
      error,
    };
  }

  get transcript(): readonly CallSegment[] {
    return this.call?.transcript.segments ?? [];
  }

  async start(): Promise<StartOutcome> {
    if (this.call) return { isStarted: true, message: "I'm already listening along." };
    // The first start is still undecided, so its success isn't promised here; a second capture
    // would only compete with it.
    if (this.pendingStart) return { isStarted: true, message: 'Starting to listen.' };
    this.pendingStart = new AbortController();
    // Kept in a local because `pendingStart` may be null, or belong to a newer start, by the time
    // the wait is over.
    const { signal } = this.pendingStart;
    this.error = null;
    this.emitChange();
    try {
      const { isSystemAudioCaptured } = await startCallCapture(this.host.preferredMicrophoneLabel(), signal);
      // A stop may have come just as the capture succeeded. Without this check a call would begin
      // after the user was told that it had stopped.
      signal.throwIfAborted();
      this.beginCall(isSystemAudioCaptured);
      const message = isSystemAudioCaptured
        ? 'Listening along to the call, both sides.'
        : "Listening, but only to your side: the call's audio couldn't be heard. Screen Recording permission is needed for that.";
      return { isStarted: true, message };
    } catch (error) {
      // The stop has already released everything. Releasing again here could tear down a newer
      // start.
      if (signal.aborted) return { isStarted: false, message: 'Stopped before listening began.' };
      console.warn('⚠️ Could not listen to the call:', errorMessage(error));
      this.release(errorMessage(error));
      return { isStarted: false, message: `I couldn't listen to the call: ${errorMessage(error)}` };
    }
  }

  stop(reason?: string): string {
    if (!this.call && !this.pendingStart) return "I wasn't listening to a call.";
    this.endCall(reason, null);
    return `${withReason('Stopped listening', reason)}.`;
  }

  /** A private aside: neither side is heard. */
  setPaused(isPaused: boolean): void {
    this.isUserPaused = isPaused;
    this.applyPauses();
  }

  /** The system's sound would carry Pavu's own voice. */
  setPavuSpeaking(isSpeaking: boolean): void {
    this.isPavuSpeaking = isSpeaking;
    this.applyPauses();
  }

  /** Those words are a question for Pavu, and no part of the call. */
  setUserTalkingToPavu(isTalking: boolean): void {
    this.isUserTalkingToPavu = isTalking;
    this.applyPauses();
  }

  formatCallBlock(): string {
    return formatCallBlock(this.state, this.transcript);
  }

  private beginCall(isSystemAudioCaptured: boolean): void {
    // Both sides are opened even without system audio; theirs then simply gets no sound.
    const sides = { you: this.openSide('you'), them: this.openSide('them') };
    this.call = { startedAt: Date.now(), isSystemAudioCaptured, sides, transcript: new CallTranscript() };
    this.pendingStart = null;
    // The sides start unpaused, so flags that were set before the call have to be passed on now.
    this.applyPauses();
    audioWindowBridge.on('audioEvent', this.handleAudioEvent).on('crashed', this.handleAudioFailure);
    this.resetSilenceTimer();
    // Runs from the start of the call and, unlike the silence timer, isn't pushed back by speech.
    this.maximumLengthTimer.start(maximumCallMs, () => this.stopByItself('the three-hour limit'));
    const micOnly = isSystemAudioCaptured ? '' : ' (mic only: system audio unavailable)';
    console.log(`📞 Listening along to the call${micOnly}${this.state.isLive ? ', live' : ''}`);
    this.emitChange();
  }

  private openSide(speaker: CallSource): CallSide {
    return new CallSide(speaker, this.host, {
      // The time is that of the finished utterance, not of its first word. Merging and echo
      // matching compare these times.
      onUtterance: (text) => this.addSegment({ speaker, text, at: Date.now() }),
      onSpeech: () => this.resetSilenceTimer(),
      onInterimChange: () => this.emitInterimChange(),
      onLiveChange: () => this.emitChange(),
    });
  }

  /**
   * An arrow function in a field, as is the failure handler, so that `off` gets the very function
   * that `on` was given.
   */
  private readonly handleAudioEvent = (event: AudioEvent): void => {
    if (event.type === 'callAudioChunk') this.call?.sides[event.source].push(event.pcm16Data);
    if (event.type === 'callListeningError') this.handleAudioFailure(event.message);
    if (event.type === 'callSystemAudioEnded' && this.call) {
      // The call goes on with the microphone. From here on the brain is told that it hears one
      // side, and echoes are no longer looked for.
      this.call.isSystemAudioCaptured = false;
      this.emitChange();
    }
  };

  private readonly handleAudioFailure = (message: string): void => this.stopByItself(message, message);

  private addSegment(piece: CallSegment): void {
    // A side may still deliver words while it is being closed, or after.
    if (!this.call) return;
    const { transcript, isSystemAudioCaptured } = this.call;
    this.resetSilenceTimer();
    // Has to run before `add`: besides judging the new piece, `dropEcho` may remove an earlier
    // microphone line that this piece replaces.
    if (isSystemAudioCaptured && transcript.dropEcho(piece)) {
      // The dropped words have also left the side's interim text, so the panel needs a change even
      // though no line was added.
      this.emitInterimChange();
      return;
    }
    console.log(`📞 ${piece.speaker}: ${countOf(piece.text.length, 'character')}`);
    // `add` gives back the whole line, which is longer than the piece when it continued the last
    // one.
    this.emit('segment', transcript.add(piece));
    this.emitChange();
  }

  /**
   * Works each side out from all the flags, so lifting one pause can't undo another: when Pavu
   * falls silent during a private aside, their side stays paused.
   */
  private applyPauses(): void {
    this.call?.sides.you.setPaused(this.isUserPaused || this.isUserTalkingToPavu);
    this.call?.sides.them.setPaused(this.isUserPaused || this.isPavuSpeaking);
  }

  private resetSilenceTimer(): void {
    this.silenceTimer.start(silenceStopMs, () => this.stopByItself('nobody has spoken for a while'));
  }

  private stopByItself(reason: string, error: string | null = null): void {
    // Taken before `endCall`, which clears the call; read afterwards it would be empty.
    const { transcript } = this;
    this.endCall(reason, error);
    this.emit('stoppedByItself', reason, transcript);
  }

  private endCall(reason: string | undefined, error: string | null): void {
    // Worked out while the call is still there. 90 seconds round to 2 min, and a start that never
    // became a call counts as 0.
    const minutes = this.call ? Math.round((Date.now() - this.call.startedAt) / minuteMs) : 0;
    // Must come before `release`, which forgets the controller and would leave the waiting `start`
    // to go on.
    this.pendingStart?.abort();
    this.release(error);
    console.log(withReason(`📞 Stopped listening to the call after ${minutes} min`, reason));
  }

  /**
   * Also serves a start that failed, so a call may or may not exist. The bridge is unhooked first
   * and `call` is cleared before the last change goes out, which therefore shows the idle state.
   */
  private release(error: string | null): void {
    audioWindowBridge.off('audioEvent', this.handleAudioEvent).off('crashed', this.handleAudioFailure);
    void audioWindowBridge.send({ type: 'stopCallListening' });
    this.call?.sides.you.close();
    this.call?.sides.them.close();
    for (const timer of [this.silenceTimer, this.maximumLengthTimer, this.interimTimer]) timer.stop();
    this.pendingStart = null;
    this.call = null;
    this.error = error;
    this.emitChange();
  }

  /** Guesses change many times a second, and every change goes to every window. */
  private emitInterimChange(): void {
    // The waiting emit builds its state when it fires, so it will carry this change as well.
    if (this.interimTimer.isRunning) return;
    const emitNow = () => {
      this.lastInterimEmitAt = Date.now();
      this.emitChange();
    };
    // With the last emit at 1000, a change at 1050 waits 1000 + 120 - 1050 = 70 ms, while one at
    // 1200 gives -80 and goes out at once.
    const waitMs = this.lastInterimEmitAt + interimEmitGapMs - Date.now();
    if (waitMs > 0) this.interimTimer.start(waitMs, emitNow);
    else emitNow();
  }

  private emitChange(): void {
    this.emit('change', this.state);
  }
}
