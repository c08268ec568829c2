/*
 * Defines the events that drive the overlay pages, as one union tagged by `type` and grouped into
 * orb, gestures, drawings and settings box. Events tied to one display carry its `displayKey`; the
 * others, such as `returnHome`, name none.
 */
import type { ControlCenterRoute } from '../controlCenter/route';
import type { DrawingItem } from '../drawing/drawingItem';
import type { DisplayPoint, GlobalRect } from '../geometry/spaces';
import type { TourDemo } from '../onboarding/tourState';

/**
 * The intersection with `DisplayPoint` puts `x` and `y` directly on the event, not in a nested
 * point.
 */
type OrbEvent =
  | ({ type: 'flyTo'; displayKey: string; label: string | null } & DisplayPoint)
  | ({ type: 'telegraphAction'; displayKey: string; actionKind: 'click' | 'scroll' } & DisplayPoint)
  | { type: 'returnHome' }
  | { type: 'tourDemo'; displayKey: string; demo: TourDemo; x?: number; y?: number; radius?: number };

type GestureEvent =
  | { type: 'lassoTrail'; displayKey: string; points: DisplayPoint[] }
  | { type: 'lassoClosed'; displayKey: string }
  | { type: 'lassoCancelled' }
  | {
      type: 'portalCharging';
      displayKey: string;
      points: DisplayPoint[];
      centerX: number;
      centerY: number;
      progress: number;
    }
  | { type: 'portalChargingCancelled' };

export type DrawingEvent =
  | { type: 'drawPlan'; displayKey: string; items: DrawingItem[] }
  | { type: 'drawReveal'; itemIds: string[]; speakingMs: number }
  /** These were planned, but the voice will never reach them. */
  | { type: 'drawDrop'; itemIds: string[] }
  | { type: 'drawHurry' }
  | { type: 'clearDrawings' };

type SettingsBoxEvent =
  | { type: 'openSettingsBox'; displayKey: string; route?: ControlCenterRoute }
  | { type: 'navigateControlCenter'; route: ControlCenterRoute }
  | { type: 'closeSettingsBox' };

/** A page ignores an event that names another display; coordinates are points of the display named. */
export type OverlayEvent =
  OrbEvent | GestureEvent | DrawingEvent | SettingsBoxEvent | { type: 'pointerInteractivityReset' };

/**
 * Both rectangles are in desktop points, so their origin must be subtracted before use in a
 * display's own points.
 */
export interface OverlayInitInfo {
  displayBounds: GlobalRect;
  workArea: GlobalRect;
  /** The orb makes its welcome. */
  isFirstAppearance: boolean;
}

/**
 * The list is compared as plain strings, so the compiler doesn't tie it to `DrawingEvent`: a new
 * member of that union has to be added here too.
 */
export function isDrawingEvent(event: OverlayEvent): event is DrawingEvent {
  return ['drawPlan', 'drawReveal', 'drawDrop', 'drawHurry', 'clearDrawings'].includes(event.type);
}
