import type { EventEmitter } from 'node:events';
import type { Point } from '@common/geometry/point';

export interface Modifiers {
  ctrlKey: boolean;
  altKey: boolean;
  shiftKey: boolean;
  metaKey: boolean;
}

/** The modifiers alone, out of an event that holds much else. */
export function modifiersOf({ ctrlKey, altKey, shiftKey, metaKey }: Modifiers): Modifiers {
  return { ctrlKey, altKey, shiftKey, metaKey };
}

export interface HookKeyEvent extends Modifiers {
  /**
   * The physical key: "A" to "Z", "0" to "9", "Ctrl", "CtrlRight", "Alt", "AltRight", "Shift", "Meta", "Escape",
   * "Enter", "NumpadEnter", "Numpad1", "ArrowUp", "Space", "Comma", "F5" and so on; empty for a key with no name.
   */
  key: string;
}

/** The hook's own positions differ from system to system, so ask `Displays.cursorPoint` for the place. */
export interface HookMouseEvent extends Modifiers {
  button: 'left' | 'right' | 'middle';
  clicks: number;
}

export interface HookWheelEvent {
  direction: 'vertical' | 'horizontal';
  /** Positive downward or rightward. */
  rotation: number;
}

export interface InputHookEvents {
  keydown: [HookKeyEvent];
  keyup: [HookKeyEvent];
  mousedown: [HookMouseEvent];
  mouseup: [HookMouseEvent];
  wheel: [HookWheelEvent];
}

/** Sees the keys and buttons of every app, synthesized ones included, while it runs. */
export interface InputHook {
  readonly events: EventEmitter<InputHookEvents>;
  /** Throws when the system refuses the hook. */
  start(): void;
  stop(): void;
}

type Letter = 'A' | 'B' | 'C' | 'D' | 'E' | 'F' | 'G' | 'H' | 'I' | 'J' | 'K' | 'L' | 'M';
type LaterLetter = 'N' | 'O' | 'P' | 'Q' | 'R' | 'S' | 'T' | 'U' | 'V' | 'W' | 'X' | 'Y' | 'Z';
type NonZeroDigit = 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
type FunctionKey = `F${NonZeroDigit}` | `F1${0 | NonZeroDigit}` | `F2${0 | 1 | 2 | 3 | 4}`;
type ModifierKey = 'LeftCmd' | 'LeftWin' | 'LeftSuper' | 'LeftControl' | 'LeftAlt' | 'LeftShift';
type EditingKey = 'Enter' | 'Return' | 'Escape' | 'Tab' | 'Space' | 'Backspace' | 'Delete';
type MovingKey = 'Up' | 'Down' | 'Left' | 'Right' | 'PageUp' | 'PageDown';

/** "Num0" to "Num9" are the digits of the main row. */
export type SynthesisKey =
  Letter | LaterLetter | `Num${0 | NonZeroDigit}` | FunctionKey | ModifierKey | EditingKey | MovingKey;

export type ScrollDirection = 'up' | 'down' | 'left' | 'right';

export interface SynthesisSettings {
  pointerPixelsPerSecond: number;
  mousePauseMs: number;
  keyPauseMs: number;
}

export interface ForeignWindow {
  title(): Promise<string>;
  focus(): Promise<void>;
}

/** Positions here are physical pixels on Windows (see `Displays.pointToPhysical`), points elsewhere. */
export interface InputSynthesis {
  /** Only notes the settings: nothing is loaded before the first action. */
  configure(settings: SynthesisSettings): void;
  pointerPosition(): Promise<Point>;
  /** Along a straight line, at the configured speed. */
  movePointer(target: Point): Promise<void>;
  click(button: 'left' | 'right', isDoubleClick: boolean): Promise<void>;
  /** A step is one notch of a mouse wheel. */
  scroll(direction: ScrollDirection, steps: number): Promise<void>;
  type(text: string): Promise<void>;
  pressKeys(keys: SynthesisKey[]): Promise<void>;
  releaseKeys(keys: SynthesisKey[]): Promise<void>;
  activeWindow(): Promise<ForeignWindow>;
}

/** A format that is absent is not on the clipboard. */
export interface ClipboardContent {
  text?: string;
  html?: string;
  rtf?: string;
  png?: Uint8Array;
}

export interface Clipboard {
  read(): Promise<ClipboardContent>;
  /** Replaces all that the clipboard holds, in one write. */
  write(content: ClipboardContent): Promise<void>;
}
