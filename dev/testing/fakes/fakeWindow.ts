/*
 * Models a desktop window as a small state machine without opening one. Showing, focusing, hiding
 * and destroying all pass through `become`, which makes `destroyed` final, while the other setters
 * just record their values. Messages to the page collect in `sent` until the window is destroyed.
 */
import { EventEmitter } from 'node:events';
import type { Rect } from '@common/geometry/rect';
import type {
  DesktopWindow,
  PageSource,
  WindowEvents,
  WindowLevel,
  WindowOptions,
  WindowPage,
} from '@platform/api/windows';

let lastWindowId = 0;

/** Keeps what was done to it in plain fields. Its page loads when the test calls `finishLoading`. */
export class FakeWindow implements DesktopWindow {
  /**
   * Must stay above `webContents`, whose initializer reads it.
   */
  readonly id = ++lastWindowId;
  readonly events = new EventEmitter<WindowEvents>();
  readonly sent: { channel: string; values: unknown[] }[] = [];
  readonly draggedFiles: string[] = [];
  readonly webContents: WindowPage = {
    id: this.id,
    isDestroyed: () => this.isDestroyed(),
    send: (channel, ...values) => {
      // Cloning keeps the values as they were when sent, even if the sender changes them later,
      // and throws on what cannot be cloned, such as a function.
      if (!this.isDestroyed()) this.sent.push({ channel, values: structuredClone(values) });
    },
    startFileDrag: (path) => this.draggedFiles.push(path),
  };
  source: PageSource | null = null;
  state: 'hidden' | 'shown' | 'focused' | 'destroyed' = 'hidden';
  bounds: Rect;
  isFocusable: boolean;
  isClickThrough = false;
  isProtected = false;
  isOnAllWorkspaces = false;
  level: WindowLevel | null = null;

  constructor(readonly options: WindowOptions) {
    this.bounds = { x: options.x ?? 0, y: options.y ?? 0, width: options.width, height: options.height };
    this.isFocusable = options.focusable ?? true;
  }

  /** The values pushed to the page on one channel, oldest first. */
  sentOn(channel: string): unknown[] {
    // Only the first value of each message is given; any others must be read from `sent`.
    return this.sent.filter((message) => message.channel === channel).map(({ values }) => values[0]);
  }

  finishLoading(): void {
    // Listeners hear `readyToShow` before `loaded`.
    this.events.emit('readyToShow');
    this.events.emit('loaded');
  }

  load(source: PageSource): void {
    this.source = source;
  }

  show(): void {
    this.become(this.isFocusable ? 'focused' : 'shown');
  }

  showInactive(): void {
    // Without the check, a focused window would lose its focus here.
    if (!this.isVisible()) this.become('shown');
  }

  hide(): void {
    this.become('hidden');
  }

  focus(): void {
    if (this.isFocusable) this.become('focused');
  }

  close(): void {
    this.destroy();
  }

  destroy(): void {
    // Keeps `closed` to a single event, however often the window is closed or destroyed.
    if (this.isDestroyed()) return;
    this.become('destroyed');
    this.events.emit('closed');
  }

  isDestroyed(): boolean {
    return this.state === 'destroyed';
  }

  isVisible(): boolean {
    return this.state === 'shown' || this.isFocused();
  }

  isFocused(): boolean {
    return this.state === 'focused';
  }

  getBounds(): Rect {
    // A copy, so that a caller's changes do not move the window.
    return { ...this.bounds };
  }

  setBounds(bounds: Rect): void {
    this.bounds = { ...bounds };
  }

  setFocusable(isFocusable: boolean): void {
    this.isFocusable = isFocusable;
    // A window that may no longer have focus gives it up but stays visible.
    if (!isFocusable && this.isFocused()) this.become('shown');
  }

  setClickThrough(isClickThrough: boolean): void {
    this.isClickThrough = isClickThrough;
  }

  setAlwaysOnTop(level: WindowLevel): void {
    this.level = level;
  }

  showOnAllWorkspaces(): void {
    this.isOnAllWorkspaces = true;
  }

  setContentProtection(isProtected: boolean): void {
    this.isProtected = isProtected;
  }

  private become(state: FakeWindow['state']): void {
    if (!this.isDestroyed()) this.state = state;
  }
}
