import type { DrawingItem } from '@common/drawing/drawingItem';
import { clamp, sum } from '@common/numbers';
import type { Reveal } from '../timeline';
import { naturalDurationMs } from './naturalDuration';

const gapMs = 110;
const partGapMs = 45;
const sentenceShare = 0.9;
const minimumRoomMs = 400;
const slowestSqueeze = 0.12;
/** Under a harder squeeze than this, items overlap rather than draw faster than a hand could. */
const fastestStroke = 0.45;

interface LineUp {
  places: { item: DrawingItem; reveal: Reveal }[];
  endMs: number;
}

/** Times a beat's items one after another, squeezed if need be into the time that its line takes to say. */
export function lineUp(items: readonly DrawingItem[], startMs: number, speakingMs: number): LineUp {
  const roomMs = Math.max(minimumRoomMs, speakingMs * sentenceShare);
  const squeeze = clamp(roomMs / sum(items.map(slotMs)), slowestSqueeze, 1);
  const places: LineUp['places'] = [];
  let cursorMs = startMs;
  for (const item of items) {
    const durationMs = naturalDurationMs(item) * Math.max(fastestStroke, squeeze);
    places.push({ item, reveal: { startMs: cursorMs, durationMs } });
    cursorMs += slotMs(item) * squeeze;
  }
  return { places, endMs: cursorMs };
}

function slotMs(item: DrawingItem): number {
  const durationMs = naturalDurationMs(item);
  return durationMs && durationMs + (item.type === 'part' ? partGapMs : gapMs);
}
