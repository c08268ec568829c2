import { EventEmitter } from 'node:events';
import { secondMs } from '@common/durations';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import { Timer } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

const drawingsLifetimeMs = 10 * secondMs;
const idleCheckIntervalMs = secondMs;
const stageHideDelayMs = 400;
/** After each of these there may be ink on the screen, and no card that it belongs to. */
const inkEvents = new Set<OverlayEvent['type']>(['drawPlan', 'drawReveal', 'drawDrop', 'lassoClosed']);

/** How long what Pavu drew stays up. Marks go once it has been idle a while; a card or a model waits for the user. */
export class Drawings extends EventEmitter<{ showedSomething: [] }> {
  private readonly drawingsClearTimer = new Timer();
  private readonly stageHideTimer = new Timer();

  constructor(private readonly parts: CompanionParts<'toolkit' | 'overlayWindowManager' | 'overlay' | 'activity'>) {
    super();
  }

  get isStageOpen(): boolean {
    return this.parts.toolkit.drawing.hasStage;
  }

  stop(): void {
    this.drawingsClearTimer.stop();
    this.stageHideTimer.stop();
  }

  emitOverlayEvent(event: OverlayEvent): void {
    if (inkEvents.has(event.type)) this.scheduleDrawingsClear();
    if (event.type === 'drawReveal' || event.type === 'flyTo') this.emit('showedSomething');
    this.parts.overlayWindowManager.sendEvent(event);
  }

  /** The sentence that the strokes belong to is over. */
  hurry(): void {
    if (this.parts.toolkit.drawing.hasAnything) this.emitOverlayEvent({ type: 'drawHurry' });
  }

  clearDrawings(): void {
    const hadStage = this.isStageOpen;
    this.parts.toolkit.forgetDrawings();
    this.drawingsClearTimer.stop();
    this.emitOverlayEvent({ type: 'clearDrawings' });
    if (hadStage) this.hideTransientOverlayAfterStage();
  }

  /** Closing the last card or model ends the explanation, and takes its marks along. */
  handleDrawingClosed(id: string): void {
    this.parts.toolkit.drawing.forget(id);
    if (!this.isStageOpen) this.clearDrawings();
    this.hideTransientOverlayAfterStage();
  }

  handleDrawingMoved(id: string, dx: number, dy: number, isTurned: boolean): void {
    this.parts.toolkit.drawing.userMoved(id, dx, dy, isTurned);
    this.scheduleDrawingsClear();
  }

  private scheduleDrawingsClear(): void {
    const { activity } = this.parts;
    let idleSince: number | null = null;
    this.drawingsClearTimer.repeat(idleCheckIntervalMs, () => {
      const isBusy = activity.isAnswering || activity.isDictating;
      idleSince = isBusy ? null : (idleSince ?? Date.now());
      if (this.isStageOpen) this.drawingsClearTimer.stop();
      else if (idleSince !== null && Date.now() - idleSince >= drawingsLifetimeMs) this.clearDrawings();
    });
  }

  private hideTransientOverlayAfterStage(): void {
    const { activity, overlay } = this.parts;
    this.stageHideTimer.start(stageHideDelayMs, () => {
      if (!activity.isAnswering && !activity.isListeningNow) overlay.hideTransientOverlay();
    });
  }
}
