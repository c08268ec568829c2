import { EventEmitter } from 'node:events';
import type { HookKeyEvent } from '@platform/api/input';
import { desktop } from '@platform/desktop';
import { ModifierKey } from './modifierKey';
import { isSendingKey, isSendingSyntheticKeys } from './syntheticKeys';

/** A press that is cancelled was not ended by the user, so what was said during it is no question. */
export type ShortcutTransition = 'pressed' | 'released' | 'cancelled';
export type ShortcutChord = 'w' | 'enter' | 'up' | 's' | 'n';

/** With the shortcut held, each of these makes Ctrl+Alt+Del. */
const deleteKeyCodes = ['Delete', 'NumpadDelete', 'NumpadDecimal'];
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
  private readonly control = new ModifierKey(['Ctrl', 'CtrlRight']);
  private readonly option = new ModifierKey(desktop().os === 'win32' ? ['Alt'] : ['Alt', 'AltRight']);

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
    this.cancelShortcut();
  }

  /** Windows discards low-level hooks at sleep and at the lock screen. */
  restart(): void {
    if (!this.isHookRunning) return;
    this.stop();
    this.start();
  }

  /** For when the system takes the keyboard away, and the keys' coming up will never be told. */
  cancelShortcut(): void {
    this.control.forget();
    this.option.forget();
    if (!this.isShortcutCurrentlyPressed) return;
    this.isShortcutCurrentlyPressed = false;
    this.emit('transition', 'cancelled');
  }

  private handleKeyDown(event: HookKeyEvent): void {
    const { control, option } = this;
    const { key } = event;
    const { ctrlKey, altKey } = this.readFlags(event);
    if (key === 'Escape' && !isSendingKey('Escape')) this.emit('escapePressed');
    if (deleteKeyCodes.includes(key) && this.isShortcutCurrentlyPressed && !isSendingKey('Delete')) {
      this.cancelShortcut();
      return;
    }
    if (isSendingSyntheticKeys()) return;

    const chord = chordByKeyCode.get(key);
    if (chord && (ctrlKey || control.isHeld) && (altKey || option.isHeld)) this.emit('chord', chord);
    control.noteKeyDown(key);
    option.noteKeyDown(key);
    this.reportShortcut((ctrlKey || control.has(key)) && (altKey || option.has(key)));
  }

  private handleKeyUp(event: HookKeyEvent): void {
    const { control, option } = this;
    const { key } = event;
    const wasHeld = control.noteKeyUp(key) || option.noteKeyUp(key);
    const { ctrlKey, altKey } = this.readFlags(event);
    if (!isSendingSyntheticKeys()) {
      // The hook may still report the flag of the very modifier that came up.
      this.reportShortcut(ctrlKey && altKey && !control.has(key) && !option.has(key));
    } else if (wasHeld && !control.isHeld && !option.isHeld) {
      // One modifier coming up may be Pavu's own paste; the last one is the user letting go.
      this.reportShortcut(false);
    }
  }

  private readFlags({ key, ctrlKey, altKey }: HookKeyEvent): { ctrlKey: boolean; altKey: boolean } {
    // On many layouts the right Alt of Windows is AltGr, which arrives as Control and Alt together.
    if (key === 'AltRight' && !this.option.has(key)) {
      this.option.doubtFlag();
      return { ctrlKey: this.control.readFlag(ctrlKey), altKey: this.option.isHeld };
    }
    return { ctrlKey: this.control.readFlag(ctrlKey), altKey: this.option.readFlag(altKey) };
  }

  private reportShortcut(isPressed: boolean): void {
    if (isPressed === this.isShortcutCurrentlyPressed) return;
    this.isShortcutCurrentlyPressed = isPressed;
    this.emit('transition', isPressed ? 'pressed' : 'released');
  }
}
