import type { DeskFieldKind, DeskLiveInput } from '@common/desk/deskLive';
import type { Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import { clamp, clamp01 } from '@common/numbers';
import { cutTo } from '@common/text';

const maximumClicks = 3;
const maximumPasteLength = 4000;
const maximumValueLength = 512;

type Modified = Pick<MouseEvent, 'altKey' | 'ctrlKey' | 'metaKey' | 'shiftKey'>;

/** Where the pointer is, in fractions of the surface; null for a surface without a size. */
export function positionOn(surface: Rect, { clientX, clientY }: Pick<MouseEvent, 'clientX' | 'clientY'>): Point | null {
  if (surface.width <= 0 || surface.height <= 0) return null;
  return { x: clamp01((clientX - surface.x) / surface.width), y: clamp01((clientY - surface.y) / surface.height) };
}

export function mouseInput(
  kind: 'move' | 'down' | 'up',
  position: Point,
  event: Modified & Pick<MouseEvent, 'button' | 'detail'>,
): DeskLiveInput {
  const clicks = kind === 'move' ? 0 : clamp(event.detail, 1, maximumClicks);
  return { type: 'mouse', kind, ...position, button: buttonOf(event.button), clicks, modifiers: modifiersOf(event) };
}

export function wheelInput(position: Point, event: Modified & Pick<WheelEvent, 'deltaX' | 'deltaY'>): DeskLiveInput {
  const travel = { deltaX: Math.round(event.deltaX), deltaY: Math.round(event.deltaY) };
  return { type: 'mouse', kind: 'wheel', ...position, ...travel, modifiers: modifiersOf(event) };
}

/** Null for Command-V, which is left to paste: the Desk's clipboard is not the user's. */
export function keyInput(
  kind: 'down' | 'up',
  event: Modified & Pick<KeyboardEvent, 'key' | 'code'>,
): DeskLiveInput | null {
  const { key, code } = event;
  if (event.metaKey && key.toLowerCase() === 'v') return null;
  return { type: 'key', kind, key, code, ...([...key].length === 1 && { text: key }), modifiers: modifiersOf(event) };
}

export function pasteInput(text: string): DeskLiveInput | null {
  return text ? { type: 'text', text: cutTo(text, maximumPasteLength) } : null;
}

/** Null while there is nothing to send. A password goes as it was typed: its spaces belong to it. */
export function valueInput(field: DeskFieldKind, typed: string, submit: boolean): DeskLiveInput | null {
  const text = field === 'password' ? typed : typed.trim();
  return text ? { type: 'value', text: cutTo(text, maximumValueLength), submit } : null;
}

function modifiersOf({ altKey, ctrlKey, metaKey, shiftKey }: Modified): number {
  return (altKey ? 1 : 0) | (ctrlKey ? 2 : 0) | (metaKey ? 4 : 0) | (shiftKey ? 8 : 0);
}

function buttonOf(button: number): 'left' | 'middle' | 'right' {
  if (button === 1) return 'middle';
  return button === 2 ? 'right' : 'left';
}
