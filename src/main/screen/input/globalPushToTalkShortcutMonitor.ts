import { EventEmitter } from 'node:events';
import type { HookKeyEvent } from '@platform/api/input';
import { desktop } from '@platform/desktop';
import { isSendingSyntheticKeys } from './syntheticKeys';

export type ShortcutTransition = 'pressed' | 'released';
export type ShortcutChord = 'w' | 'enter' | 'up' | 's' | 'n';

const controlKeyCodes = ['Ctrl', 'CtrlRight'];
const optionKeyCodes = ['Alt', 'AltRight'];
const modifierKeyCodes = [...controlKeyCodes, ...optionKeyCodes];
const chordByKeyCode = new Map<string, ShortcutChord>([
  ['W', 'w'],
  ['Enter', 'enter'],
  ['NumpadEnter', 'enter'],
  ['ArrowUp', 'up'],
  ['S', 's'],
  ['N', 'n'],
]);

/**
 * Watches the keys of every app for Control and Option held together, for the chords made with them, and for Escape.
 * It alone starts and stops the input hook, so the hook's other listeners hear something only while it runs.
 */
export class GlobalPushToTalkShortcutMonitor extends EventEmitter<{
  transition: [ShortcutTransition];
  chord: [ShortcutChord];
  escapePressed: [];
}> {
  private isHookRunning = false;
  isShortcutCurrentlyPressed = false;
  /** Synthesized presses can lack the modifier flags, so chords also go by the keys that were seen going down. */
  private readonly heldModifierKeyCodes = new Set<string>();

  constructor(private readonly hook = desktop().inputHook) {
    super();
    hook.events.on('keydown', (event) => this.handleKeyDown(event));
    hook.events.on('keyup', (event) => this.handleKeyUp(event));
  }

  start(): void {
    if (this.isHookRunning) return;
    try {
      this.hook.start();
      this.isHookRunning = true;
    } catch (error) {
      console.warn('⚠️ Failed to start global keyboard hook:', error);
    }
  }

  stop(): void {
    if (!this.isHookRunning) return;
    try {
      this.hook.stop();
    } catch {
      // The system may have taken the hook away already, which is all that was wanted.
    }
    this.isHookRunning = false;
    this.heldModifierKeyCodes.clear();
    this.reportShortcut(false);
  }

  /** Windows discards low-level hooks at sleep and at the lock screen. */
  restart(): void {
    if (!this.isHookRunning) return;
    this.stop();
    this.start();
  }

  private handleKeyDown({ key, ctrlKey, altKey }: HookKeyEvent): void {
    if (isSendingSyntheticKeys()) return;
    if (key === 'Escape') this.emit('escapePressed');

    const chord = chordByKeyCode.get(key);
    if (chord && (ctrlKey || this.isHeld(controlKeyCodes)) && (altKey || this.isHeld(optionKeyCodes))) {
      this.emit('chord', chord);
    }
    if (modifierKeyCodes.includes(key)) this.heldModifierKeyCodes.add(key);
    this.reportShortcut((ctrlKey || controlKeyCodes.includes(key)) && (altKey || optionKeyCodes.includes(key)));
  }

  private handleKeyUp({ key, ctrlKey, altKey }: HookKeyEvent): void {
    const wasHeld = this.heldModifierKeyCodes.delete(key);
    if (!isSendingSyntheticKeys()) {
      // The hook may still report the flag of the very modifier that came up.
      this.reportShortcut(ctrlKey && altKey && !modifierKeyCodes.includes(key));
    } else if (wasHeld && this.heldModifierKeyCodes.size === 0) {
      // One modifier coming up may be Pavu's own paste; the last one is the user letting go.
      this.reportShortcut(false);
    }
  }

  private isHeld(keyCodes: string[]): boolean {
    return keyCodes.some((keyCode) => this.heldModifierKeyCodes.has(keyCode));
  }

  private reportShortcut(isPressed: boolean): void {
    if (isPressed === this.isShortcutCurrentlyPressed) return;
    this.isShortcutCurrentlyPressed = isPressed;
    this.emit('transition', isPressed ? 'pressed' : 'released');
  }
}
