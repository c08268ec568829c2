/*
 * Turns the events of the `uiohook-napi` library into those of `InputHook`. The first start loads
 * the library and connects its listeners, which translate each event and emit it on `events`;
 * later starts reuse that connection. Subscribers can attach before the first start, since the
 * emitter exists from construction.
 */
import { EventEmitter } from 'node:events';
import { createRequire } from 'node:module';
import type { UiohookKeyboardEvent, UiohookMouseEvent } from 'uiohook-napi';
import type { HookMouseEvent, InputHook, InputHookEvents } from '../api/input';
import { modifiersOf } from '../api/input';

type HookLibrary = typeof import('uiohook-napi');

const rightButton = 2;
const middleButton = 3;

/**
 * A button that is neither right nor middle counts as left, so the extra side buttons of a mouse
 * do too.
 */
function mouseEventOf(event: UiohookMouseEvent): HookMouseEvent {
  const otherButton = event.button === middleButton ? 'middle' : 'left';
  return { button: event.button === rightButton ? 'right' : otherButton, clicks: event.clicks, ...modifiersOf(event) };
}

/** The native library is loaded at the first start, so a machine that lacks it loses only the hook. */
export class NativeInputHook implements InputHook {
  readonly events = new EventEmitter<InputHookEvents>();
  private hook: HookLibrary['uIOhook'] | null = null;

  start(): void {
    // Connecting once matters: a second connection after stop and start would emit every event
    // twice. If loading throws, the field stays null and the next start tries again.
    this.hook ??= this.connect(createRequire(import.meta.url)('uiohook-napi'));
    this.hook.start();
  }

  stop(): void {
    this.hook?.stop();
  }

  private connect({ uIOhook, UiohookKey, WheelDirection }: HookLibrary) {
    // The library maps names to codes, and this turns it round. Where two names share a code, the
    // later one wins; a code without a name gives an empty key.
    const keyNameByCode = new Map<number, string>(Object.entries(UiohookKey).map(([name, code]) => [code, name]));
    const keyEventOf = (event: UiohookKeyboardEvent) => ({
      key: keyNameByCode.get(event.keycode) ?? '',
      ...modifiersOf(event),
    });
    // `on` returns the hook itself, so the end of the chain is what `start` stores.
    return uIOhook
      .on('keydown', (event) => this.events.emit('keydown', keyEventOf(event)))
      .on('keyup', (event) => this.events.emit('keyup', keyEventOf(event)))
      .on('mousedown', (event) => this.events.emit('mousedown', mouseEventOf(event)))
      .on('mouseup', (event) => this.events.emit('mouseup', mouseEventOf(event)))
      .on('wheel', ({ direction, rotation }) =>
        this.events.emit('wheel', {
          direction: direction === WheelDirection.HORIZONTAL ? 'horizontal' : 'vertical',
          rotation,
        }),
      );
  }
}
