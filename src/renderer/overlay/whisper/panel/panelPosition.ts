/*
 * Works out where the panel may stand within a display's bounds and stores the chosen point under
 * a key for each display. Loading and saving build that key in one place, so they cannot drift
 * apart.
 */
import { roundPoint } from '@common/geometry/point';
import { inflateRect, shiftInto } from '@common/geometry/rect';
import type { DisplayPoint, DisplayRect } from '@common/geometry/spaces';
import { loadPoint, savePoint } from '@renderer/shared/dom/storedPoint';

export const panelWidth = 480;
const edgeMargin = 16;

/** Against the right edge, halfway down. */
export function defaultPosition(panelHeight: number, bounds: DisplayRect): DisplayPoint {
  // Bounds of 1440 by 900 at the origin and a panel 520 high give x = 1440 - 480 - 16 = 944 and y
  // = (900 - 520) / 2 = 190.
  return { x: bounds.x + bounds.width - panelWidth - edgeMargin, y: bounds.y + (bounds.height - panelHeight) / 2 };
}

export function maximumPanelHeight(bounds: DisplayRect): number {
  return bounds.height - 2 * edgeMargin;
}

/** A panel too large for the bounds keeps its top left corner inside, where its handle is. */
export function clampIntoBounds(point: DisplayPoint, panelHeight: number, bounds: DisplayRect): DisplayPoint {
  const panel = { ...point, width: panelWidth, height: panelHeight };
  // The negative amount shrinks the bounds, which keeps the margin free on all four sides.
  const { x, y } = shiftInto(panel, inflateRect(bounds, -edgeMargin));
  return roundPoint({ x, y });
}

export function loadPosition(displayKey: string): DisplayPoint | null {
  return loadPoint(positionStorageKey(displayKey));
}

export function savePosition(displayKey: string, position: DisplayPoint): void {
  savePoint(positionStorageKey(displayKey), position);
}

function positionStorageKey(displayKey: string): string {
  return `pavu.whisperPanel.position.${displayKey}`;
}
