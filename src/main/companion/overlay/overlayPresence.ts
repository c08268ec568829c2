import { isWhisperPanelShown } from '@common/whisper/whisperState';
import type { CompanionParts } from '../companionParts';

/** Whether the overlays are on screen: as the resting orb, or only for as long as one interaction lasts. */
export class OverlayPresence {
  private isTransient = false;

  constructor(private readonly parts: CompanionParts<'store' | 'overlayWindowManager' | 'drawings'>) {}

  get isOverlayTransient(): boolean {
    return this.isTransient;
  }

  /** Makes fresh windows, also when some are up. */
  showOverlay({ isFirstAppearance = false, isTransient = false } = {}): void {
    const { store, overlayWindowManager } = this.parts;
    this.isTransient = isTransient;
    overlayWindowManager.hasShownOverlayBefore = !isFirstAppearance;
    overlayWindowManager.showOverlay();
    store.updateState({ isOverlayVisible: true });
  }

  /** A display that was attached or rearranged since the showing has no window in which the orb could appear. */
  coverHomeDisplay(): void {
    const { store, overlayWindowManager, drawings } = this.parts;
    const { isOverlayVisible, homeDisplayBounds } = store.getState();
    if (!isOverlayVisible || overlayWindowManager.hasOverlayOn(homeDisplayBounds)) return;
    drawings.clearDrawings();
    this.showOverlay({ isTransient: this.isTransient });
  }

  /** With the orb turned off, the overlay goes again when the interaction is over. */
  showForInteraction(): void {
    const { isOverlayVisible, isOrbEnabled } = this.parts.store.getState();
    if (!isOverlayVisible) this.showOverlay({ isTransient: !isOrbEnabled });
  }

  showRestingOrb(): void {
    if (this.parts.store.getState().isOverlayVisible) this.isTransient = false;
    else this.showOverlay();
  }

  showRestingOrbIfReady(): void {
    const { hasCompletedOnboarding, allPermissionsGranted, isOrbEnabled } = this.parts.store.getState();
    if (hasCompletedOnboarding && allPermissionsGranted && isOrbEnabled) this.showRestingOrb();
  }

  /** The settings box lives in the overlay, which therefore stays until the box has folded away. */
  removeRestingOrb(): void {
    const { store, overlayWindowManager, drawings } = this.parts;
    this.isTransient = overlayWindowManager.isSettingsBoxOpen;
    if (this.isTransient) return;
    // A card that went with its window could never be closed, and would keep every later overlay up.
    drawings.clearDrawings();
    overlayWindowManager.hideOverlay();
    store.updateState({ isOverlayVisible: false });
  }

  /** Never from under the box, a card, a model, the portal or the whisper panel. The rest is the caller's to know. */
  hideTransientOverlay(): void {
    const { store, overlayWindowManager, drawings } = this.parts;
    const { isInOpenConversation, whisper } = store.getState();
    const isInUse =
      overlayWindowManager.isSettingsBoxOpen ||
      drawings.isStageOpen ||
      isInOpenConversation ||
      isWhisperPanelShown(whisper);
    if (!this.isTransient || isInUse) return;
    this.isTransient = false;
    drawings.clearDrawings();
    overlayWindowManager.fadeOutAndHideOverlay();
    store.updateState({ isOverlayVisible: false });
  }
}
