/*
 * Ties the mark functions to one turn's screen. The lookups and the marks share one `ScreenItems`,
 * so a target given to a mark is resolved against the same items that `item` and `find` search.
 */
import type { DrawingRuntimeInit } from '../../protocol';
import type { OpQueue } from '../opQueue';
import { box, circle, highlight, region, underline } from './frameMarks';
import { arrow, line, path } from './lineMarks';
import { MarkedScreen } from './markedScreen';
import { ScreenItems } from './screenItems';
import { badge, pill, text, write } from './wordMarks';

/** The globals that find things on the user's screen and mark them. */
export function markGlobals(init: DrawingRuntimeInit, queue: OpQueue) {
  const items = new ScreenItems(init.items, queue);
  const screen = new MarkedScreen(init.screen, items, queue);
  return {
    // Wrapped so that the method keeps its `this` when a program calls it as a bare function.
    item: (reference: unknown) => items.item(reference),
    find: (query: unknown, within: unknown) => items.find(query, within),
    circle: circle.bind(null, screen),
    box: box.bind(null, screen),
    underline: underline.bind(null, screen),
    arrow: arrow.bind(null, screen),
    line: line.bind(null, screen),
    path: path.bind(null, screen),
    pill: pill.bind(null, screen),
    badge: badge.bind(null, screen),
    region: region.bind(null, screen),
    text: text.bind(null, screen),
    write: write.bind(null, screen),
    highlight: highlight.bind(null, screen),
  };
}
