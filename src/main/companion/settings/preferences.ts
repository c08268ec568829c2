import type { CompanionState } from '@common/companion/companionState';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import type { SettingKey, Settings } from '@common/shell/settings';
import { isSettingChosenByUser, markSettingChosenByUser, setSetting } from '@main/shell/settingsStore';
import { applyContentProtection } from '@main/shell/windows/stealth';
import type { CompanionParts } from '../companionParts';

/** A setting that the windows show under the same name. */
type MirroredKey = SettingKey & keyof CompanionState;

/** The switches of the settings views: each goes to the file, then to the state, then to the part that it concerns. */
export class Preferences {
  constructor(private readonly parts: CompanionParts<'store' | 'actionGate' | 'overlay' | 'openConversation'>) {}

  save<Key extends MirroredKey>(key: Key, value: Settings[Key] & CompanionState[Key]): void {
    setSetting(key, value);
    this.parts.store.updateState({ [key]: value });
  }

  setOrbEnabled(isEnabled: boolean): void {
    this.save('isOrbEnabled', isEnabled);
    if (isEnabled) this.parts.overlay.showRestingOrb();
    else this.parts.overlay.removeRestingOrb();
  }

  setShapeshiftEnabled(isEnabled: boolean): void {
    this.save('isShapeshiftEnabled', isEnabled);
  }

  setStealthModeEnabled(isEnabled: boolean): void {
    this.save('isStealthModeEnabled', isEnabled);
    applyContentProtection(isEnabled);
  }

  setCaptionsEnabled(isEnabled: boolean): void {
    markSettingChosenByUser('areCaptionsEnabled');
    this.save('areCaptionsEnabled', isEnabled);
  }

  setPortalGestureEnabled(isEnabled: boolean): void {
    this.save('isPortalGestureEnabled', isEnabled);
    this.parts.openConversation.syncPortalGestureDetector();
  }

  setAskBeforeActing(shouldAsk: boolean): void {
    markSettingChosenByUser('shouldAskBeforeActing');
    this.save('shouldAskBeforeActing', shouldAsk);
    this.parts.actionGate.shouldAskBeforeActing = shouldAsk;
  }

  /** The cloud's defaults are never written to the file, and yield to whatever the user has chosen. */
  applyRemoteDefaults({ askBeforeActing, showCaptions }: DesktopConfig['defaults'] = {}): void {
    const { store, actionGate } = this.parts;
    if (askBeforeActing !== undefined && !isSettingChosenByUser('shouldAskBeforeActing')) {
      actionGate.shouldAskBeforeActing = askBeforeActing;
      store.updateState({ shouldAskBeforeActing: askBeforeActing });
    }
    if (showCaptions !== undefined && !isSettingChosenByUser('areCaptionsEnabled')) {
      store.updateState({ areCaptionsEnabled: showCaptions });
    }
  }
}
