/*
 * Keeps the chosen voice and microphone in step across the settings, the store, the speech output
 * and the recognizer. A choice by the user and a default from the cloud both pass through
 * applySpeechProvider, but only the user's is marked as chosen, and that mark decides whether a
 * later default may replace it. Audio events come back through handleAudioEvent, which ends the
 * preparing state and remembers a microphone that took over from a silent one.
 */
import type { AudioEvent } from '@common/voice/audioProtocol';
import { isExpressiveSpeechProvider, type SpeechProviderId } from '@common/voice/voices';
import { getSetting, isSettingChosenByUser, markSettingChosenByUser, setSetting } from '@main/shell/settingsStore';
import type { CompanionParts } from '../companionParts';

const voicePreviewLine = "hi, i'm pavu. this is how i'll sound when i talk you through things.";

/** Which voice speaks, which microphone listens, and whether the cloud or this computer does the work. */
export class VoiceSettings {
  constructor(
    private readonly parts: CompanionParts<
      'store' | 'preferences' | 'speechOutput' | 'zerirDictationManager' | 'microphoneCheck'
    >,
  ) {}

  /** Bound, since everything that listens is handed it. */
  readonly getPreferredMicrophoneLabel = (): string | null =>
    this.parts.store.getState().selectedMicrophoneLabel ?? getSetting('rescuedMicrophoneLabel');

  setSpeechProvider(providerId: SpeechProviderId): void {
    markSettingChosenByUser('selectedSpeechProviderId');
    this.applySpeechProvider(providerId);
  }

  /** A user who chose an expressive voice gets whichever of them the cloud offers now. */
  applyRemoteDefault(defaultProvider: SpeechProviderId | undefined): void {
    if (!defaultProvider) return;
    const { selectedSpeechProviderId: current, cloud } = this.parts.store.getState();
    // With fish chosen and elevenlabs as the cloud's expressive voice, this gives elevenlabs. A
    // chosen kokoro stays kokoro, whatever the default is.
    const chosen = isExpressiveSpeechProvider(current) ? cloud.expressiveSpeechProviderId : current;
    const target = isSettingChosenByUser('selectedSpeechProviderId') ? chosen : defaultProvider;
    // Without this check, each new configuration would cut off speech and preload the voice again
    // for nothing.
    if (target !== current) this.applySpeechProvider(target);
  }

  setVoice(voiceId: string): void {
    const { preferences, speechOutput } = this.parts;
    preferences.save('selectedVoiceId', voiceId);
    speechOutput.voiceId = voiceId;
    speechOutput.preloadVoice();
  }

  previewVoice(voiceId: string): void {
    // Listening to a voice also selects and saves it.
    this.setVoice(voiceId);
    this.parts.speechOutput.stop();
    this.parts.speechOutput.speakText(voicePreviewLine);
  }

  /** Null is the automatic choice, which starts afresh. */
  setMicrophone(label: string | null): void {
    // Otherwise getPreferredMicrophoneLabel would go on returning the remembered microphone after
    // the return to automatic.
    if (label === null) setSetting('rescuedMicrophoneLabel', null);
    this.parts.preferences.save('selectedMicrophoneLabel', label);
  }

  startMicCheck(): void {
    this.parts.microphoneCheck.start(this.getPreferredMicrophoneLabel(), { isAuto: this.isMicrophoneAutomatic });
  }

  stopMicCheck(): void {
    this.parts.microphoneCheck.stop();
  }

  applyCloudSwitches(isLocalModeAllowed: boolean): void {
    const { store, speechOutput, zerirDictationManager } = this.parts;
    const { account, cloud } = store.getState();
    const recognizer = zerirDictationManager.transcriptionProvider;
    // Both comparisons must come before the assignments below, which overwrite the old values they
    // look at.
    const hasLocalModeChanged = isLocalModeAllowed !== speechOutput.isLocalVoiceAllowed;
    const hasCloudVoiceChanged = account.isSignedIn !== speechOutput.isCloudVoiceEntitled;

    speechOutput.isCloudVoiceEntitled = account.isSignedIn;
    speechOutput.isLocalVoiceAllowed = isLocalModeAllowed;
    recognizer.isLocalFallbackAllowed = isLocalModeAllowed;
    recognizer.isCloudTranscriptionEnabled = account.isSignedIn && cloud.featureFlags.cloudTranscription;
    // Read after the recognizer's switches are set, so the name shown belongs to the new ones.
    store.updateState({ transcriptionProviderDisplayName: recognizer.displayName });

    if (hasLocalModeChanged && isLocalModeAllowed) recognizer.preloadLocalModel();
    // This also runs when a permission is withdrawn, as the voice to keep ready may then be
    // another one.
    if (hasLocalModeChanged || hasCloudVoiceChanged) speechOutput.preloadVoice();
  }

  handleAudioEvent(event: AudioEvent): void {
    const { store } = this.parts;
    switch (event.type) {
      case 'voiceReady':
      // A failed voice ends the preparing state too, or the windows would show it as preparing for
      // good.
      case 'voiceError':
        this.setVoiceReady();
        break;
      case 'microphonesChanged':
        store.updateState({ availableMicrophoneLabels: event.microphoneLabels });
        break;
      case 'microphoneStarted':
        store.updateState({ activeMicrophoneLabel: event.microphoneLabel });
        break;
      case 'microphoneSwitched':
        console.log(`🎙️ "${event.fromLabel}" was silent, now using "${event.toLabel}"`);
        // With a microphone picked by hand the switch is only logged, and the user's pick stands.
        if (this.isMicrophoneAutomatic) setSetting('rescuedMicrophoneLabel', event.toLabel);
        break;
    }
  }

  setVoiceReady(): void {
    this.parts.store.updateState({ isVoicePreparing: false });
  }

  private get isMicrophoneAutomatic(): boolean {
    return this.parts.store.getState().selectedMicrophoneLabel === null;
  }

  private applySpeechProvider(providerId: SpeechProviderId): void {
    const { store, preferences, speechOutput } = this.parts;
    preferences.save('selectedSpeechProviderId', providerId);
    speechOutput.stop();
    speechOutput.providerId = providerId;
    speechOutput.preloadVoice();
    // Asks for the provider in effect, which can differ from the one just set. The flag then stays
    // up until a voiceReady or voiceError event.
    store.updateState({ isVoicePreparing: speechOutput.effectiveProviderId === 'kokoro' });
  }
}
