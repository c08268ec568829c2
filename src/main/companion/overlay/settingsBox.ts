import { EventEmitter } from 'node:events';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import type { CompanionParts } from '../companionParts';

interface SettingsBoxEvents {
  /** The orb was clicked and the user's app still has the focus. */
  openingFromOrb: [];
  opened: [];
  /** The opening animation is over. */
  settled: [];
  closing: [];
  /** It has folded away. */
  closed: [];
}

/** Opens and closes the box that divides out of the orb, bringing the overlay up for it when there is none. */
export class SettingsBox extends EventEmitter<SettingsBoxEvents> {
  constructor(
    private readonly parts: CompanionParts<'store' | 'overlayWindowManager' | 'overlay' | 'activity' | 'tourManager'>,
  ) {
    super();
  }

  openSettingsBox(route: ControlCenterRoute): void {
    const { store, overlay, overlayWindowManager } = this.parts;
    const { isOverlayVisible, homeDisplayBounds } = store.getState();
    if (!isOverlayVisible) overlay.showOverlay({ isTransient: !this.canOrbRest });
    overlayWindowManager.openSettingsBox(homeDisplayBounds, route);
    this.emit('opened');
  }

  openAgentInControlCenter(agentId: string): void {
    this.openSettingsBox({ view: 'agents', agentId });
  }

  toggleSettingsBox(): void {
    if (this.isOpen) {
      this.closeSettingsBox();
      return;
    }
    this.emit('openingFromOrb');
    this.openSettingsBox({ view: this.parts.tourManager.wantsSparksInBox ? 'agents' : 'map' });
  }

  /** A caller that goes on to open a window of its own leaves the focus alone. */
  closeSettingsBox({ shouldRestoreFocus = true } = {}): void {
    if (this.isOpen) this.emit('closing');
    this.parts.overlayWindowManager.closeSettingsBox({ shouldRestoreFocus });
  }

  /** For a dialog opened from the box, which takes the focus from it. */
  async withSettingsBoxKeptOpen<Result>(work: () => Promise<Result>): Promise<Result> {
    const { store, overlayWindowManager } = this.parts;
    try {
      return await work();
    } finally {
      if (this.isOpen) overlayWindowManager.openSettingsBox(store.getState().homeDisplayBounds);
    }
  }

  handleSettingsBoxSettled(): void {
    this.emit('settled');
  }

  handleSettingsBoxClosed(): void {
    this.emit('closed');
    this.hideTransientOverlayAfterSettingsBox();
  }

  private hideTransientOverlayAfterSettingsBox(): void {
    const { overlay, activity } = this.parts;
    if (!overlay.isOverlayTransient || this.isOpen) return;
    if (this.canOrbRest) overlay.showRestingOrb();
    else if (!activity.isAnswering && !activity.isListeningNow) overlay.hideTransientOverlay();
  }

  private get isOpen(): boolean {
    return this.parts.overlayWindowManager.isSettingsBoxOpen;
  }

  private get canOrbRest(): boolean {
    const { isOrbEnabled, allPermissionsGranted } = this.parts.store.getState();
    return isOrbEnabled && allPermissionsGranted;
  }
}
