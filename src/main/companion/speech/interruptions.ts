import { EventEmitter } from 'node:events';
import type { CompanionParts } from '../companionParts';

type StopReason = 'escape' | 'new-question';

/** The one way to make Pavu stop thinking, acting and speaking. */
export class Interruptions extends EventEmitter<{ stopping: []; escaped: [] }> {
  constructor(
    private readonly parts: CompanionParts<
      | 'actionGate'
      | 'speechOutput'
      | 'overlayWindowManager'
      | 'activity'
      | 'turns'
      | 'earlyTurn'
      | 'pushToTalk'
      | 'speaker'
      | 'windDown'
      | 'settingsBox'
      | 'drawings'
      | 'openConversation'
    >,
  ) {
    super();
  }

  stopEverything(reason: StopReason): void {
    const { actionGate, speechOutput, overlayWindowManager, activity, turns, earlyTurn, speaker, windDown } =
      this.parts;
    const wasBusy = activity.isAnsweringOrActing;
    actionGate.stopCurrentTurn();
    this.emit('stopping');
    earlyTurn.forget();
    turns.abortCurrentTurn();
    // Otherwise the end of the speech would reveal, and draw, all that was never said.
    speaker.abandonCaption();
    speechOutput.stop();
    turns.setActing(false);
    if (reason !== 'escape' || !wasBusy) return;

    console.log('✋ Stopped by Esc');
    overlayWindowManager.sendEvent({ type: 'returnHome' });
    speaker.clearCaption();
    windDown.scheduleWindDown();
  }

  handleEscape(): void {
    const { settingsBox, overlayWindowManager, pushToTalk, drawings, openConversation } = this.parts;
    // In one of the whisper panel's fields the key only leaves the field: the answer just asked for goes on.
    if (overlayWindowManager.isKeyboardLent) return;
    // A box with the focus hears the key itself, and stays open when it only ends an edit.
    if (!overlayWindowManager.hasSettingsBoxFocus) settingsBox.closeSettingsBox();
    this.stopEverything('escape');
    pushToTalk.cancelQuestion();
    drawings.clearDrawings();
    openConversation.exitOpenConversation();
    this.emit('escaped');
  }
}
