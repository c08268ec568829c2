/*
 * Joins the whisper manager to the rest of the companion in both directions. The host object gives
 * the manager what it needs from outside, such as transcription, speech, memory and tasks, while
 * the wiring listens to its events and passes on account, activity and shortcut events. Each state
 * change goes through one function, which stores it and then shows the overlay or schedules its
 * wind-down when the panel's visibility has changed.
 */
import { isWhisperPanelShown, type WhisperState } from '@common/whisper/whisperState';
import { integrationManager } from '@main/integrations/integrationManager';
import { connectedCalendar } from '@main/whisper/calendar/connectedCalendar';
import type { WhisperManagerHost } from '@main/whisper/whisperManager';
import { areMeetingsAvailable } from '../availability';
import type { CompanionManager } from '../companionManager';
import { writeUpNotice } from './writeUpNotice';

export function whisperHostOf(companion: CompanionManager): WhisperManagerHost {
  const { transcriptionProvider, buildTranscriptionKeyterms } = companion.zerirDictationManager;
  return {
    transcriptionProvider,
    calendar: connectedCalendar,
    // Asked anew on each call, so the answer follows sign-in and sign-out without building the
    // host again.
    isAvailable: () => companion.account.isSignedIn,
    canStreamLive: () => transcriptionProvider.isCloudTranscriptionEnabled,
    preferredMicrophoneLabel: companion.voiceSettings.getPreferredMicrophoneLabel,
    keyterms: buildTranscriptionKeyterms,
    runReplyTurn: (reply, prompt) => companion.whisperControls.runWhisperReplyTurn(reply, prompt),
    modelClient: () => companion.brainSettings.buildActiveModelClient(),
    speak: (line) => companion.speaker.speakStandalone(line),
    prefetchMemory: (text) => companion.whisperMemory.prefetchWhisperMemory(text),
    async addTask(title) {
      // Where meetings are not available, the task is dropped without an error.
      if (areMeetingsAvailable(companion.getState()))
        await companion.meetingsManager.addTask({ title, source: 'voice' });
    },
  };
}

export function wireWhisper(companion: CompanionManager): void {
  const { whisperManager, whisperControls, whisperMemory, account, activity, speechOutput } = companion;
  const refresh = () => whisperManager.refresh();

  // The store gets the present state first, since the listener below hears only of later changes
  // and compares each with what the store holds.
  companion.store.updateState({ whisper: whisperManager.state });
  whisperManager.on('change', (whisper) => followWhisper(companion, whisper));
  whisperManager.on('startFailed', (message) => tellOfFailedStart(companion, message));
  whisperManager.history.on('ended', (session) => companion.announcer.notify(writeUpNotice(session)));
  account.on('signedIn', refresh).on('signedOut', refresh).on('configChanged', refresh);
  // Recalled memory, the prep text and the end card belong to one account, so they must be gone
  // before the next one uses whisper.
  account.on('userChanged', () => {
    whisperMemory.forget();
    whisperManager.setPrep('');
    whisperManager.history.dismissEndCard();
  });
  integrationManager.on('change', refresh);

  // The call listener is told at each recompute whether speech is playing and whether the user is
  // dictating.
  activity.on('recomputed', () => {
    whisperManager.callListener.setPavuSpeaking(speechOutput.isSpeaking);
    whisperManager.callListener.setUserTalkingToPavu(activity.isDictating);
  });
  companion.globalPushToTalkShortcutMonitor.on('chord', (chord) => whisperControls.handleShortcutChord(chord));
  companion.interruptions.on('escaped', () => whisperManager.dismissReply());
}

function followWhisper(companion: CompanionManager, whisper: WhisperState): void {
  const { store, speechOutput, overlay, windDown, openConversation, whisperManager } = companion;
  // Has to be read before the update on the next line, which would otherwise make the old and new
  // state the same and leave the overlay as it was.
  const wasPanelShown = isWhisperPanelShown(store.getState().whisper);
  store.updateState({ whisper });
  // Speech output stays muted for as long as whisper is on, and each change sets it again.
  speechOutput.setMuted(whisperManager.isOn);
  // An open portal would hide the panel, and take all that the user says on the call for a question.
  if (whisper.phase === 'starting') openConversation.exitOpenConversation();

  // The panel lives in the overlay, which is not on screen by itself when the orb is turned off.
  if (isWhisperPanelShown(whisper) === wasPanelShown) return;
  // Visibility has changed by this point, so a panel that was shown has just closed.
  if (wasPanelShown) windDown.scheduleWindDown();
  else overlay.showForInteraction();
}

/** In writing, since the call has begun. A turn that is running asked for the start itself, and tells of it. */
function tellOfFailedStart({ turns, speaker, windDown }: CompanionManager, message: string): void {
  if (turns.isRunning) return;
  speaker.showCaption(message);
  windDown.scheduleWindDown();
}
