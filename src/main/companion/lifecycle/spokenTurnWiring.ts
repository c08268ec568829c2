/*
 * Joins the sources of events in a spoken turn, such as the keys, dictation, the listeners, speech
 * output and the audio window, to the parts that act on them. Each call adds new listeners and
 * none is removed here, so a companion is to be wired once. The microphone and the speech output
 * share one level in the store, and conditions on the activity decide which of them may write it.
 */
import type { AudioEvent } from '@common/voice/audioProtocol';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { memoryVocabulary } from '@main/voice/vocabulary/memoryVocabulary';
import { desktop } from '@platform/desktop';
import type { CompanionManager } from '../companionManager';
import { microphoneSilentLines, notHeardLine } from '../hearing/unheardLines';

/** Who hears of what among the parts of the spoken turn. None of the sources speaks before it has been started. */
export function wireSpokenTurn(companion: CompanionManager): void {
  wireDictation(companion);
  wireKeys(companion);
  wireGestures(companion);
  wireSpeech(companion);
  wireWindows(companion);
  audioWindowBridge.on('audioEvent', (event) => handleAudioEvent(companion, event));
  audioWindowBridge.on('crashed', () => companion.voiceSettings.setVoiceReady());
}

function wireDictation({ zerirDictationManager, pushToTalk, earlyTurn, heard, voiceSettings }: CompanionManager): void {
  // These two are asked for by the dictation manager when it needs them, rather than sent as
  // events. The first is handed over without its object, so it must not rely on being called on
  // voiceSettings. The second looks the names up at each call, so names learned later are found
  // too.
  zerirDictationManager.getPreferredMicrophoneLabel = voiceSettings.getPreferredMicrophoneLabel;
  zerirDictationManager.getMemoryNames = () => memoryVocabulary.getNames();
  zerirDictationManager
    .on('stateChange', (state) => pushToTalk.handleDictationStateChange(state))
    .on('cancelled', () => earlyTurn.handleDictationCancelled())
    .on('microphoneSilent', () => heard.handleNothingHeard(microphoneSilentLines[desktop().os]))
    .on('notHeard', () => heard.handleNothingHeard(notHeardLine));
}

function wireKeys({ globalPushToTalkShortcutMonitor, pushToTalk, interruptions }: CompanionManager): void {
  // Pressed, released and cancelled all arrive as one transition event, and PushToTalk tells them
  // apart. Escape has its own event and goes straight to the interruptions.
  globalPushToTalkShortcutMonitor
    .on('transition', (transition) => pushToTalk.handleShortcutTransition(transition))
    .on('escapePressed', () => interruptions.handleEscape());
}

function wireGestures(companion: CompanionManager): void {
  const { lasso, openConversation } = companion;
  companion.lassoTracker.on('trail', (points, displayBounds) => lasso.showTrail(points, displayBounds));
  companion.portalGestureDetector
    .on('charging', (charge) => openConversation.handlePortalCharging(charge))
    .on('chargingCancelled', () => openConversation.handlePortalChargingCancelled())
    .on('summoned', (circle) => openConversation.enterOpenConversation(circle));
}

function wireSpeech(companion: CompanionManager): void {
  const { activity, drawings, handsFree, heard, speaker, store } = companion;
  companion.openConversationListener
    .on('utterance', (text) => handsFree.handleOpenConversationUtterance(text))
    .on('notHeard', () => heard.handleNothingHeard(notHeardLine))
    .on('speechActivityChange', (isSpeaking) => handsFree.handleSpeechActivity(isSpeaking))
    .on('levelChange', (currentAudioPowerLevel) => {
      // The open microphone reports levels between utterances too, and those are dropped until
      // speech is detected.
      if (activity.isOpenSpeechDetected) store.updateState({ currentAudioPowerLevel });
    });
  companion.speechOutput
    .on('speakingChange', (isSpeaking) => speaker.handleSpeakingChange(isSpeaking))
    .on('utteranceStarted', (...utterance) => speaker.handleUtteranceStarted(...utterance))
    .on('utteranceEnded', () => drawings.hurry())
    .on('levelChange', (currentAudioPowerLevel) => {
      // PushToTalk writes the same field under the opposite condition, so during a recording the
      // level shown is the user's voice and not Pavu's.
      if (!activity.isListeningNow) store.updateState({ currentAudioPowerLevel });
    });
  // A recompute of the voice state, such as the one after an unlock, thus also brings the open
  // conversation's listening up to date.
  activity.on('recomputed', () => handsFree.syncOpenConversationListening());
  companion.microphoneCheck.on('change', (micCheck) => store.updateState({ micCheck }));
}

function wireWindows({ overlayWindowManager, settingsBox, actionGate, consentWindowManager, store }: CompanionManager) {
  overlayWindowManager.on('settingsBoxClosed', () => settingsBox.handleSettingsBoxClosed());
  actionGate.on('consentChanged', (pendingActionConsent) => {
    // The store is updated before the window is shown or hidden. An empty consent means that
    // nothing is pending any more, and hides it.
    store.updateState({ pendingActionConsent });
    if (pendingActionConsent) consentWindowManager.show(pendingActionConsent, store.getState().homeDisplayBounds);
    else consentWindowManager.hide();
  });
}

function handleAudioEvent({ latencyTracer, voiceSettings }: CompanionManager, event: AudioEvent): void {
  // The start of speech is a point in the timing that PushToTalk begins for a question, so it goes
  // to the tracer and not to the voice settings.
  if (event.type === 'speechStarted') latencyTracer.mark('firstAudio');
  else voiceSettings.handleAudioEvent(event);
}
