import { roundPoint } from '@common/geometry/point';
import { distanceToRect, rectCenter } from '@common/geometry/rect';
import { type GlobalPoint, type GlobalRect, globalToScreenshot } from '@common/geometry/spaces';
import { desktop } from '@platform/desktop';
import { type ScreenCapture, screenshotFrameOf } from '../capture/screenCapture';
import type { MenuBarItem } from './menuBarItems';

/** Words that make a question one about the menu bar. */
export const menuBarQuestionPattern =
  /menu ?bar|status (?:bar|icon)|wi-?fi|wireless|battery|bluetooth|clock|\btime\b|control cent|volume|sound|airdrop|focus|do not disturb|vpn|spotlight|siri|now playing|top[ -]right|icon (?:up )?(?:at|in) the top/i;

const fillerWords = /\b(?:icon|item|menu ?bar|status|button|the|in|top)\b/gi;
const minimumLabelKeyLength = 3;

/** The item that a pointing label such as "the wifi icon" names. */
export function findMenuBarItem(items: MenuBarItem[], label: string): MenuBarItem | null {
  const labelKey = normalizeName(label.replace(fillerWords, ''));
  if (labelKey.length < minimumLabelKeyLength) return null;
  const found = items.find(({ name }) => {
    const key = normalizeName(shortMenuBarItemName(name));
    return key && (key.includes(labelKey) || labelKey.includes(key));
  });
  return found ?? null;
}

/** Every display shows the same icons from its right edge, but the system reports them on one display only. */
export function menuBarItemCentreOn(item: MenuBarItem, targetDisplay: GlobalRect): GlobalPoint {
  const centre = rectCenter(item);
  const source = desktop().displays.nearestPoint(roundPoint(centre)).bounds;
  return {
    x: centre.x + (targetDisplay.x + targetDisplay.width - source.x - source.width),
    y: centre.y + (targetDisplay.y - source.y),
  };
}

/** The line that tells the brain where the icons are; empty when none is in the screenshot. */
export function formatMenuBarContext(items: MenuBarItem[], capture: ScreenCapture): string {
  const frame = screenshotFrameOf(capture);
  const screenshot = { x: 0, y: 0, width: frame.screenshotWidth, height: frame.screenshotHeight };
  const entries = items
    .map((item) => ({
      name: shortMenuBarItemName(item.name),
      ...roundPoint(globalToScreenshot(menuBarItemCentreOn(item, capture.displayBounds), frame)),
    }))
    .filter((entry) => distanceToRect(entry, screenshot) === 0)
    .sort((first, second) => first.x - second.x)
    .map(({ name, x, y }) => `${name} (${x}, ${y})`);
  if (entries.length === 0) return '';
  const { screenNumber } = capture;
  return `<menu_bar screen="${screenNumber}">menu bar icons, exact centres in screen ${screenNumber}'s screenshot pixels: ${entries.join(' · ')}</menu_bar>`;
}

/** What follows the comma is the icon's state: "Battery, 80 percent". */
function shortMenuBarItemName(name: string): string {
  return name.replace(/,.*/s, '').replaceAll('\u2011', '-').trim();
}

function normalizeName(name: string): string {
  return name
    .toLowerCase()
    .replaceAll('centre', 'center')
    .replace(/[^a-z0-9]/g, '');
}
