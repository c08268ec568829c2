/*
 * Follows a press of the shortcut from the permission prompt to the submitted words. Start makes a
 * Dictation and makes it the current one, record opens a session and the microphone, and stop asks
 * for the final words and arms a timer in case they do not come. Page events and recognizer
 * callbacks feed the sound and the words in between, and the press ends in finish, fail or
 * cancelCurrentDictation. After each await or late callback the code compares against `current`,
 * which is how an old press is kept from touching a new one.
 */
import { EventEmitter } from 'node:events';
import { secondMs } from '@common/durations';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { requestMicrophonePermission } from '@main/shell/permissions/microphonePermission';
import { Timer } from '@main/shell/timing';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { makeTranscriptionProvider } from '../recognition/adaptiveTranscriptionProvider';
import { PendingSession } from '../recognition/pendingSession';
import type { TranscriptionCallbacks, TranscriptionSession } from '../recognition/transcriptionProvider';
import { buildTranscriptionKeyterms } from '../vocabulary/keyterms';
import { MicrophoneLease } from './microphoneLease';
import { RecordedSound } from './recordedSound';

/**
 * The flags are not exclusive. While the session is still opening, preparing is true together with
 * recording, or with finalizing if the key went up early.
 */
export interface DictationState {
  isPreparingToRecord: boolean;
  isRecordingFromKeyboardShortcut: boolean;
  isFinalizingTranscript: boolean;
  currentAudioPowerLevel: number;
}

type HeardWordsHandler = (text: string, confidence: number | null) => void;

/** Called only while the key is still down. */
interface WhileHeld {
  onTranscriptUpdate?(text: string): void;
  onUtteranceSettled?: HeardWordsHandler;
}

/** One press of the shortcut. Whatever arrives for a dictation that is no longer the current one is dropped. */
interface Dictation {
  readonly submitFinalTranscript: HeardWordsHandler;
  readonly whileHeld: WhileHeld;
  session: PendingSession | null;
  /**
   * Null until the session has opened. Until then there is no delay to read, so armFallbackTimer
   * does nothing.
   */
  activeTranscriptionSession: TranscriptionSession | null;
  latestRecognizedText: string;
  latestConfidence: number | null;
  sound: RecordedSound;
}

interface DictationEvents {
  stateChange: [DictationState];
  /** Comes before the state returns to idle. Nothing that was heard of this press counts. */
  cancelled: [];
  microphoneSilent: [];
  /** The user asked something, and no words came of it. Never while the key is still down. */
  notHeard: [];
}

const idleDictationState: DictationState = {
  isPreparingToRecord: false,
  isRecordingFromKeyboardShortcut: false,
  isFinalizingTranscript: false,
  currentAudioPowerLevel: 0,
};

/** Turns one press of the push-to-talk shortcut into one transcript. */
export class ZerirDictationManager extends EventEmitter<DictationEvents> {
  /**
   * Chosen once, when the manager is constructed, and used for each of its presses.
   */
  readonly transcriptionProvider = makeTranscriptionProvider();
  getMemoryNames: () => string[] = () => [];
  getPreferredMicrophoneLabel: () => string | null = () => null;

  private readonly microphone = new MicrophoneLease();
  private readonly finalizeFallbackTimer = new Timer();
  private state = idleDictationState;
  private current: Dictation | null = null;
  /** Of a dictation that failed with the key still down. */
  private lostSound: RecordedSound | null = null;
  private contextualKeyterms: readonly string[] = [];

  constructor() {
    super();
    // Not through the lease, since the last sound of a press comes after the microphone was told to stop.
    audioWindowBridge.on('audioEvent', (event) => this.handleAudioEvent(event));
    audioWindowBridge.on('crashed', (message) => {
      // Once the key is up the recognizer has all the sound, and one in the cloud can still answer.
      if (this.state.isRecordingFromKeyboardShortcut) this.handleMicrophoneError(message);
    });
  }

  get isDictationInProgress(): boolean {
    const { isPreparingToRecord, isRecordingFromKeyboardShortcut, isFinalizingTranscript } = this.state;
    return isPreparingToRecord || isRecordingFromKeyboardShortcut || isFinalizingTranscript;
  }

  getState(): DictationState {
    return this.state;
  }

  updateContextualKeyterms(keyterms: readonly string[]): void {
    this.contextualKeyterms = keyterms;
  }

  /** Bound, since it is handed to the other listeners so that every recognizer hears the same list. */
  readonly buildTranscriptionKeyterms = (): string[] =>
    buildTranscriptionKeyterms(this.getMemoryNames(), this.contextualKeyterms);

