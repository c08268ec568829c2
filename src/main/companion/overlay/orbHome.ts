/*
 * Decides which display the orb lives on and remembers where it rests on each. A repeating check
 * moves its home to the cursor's display while the companion is idle, and dropping the orb sets
 * both the place and the display. The current display is kept in the store, the resting places in
 * the preferences under the display's key.
 */
import { displayKeyFor } from '@common/geometry/displayKey';
import { roundPoint } from '@common/geometry/point';
import { clampPointToRect } from '@common/geometry/rect';
import { type GlobalPoint, type GlobalRect, globalToDisplay } from '@common/geometry/spaces';
import { Timer } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';
import { cursorDisplayBounds, displayBoundsAt } from './displayAt';

const cursorDisplayFollowIntervalMs = 400;

/** The display that the orb lives on, and where it rests on each. */
export class OrbHome {
  private readonly cursorDisplayFollowTimer = new Timer();

  constructor(private readonly parts: CompanionParts<'store' | 'preferences' | 'overlay' | 'overlayWindowManager'>) {}

  start(): void {
    this.cursorDisplayFollowTimer.repeat(cursorDisplayFollowIntervalMs, () => this.followCursorDisplay());
  }

  stop(): void {
    this.cursorDisplayFollowTimer.stop();
  }

  setHomeDisplay(bounds: GlobalRect): void {
    const { store } = this.parts;
    // The follow check gets here every 400 ms, so an unchanged display must not cause a store
    // update.
    if (displayKeyFor(bounds) === displayKeyFor(store.getState().homeDisplayBounds)) return;
    store.updateState({ homeDisplayBounds: { ...bounds } });
  }

  moveToCursorDisplay(): void {
    this.setHomeDisplay(cursorDisplayBounds());
  }

  handleOrbDropped(point: GlobalPoint): void {
    const { store, preferences } = this.parts;
    const display = displayBoundsAt(point);
    const displayKey = displayKeyFor(display);
    // Clamped while still in global coordinates, then made relative to the display. On a display
    // whose left edge is at 1440, a drop at x 1500.4 is saved as 60.
    const home = roundPoint(globalToDisplay(clampPointToRect(point, display), display));
    preferences.save('orbHomeByDisplay', { ...store.getState().orbHomeByDisplay, [displayKey]: home });
    console.log(`🫧 Orb now rests at ${home.x},${home.y} on display ${displayKey}`);
    this.setHomeDisplay(display);
  }

  resetOrbPosition(): void {
    this.parts.preferences.save('orbHomeByDisplay', {});
  }

  /** Not while the pointer is on the orb: a drag across displays is settled by its drop. */
  private followCursorDisplay(): void {
    const { voiceState, portal } = this.parts.store.getState();
    const { isSettingsBoxOpen, isPointerOnPavu } = this.parts.overlayWindowManager;
    // Any one of these keeps the orb where it is, so it does not change displays in the middle of
    // an exchange.
    if (voiceState !== 'idle' || portal || isSettingsBoxOpen || isPointerOnPavu) return;
    this.moveToCursorDisplay();
    this.parts.overlay.coverHomeDisplay();
  }
}
