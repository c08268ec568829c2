/*
 * Sets the unhurried drawing time, in milliseconds, of each kind of drawing item. `lineUp` adds
 * these times up as slots and shortens them when a beat has too little room. A result of 0 has its
 * own meaning there: the item gets no gap either, so the next item starts at the same moment.
 */
import type { DrawingItem } from '@common/drawing/drawingItem';
import type { PaperItem } from '@common/drawing/paperItem';
import type { ScreenMark } from '@common/drawing/screenMark';
import { clamp } from '@common/numbers';

/** How long an item takes to draw when nothing presses. A change to something already drawn takes no time. */
export function naturalDurationMs(item: DrawingItem): number {
  switch (item.type) {
    case 'mark':
      return markDurationMs(item.mark);
    case 'paper':
      return 420;
    case 'paperItem':
      return paperItemDurationMs(item.item);
    case 'scene':
      return 260;
    case 'part':
      // A group has no stroke of its own to wait for, so the part after it starts at once.
      return item.part.shape === 'group' ? 0 : 300;
    case 'followups':
      return 320;
    case 'label':
    case 'move':
    case 'animate':
    case 'recolor':
    case 'erase':
    case 'clear':
      return 0;
  }
}

function markDurationMs(mark: ScreenMark): number {
  switch (mark.kind) {
    case 'write':
      // Six letters or fewer get the floor of 800, ten get 1200, and from thirty on the time stays
      // at 3600.
      return clamp(120 * mark.text.length, 800, 3600);
    case 'pill':
    case 'badge':
    case 'text':
      return 380;
    default:
      return 560;
  }
}

function paperItemDurationMs(item: PaperItem): number {
  switch (item.kind) {
    case 'node':
      return 720;
    case 'arrow':
      // Without `tokens` the count is 0 and the arrow takes 640; three tokens make it 970.
      return 640 + 110 * (item.tokens?.count ?? 0);
    case 'text':
      return clamp(30 * item.text.length, 360, 1500);
    case 'math':
      return clamp(42 * item.expr.length, 420, 1600);
    case 'list':
      // Five entries take 2100 and six reach the cap. There is no floor, so an empty list takes 0
      // and no slot.
      return Math.min(420 * item.items.length, 2200);
    case 'shape':
      return item.shape === 'glow' ? 500 : 620;
    case 'highlight':
    case 'crossOut':
    case 'divider':
      return 460;
  }
}
