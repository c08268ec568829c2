import type { HookMouseEvent } from '../../api/input';
import { modifiersOf } from '../../api/input';
import { pixelsPerWheelStep } from '../pageProtocol';

const buttons: HookMouseEvent['button'][] = ['left', 'middle', 'right'];

/** The hook's name for a key, from the page's `code`: "KeyA" is "A", "ControlLeft" is "Ctrl". */
function hookKeyName(code: string): string {
  return code
    .replace(/^(Key|Digit)/, '')
    .replace(/^(Control|Alt|Shift|Meta)Left$/, '$1')
    .replace('Control', 'Ctrl');
}

function listen<Type extends keyof WindowEventMap>(type: Type, report: (event: WindowEventMap[Type]) => void): void {
  addEventListener(type, (event) => event.isTrusted && report(event), { capture: true, passive: true });
}

/** Tells the main process of every key and button, as a global hook would. */
export function installInputReports(): void {
  for (const type of ['keydown', 'keyup'] as const) {
    listen(type, (event) => tellDesktop({ type, event: { key: hookKeyName(event.code), ...modifiersOf(event) } }));
  }
  // Pointer events, since a page that cancels one gets no mouse event after it.
  const reportButton = (type: 'mousedown' | 'mouseup', event: PointerEvent) => {
    const button = buttons[event.button] ?? 'left';
    return tellDesktop({ type, event: { button, clicks: countClicks(event), ...modifiersOf(event) } });
  };
  listen('pointerdown', (event) => reportButton('mousedown', event));
  listen('pointerup', (event) => reportButton('mouseup', event));
  listen('pointermove', ({ clientX, clientY }) => tellDesktop({ type: 'pointer', point: { x: clientX, y: clientY } }));
  listen('wheel', ({ deltaX, deltaY }) => {
    const direction = Math.abs(deltaX) > Math.abs(deltaY) ? 'horizontal' : 'vertical';
    const rotation = (direction === 'horizontal' ? deltaX : deltaY) / pixelsPerWheelStep;
    return tellDesktop({ type: 'wheel', event: { direction, rotation } });
  });
}

const doubleClickMs = 400;
let lastPress = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0, clicks: 0 };

function countClicks({ type, timeStamp: at, clientX: x, clientY: y }: PointerEvent): number {
  if (type === 'pointerdown') {
    const isRepeat = at - lastPress.at < doubleClickMs && x === lastPress.x && y === lastPress.y;
    lastPress = { at, x, y, clicks: isRepeat ? lastPress.clicks + 1 : 1 };
  }
  return lastPress.clicks;
}
