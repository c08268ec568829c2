/*
 * Acts out the tour's demonstrations by sending events to the overlay of the orb's home display.
 * Most demos are one event, but pointing first needs a spot: a target found in advance is used
 * while it is fresh and on the same display, otherwise the screen is read under a time limit, and
 * a spot worked out from the frontmost window stands in when nothing turns up. A generation signal
 * calls off a pointing whose line was cut short, and a timer clears the circle afterwards.
 */
import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { displayKeyFor } from '@common/geometry/displayKey';
import { roundPoint } from '@common/geometry/point';
import type { GlobalRect } from '@common/geometry/spaces';
import type { TourDemo } from '@common/onboarding/tourState';
import { homePositionOnDisplay } from '@common/overlay/orbHome';
import { menuBarHeightOf } from '@main/onboarding/menuBar';
import { fallbackSpot, pickTourPointTarget, type TourPointTarget } from '@main/onboarding/tour/pointTarget';
import { captureAllScreensAsJPEG } from '@main/screen/capture/screenshots';
import { readScreenMap } from '@main/screen/map/readScreenMap';
import { findFrontmostWindow } from '@main/screen/probes/frontApp';
import { Generation } from '@main/shell/generation';
import { Timer, within } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

const tourPointTargetMaxAgeMs = minuteMs;
/**
 * Bounds only the search made at the moment of pointing. When it runs out the target is null,
 * which leads to the fallback spot.
 */
const tourPointTargetWaitMs = 3 * secondMs;
const drawingsClearDelayMs = 4500;

/** Has the orb act the tour's words out. These go straight to the overlays, so they never count as the user's try. */
export class TourDemos {
  /**
   * Stays in place after use, so another pointing on the same display can reuse it until it is too
   * old. A search that finds nothing leaves the earlier target standing.
   */
  private tourPointTarget: { target: TourPointTarget; displayKey: string; preparedAt: number } | null = null;
  private isPreparingTourPointTarget = false;
  /** Tells a pointing that is still looking for its spot that the line it belongs to was cut off. */
  private readonly demoGeneration = new Generation();
  private readonly drawingsClearTimer = new Timer();

  constructor(private readonly parts: CompanionParts<'store' | 'overlayWindowManager' | 'toolkit'>) {}

  playTourDemo(demo: TourDemo): void {
    const display = this.homeDisplay;
    // After a skip the last circle is still up, and its late clearing would take the loops along.
    if (demo === 'circle' && this.drawingsClearTimer.isRunning) this.clearCircle();
    if (demo === 'point') void this.pointAtSomething(display);
    else this.parts.overlayWindowManager.sendEvent({ type: 'tourDemo', displayKey: displayKeyFor(display), demo });
  }

  /** Reading the screen takes about a second, which the cue should not have to wait for. */
  async prepareTourPointTarget(): Promise<void> {
    // A call made during a running search returns at once and does not wait for that search.
    if (this.isPreparingTourPointTarget) return;
    this.isPreparingTourPointTarget = true;
    // Read once, before the search, so the stored key names the display that was searched even if
    // the orb moves meanwhile.
    const display = this.homeDisplay;
    const target = await this.findTourPointTarget(display);
    this.isPreparingTourPointTarget = false;
    if (target) this.tourPointTarget = { target, displayKey: displayKeyFor(display), preparedAt: Date.now() };
  }

  /**
   * A search already under way is not interrupted. The pointing that waits for it holds the
   * earlier signal and gives up when it gets to its check.
   */
  dropPendingDemo(): void {
    this.demoGeneration.advance();
  }

  stop(): void {
    this.drawingsClearTimer.stop();
  }

  private get homeDisplay(): GlobalRect {
    return this.parts.store.getState().homeDisplayBounds;
  }

  private async pointAtSomething(display: GlobalRect): Promise<void> {
    // Taken before the first await. Read any later, it could belong to the next generation, and
    // the cut-off would go unnoticed.
    const { signal } = this.demoGeneration;
    const displayKey = displayKeyFor(display);
    const target =
      this.preparedTargetOn(displayKey) ??
      (await within(tourPointTargetWaitMs, this.findTourPointTarget(display), null));
    const { x, y } = roundPoint(target ?? fallbackSpot(await findFrontmostWindow(), display, menuBarHeightOf(display)));
    // The waits above can take seconds, so the line may have been cut off or the orb may have
    // changed displays by now, and the coordinates would no longer fit.
    if (signal.aborted || displayKeyFor(this.homeDisplay) !== displayKey) return;

    const what = target ? `"${target.label}" (${x}, ${y})` : 'a fallback spot (nothing readable on screen)';
    console.log(`🧭 Tour points at ${what}`);
    const radius = target ? Math.round(target.radius) : undefined;
    this.parts.overlayWindowManager.sendEvent({ type: 'tourDemo', displayKey, demo: 'point', x, y, radius });
    this.drawingsClearTimer.start(drawingsClearDelayMs, () => this.clearCircle());
  }

  /** A quick user may have had something drawn by now, and the circle then goes with that. */
  private clearCircle(): void {
    const { overlayWindowManager, toolkit } = this.parts;
    this.drawingsClearTimer.stop();
    if (!toolkit.drawing.hasAnything) overlayWindowManager.sendEvent({ type: 'clearDrawings' });
  }

  private preparedTargetOn(displayKey: string): TourPointTarget | null {
    const prepared = this.tourPointTarget;
    // With a limit of one minute, a target prepared 45 s ago is used, while one exactly 60 s old
    // is not.
    const isUsable = prepared?.displayKey === displayKey && Date.now() - prepared.preparedAt < tourPointTargetMaxAgeMs;
    return isUsable ? prepared.target : null;
  }

  private async findTourPointTarget(display: GlobalRect): Promise<TourPointTarget | null> {
    const displayKey = displayKeyFor(display);
    // A failed capture becomes an empty list, so the search ends in null like one that found
    // nothing, and the caller falls back instead of rejecting.
    const captures = await captureAllScreensAsJPEG().catch((error) => {
      console.warn('⚠️ The tour could not look at the screen:', errorMessage(error));
      return [];
    });
    const capture = captures.find(({ displayBounds }) => displayKeyFor(displayBounds) === displayKey);
    const screenMap = capture && (await readScreenMap(capture));
    if (!screenMap) return null;
    const orbHome = homePositionOnDisplay(this.parts.store.getState().orbHomeByDisplay, displayKey, display);
    return pickTourPointTarget(screenMap, display, menuBarHeightOf(display), orbHome);
  }
}