  /** `submitFinalTranscript` is called at most once, never with empty words, and before the state returns to idle. */
  async startPushToTalkFromKeyboardShortcut(
    submitFinalTranscript: HeardWordsHandler,
    whileHeld: WhileHeld = {},
  ): Promise<void> {
    // A second press during a dictation is ignored, and its handlers are never called.
    if (this.isDictationInProgress) return;
    const dictation: Dictation = {
      submitFinalTranscript,
      whileHeld,
      session: null,
      activeTranscriptionSession: null,
      latestRecognizedText: '',
      latestConfidence: null,
      sound: new RecordedSound(),
    };
    // From here on, being `current` is what tells this press from a later one across the awaits.
    this.current = dictation;
    this.lostSound = null;
    this.updateState({ isPreparingToRecord: true });

    try {
      const isAllowed = await requestMicrophonePermission();
      // The await matters: without it a failure inside record would bypass the catch below and
      // leave the dictation running.
      if (isAllowed && this.current === dictation) return await this.record(dictation);
      console.log('🎙️ ZerirDictationManager: start cancelled or microphone denied');
      // If the key went up during the prompt, the press is already cancelled and another may have
      // begun, which this must not cancel.
      if (this.current === dictation) this.cancelCurrentDictation();
    } catch (error) {
      console.error(`❌ ZerirDictationManager: failed to start recognition session: ${error}`);
      if (this.current === dictation) this.fail(dictation);
    }
  }

  stopPushToTalkFromKeyboardShortcut(): void {
    // At most one of the two is set: a failure clears `current` before it keeps the sound, and a
    // new press clears the lost sound.
    const { current: dictation, lostSound } = this;
    this.lostSound = null;
    lostSound?.noteKeyUp();
    if (lostSound) this.tellOfFailure(lostSound);
    if (!dictation || this.state.isFinalizingTranscript) return;
    // The permission is still pending. Cancelling clears `current`, so the start skips record once
    // the answer comes.
    if (!dictation.session) {
      this.cancelCurrentDictation();
      return;
    }

    console.log('🎙️ ZerirDictationManager: stop requested');
    dictation.sound.noteKeyUp();
    this.microphone.stop();
    // Has to come before the request below, because final words are acted on only in the
    // finalizing state. If they came at once while it was unset, they would be stored and not
    // submitted.
    this.updateState({
      isRecordingFromKeyboardShortcut: false,
      isFinalizingTranscript: true,
      currentAudioPowerLevel: 0,
    });
    dictation.session.requestFinalTranscript();
    this.armFallbackTimer(dictation);
  }

  /**
   * Clears `current` first, so whatever a listener of 'cancelled' sets off finds no dictation. The
   * state is still the old one during that event.
   */
  cancelCurrentDictation(): void {
    this.release();
    this.lostSound = null;
    this.emit('cancelled');
    this.updateState(idleDictationState);
  }

  private async record(dictation: Dictation): Promise<void> {
    // The session must exist before the microphone starts, since hear drops chunks that have none
    // to go to.
    dictation.session = new PendingSession(this.transcriptionProvider, this.callbacksFor(dictation));
    this.microphone.start({ preferredMicrophoneLabel: this.getPreferredMicrophoneLabel() });
    this.updateState({ isRecordingFromKeyboardShortcut: true });

    dictation.activeTranscriptionSession = await dictation.session.opened;
    if (this.current !== dictation) return;
    // The key went up while the session was opening, when the timer could not be armed. The wait
    // therefore counts from the opening, not from the release.
    if (this.state.isFinalizingTranscript) this.armFallbackTimer(dictation);
    this.updateState({ isPreparingToRecord: false });
    console.log(`🎙️ ZerirDictationManager: recognition session started (${this.transcriptionProvider.displayName})`);
  }

  private callbacksFor(dictation: Dictation): TranscriptionCallbacks {
    const isHeld = () => this.current === dictation && this.state.isRecordingFromKeyboardShortcut;
    return {
      keyterms: this.buildTranscriptionKeyterms,
      onTranscriptUpdate: (text) => {
        // A recognizer may repeat its text unchanged. Counting that as new words would hide speech
        // that the text does not cover.
        if (text !== dictation.latestRecognizedText) dictation.sound.noteWords();
        dictation.latestRecognizedText = text;
        if (isHeld()) dictation.whileHeld.onTranscriptUpdate?.(text);
      },
      onUtteranceSettled: (text, confidence) => {
        dictation.sound.noteWords();
        if (isHeld()) dictation.whileHeld.onUtteranceSettled?.(text, confidence ?? null);
      },
      onFinalTranscriptReady: (text, confidence) => {
        // An empty final answer does not wipe out words already seen. It is treated as a failure,
        // which submits those words if they are whole.
        if (!text.trim() && dictation.latestRecognizedText.trim()) {
          this.handleRecognitionError(dictation, new Error('the final words were empty'));
          return;
        }
        dictation.latestRecognizedText = text;
        dictation.latestConfidence = confidence ?? null;
        // Final words that arrive with the key still down are only stored. They are submitted
        // later if a failure or the timer ends the wait and no speech followed them.
        if (this.state.isFinalizingTranscript) this.finish(dictation);
      },
      onError: (error) => this.handleRecognitionError(dictation, error),
    };
  }

