/*
 * Picks the spot that the orb circles or points at during the tour. Items from the screen map pass
 * through filters for name, distance from the orb, size and position, and the best scored one
 * becomes a centre, a radius and a label. When the picker gives null, the fallback derives a spot
 * from the front window or the menu bar instead. Results are in coordinates of the display,
 * whereas the fallback takes its rectangles in global ones.
 */
import { distance } from '@common/geometry/point';
import { containsPoint, rectCenter, type Size } from '@common/geometry/rect';
import { type DisplayPoint, type GlobalRect, globalToDisplay } from '@common/geometry/spaces';
import { clamp } from '@common/numbers';
import { countWords } from '@common/text';
import type { ScreenMap, ScreenMapItem } from '@main/screen/map/screenMap';

const minimumSide = 14;
const maximumWidth = 420;
const maximumHeight = 90;
const minimumRadius = 22;
const maximumRadius = 64;
const ringMargin = 6;
const orbClearance = 140;
const menuBarMargin = 4;
const nameLimits = { minimumLength: 2, maximumLength: 30, maximumWords: 4, briefWords: 2 };
const scores = { control: 3, otherRole: 1.5, briefName: 0.5, centre: 3 };
const titleBarOffset = { x: 110, y: 14 };
const menuBarSpotInset = 150;

const controlRoles = new Set([
  'button',
  'link',
  'tab',
  'menu item',
  'checkbox',
  'radio button',
  'pop up button',
  'field',
  'search field',
]);

export interface TourPointTarget extends DisplayPoint {
  radius: number;
  label: string;
}

/** What the orb circles at "like this": a small, named control near the middle and well away from the orb. */
export function pickTourPointTarget(
  screenMap: Pick<ScreenMap, 'items'>,
  display: Size,
  menuBarHeight: number,
  orbHome: DisplayPoint,
): TourPointTarget | null {
  // The sort is stable, so of equal scores the item that comes first in the screen map wins.
  const [best] = screenMap.items
    .filter(({ text, local }) => isNameLike(text) && distance(rectCenter(local), orbHome) >= orbClearance)
    .filter((item) => isWorthCircling(item, display, menuBarHeight))
    .sort((first, second) => scoreOf(second, display) - scoreOf(first, display));
  if (!best) return null;
  // An item of 60 by 20 has a half diagonal of about 31.6, which gives a radius of about 37.6.
  const radius = clamp(halfDiagonalOf(best.local) + ringMargin, minimumRadius, maximumRadius);
  return { ...rectCenter(best.local), radius, label: best.text.trim() };
}

/** With nothing readable on screen: the front window's title bar, or else the menu bar. */
export function fallbackSpot(frontWindow: GlobalRect | null, display: GlobalRect, menuBarHeight: number): DisplayPoint {
  // Tests just the window's top left corner, so a window that starts on another display counts as
  // absent even if it reaches into this one.
  if (!frontWindow || !containsPoint(display, frontWindow)) {
    return { x: display.width - menuBarSpotInset, y: menuBarHeight / 2 };
  }
  const { x, y, width } = frontWindow;
  // A window narrower than 220 is pointed at in its middle: at a width of 120 the offset is 60,
  // not 110.
  return globalToDisplay({ x: x + Math.min(titleBarOffset.x, width / 2), y: y + titleBarOffset.y }, display);
}

function isNameLike(text: string): boolean {
  const name = text.trim();
  const isShort = name.length <= nameLimits.maximumLength && countWords(name) <= nameLimits.maximumWords;
  // Needs a letter of any script, which rules out clocks and bare numbers such as "12:45".
  return isShort && name.length >= nameLimits.minimumLength && /\p{L}/u.test(name);
}

function isWorthCircling({ local }: ScreenMapItem, display: Size, menuBarHeight: number): boolean {
  const { x, y, width, height } = local;
  const fitsRing = Math.min(width, height) >= minimumSide && width <= maximumWidth && height <= maximumHeight;
  const isOnDisplay = x >= 0 && x + width <= display.width && y + height <= display.height;
  return fitsRing && isOnDisplay && y >= menuBarHeight + menuBarMargin;
}

function scoreOf({ role, text, local }: ScreenMapItem, display: Size): number {
  const roleScore = role ? (controlRoles.has(role) ? scores.control : scores.otherRole) : 0;
  const wordScore = countWords(text) <= nameLimits.briefWords ? scores.briefName : 0;
  const offCentre = distance(rectCenter(local), { x: display.width / 2, y: display.height / 2 });
  // The last term falls from 3 in the middle of the display to 0 in a corner. A control with a
  // brief name therefore scores at least 3.5, as much as brief text without a role gets in the
  // very middle.
  return roleScore + wordScore + scores.centre * (1 - offCentre / halfDiagonalOf(display));
}

function halfDiagonalOf({ width, height }: Size): number {
  return Math.hypot(width, height) / 2;
}