  private handleAudioEvent(event: AudioEvent): void {
    if (event.type === 'microphoneChunk') {
      // Not tied to the recording state, because the last chunk of a press arrives after the key
      // is up and still belongs to it.
      this.hear(event.pcm16Data);
    } else if (event.type === 'microphoneLevel' && this.state.isRecordingFromKeyboardShortcut) {
      this.updateState({ currentAudioPowerLevel: event.level });
    } else if (event.type === 'microphoneError') {
      this.handleMicrophoneError(event.message);
    }
  }

  private hear(chunk: Uint8Array): void {
    const dictation = this.current;
    if (!dictation?.session) return;
    dictation.sound.add(chunk);
    dictation.session.appendPCM16Audio(chunk);
  }

  private handleMicrophoneError(message: string): void {
    console.error(`❌ Microphone error: ${message}`);
    if (this.current) this.fail(this.current);
    else this.cancelCurrentDictation();
  }

  /** The words so far stand in for the final ones, unless they are only half of what was said. */
  private handleRecognitionError(dictation: Dictation, error: Error): void {
    if (this.current !== dictation) return;
    // With 'open my' recognized and speech heard since, the rest of the sentence is missing, so
    // the press fails instead of submitting half a request.
    const areWordsWhole = dictation.latestRecognizedText.trim() !== '' && !dictation.sound.hasSpeechAfterWords;
    if (this.state.isFinalizingTranscript && areWordsWhole) {
      this.finish(dictation);
      return;
    }
    console.error(`❌ Zerir dictation error (${this.transcriptionProvider.displayName}): ${error}`);
    this.fail(dictation);
  }

  private fail({ sound }: Dictation): void {
    // Read before the cancel, which resets the state. The sound is likewise kept after it, because
    // the cancel clears lostSound. With the key still down, the user is told at release.
    const isKeyUp = this.state.isFinalizingTranscript;
    this.cancelCurrentDictation();
    if (isKeyUp) this.tellOfFailure(sound);
    else this.lostSound = sound;
  }

  private tellOfFailure(sound: RecordedSound): void {
    if (sound.isMicrophoneSilent) this.emit('microphoneSilent');
    else if (sound.isMeantAsQuestion) this.emit('notHeard');
  }

  /** The delay is read again when it runs out: the session may have fallen back to a slower way meanwhile. */
  private armFallbackTimer(dictation: Dictation, waitedSeconds = 0): void {
    if (this.current !== dictation || !dictation.activeTranscriptionSession) return;
    // Suppose the delay is 2.4 s at release and grows to 30 s meanwhile. The first timer ends at
    // 2.4 s, reads 30 and waits the remaining 27.6 s. The next reading finds 30 <= 30 and gives up
    // on the final words.
    const delaySeconds = dictation.activeTranscriptionSession.finalTranscriptFallbackDelaySeconds;
    if (delaySeconds <= waitedSeconds) {
      this.handleRecognitionError(dictation, new Error(`no final words after ${waitedSeconds} s`));
      return;
    }
    this.finalizeFallbackTimer.start((delaySeconds - waitedSeconds) * secondMs, () =>
      this.armFallbackTimer(dictation, delaySeconds),
    );
  }

  private finish(dictation: Dictation): void {
    if (this.current !== dictation) return;
    // Done before anything is handed over, so a late callback or a second finish finds no current
    // dictation and the words go out once. The state stays finalizing until the end.
    this.release();

    const { sound, latestConfidence } = dictation;
    const words = dictation.latestRecognizedText.trim();
    try {
      // Silence is checked before the words, so text that a recognizer makes out of a silent
      // recording is never submitted.
      if (sound.isMicrophoneSilent) {
        console.warn('🎙️ Microphone delivered pure silence — it is muted, or the system is blocking access to it');
        this.emit('microphoneSilent');
      } else if (sound.isNearSilent) {
        console.log(`🎙️ Ignored a near-silent recording (peak ${sound.peakSampleLevelThisSession.toFixed(4)})`);
      } else if (words) {
        dictation.submitFinalTranscript(words, latestConfidence);
      } else if (sound.hasSpeech) {
        this.emit('notHeard');
      }
    } finally {
      // Runs even if a listener or the submit handler throws, since the manager would otherwise
      // refuse each later press.
      this.updateState(idleDictationState);
    }
  }

  private release(): void {
    // The session is reached through `current`, so it has to be cancelled before that is cleared.
    this.current?.session?.cancel();
    this.current = null;
    this.microphone.stop();
    this.finalizeFallbackTimer.stop();
  }

  private updateState(changes: Partial<DictationState>): void {
    // Builds a new object each time, so a state handed out earlier does not change and the shared
    // idle state stays intact.
    this.state = { ...this.state, ...changes };
    this.emit('stateChange', this.state);
  }
}
