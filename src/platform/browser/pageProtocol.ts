import type { Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import type { InspectedElement } from '../api/displays';
import type { ClipboardContent, HookKeyEvent, HookMouseEvent, HookWheelEvent } from '../api/input';

export type SoundSource = 'microphone' | 'system';

/** What a frame tells the main process. Points are the frame's own. */
export type FrameMessage =
  | { type: 'attached' }
  | { type: 'loaded' }
  | { type: 'send' | 'invoke'; channel: string; values: unknown[] }
  | { type: 'keydown' | 'keyup'; event: HookKeyEvent }
  | { type: 'mousedown' | 'mouseup'; event: HookMouseEvent }
  | { type: 'wheel'; event: HookWheelEvent }
  | { type: 'pointer'; point: Point }
  | { type: 'isMicrophoneSimulated' }
  | { type: 'captureDisplay'; isAudioRequested: boolean }
  | { type: 'activate'; actionId: string };

export interface Push {
  channel: string;
  values: unknown[];
  /** Set when the one value is the companion's state, or the members of it that changed since the last push. */
  state?: 'whole' | 'changes';
}

/** What a window's frame and the display around it tell each other. */
export type FrameNotice =
  { notice: 'colorScheme'; colorScheme: string } | { notice: 'released' } | { notice: 'pointerMoved'; point: Point };

export interface WindowView {
  name: string;
  title: string;
  url: string;
  /** In the display's own points. */
  bounds: Rect;
  backgroundColor: string;
  stackingOrder: number;
  hasTitleBar: boolean;
  isVisible: boolean;
  isFocusable: boolean;
  isClickThrough: boolean;
  isProtected: boolean;
}

interface LabelledAction {
  label: string;
  actionId: string;
}

/** What the main process asks of a display's page. Rectangles and points are the display's own. */
export interface DisplayHost {
  showWindow(view: WindowView): void;
  removeWindow(name: string): void;
  /** Null gives the keyboard back to the sample app. */
  focusWindow(name: string | null): void;
  setCapturing(isCapturing: boolean): void;
  showTray(tray: { tooltip: string; iconURL: string; menu: LabelledAction[] } | null): void;
  showNotification(notification: LabelledAction & { body: string }): void;
  readClipboard(): Promise<ClipboardContent>;
  writeClipboard(content: ClipboardContent): Promise<void>;
  frontWindow(): { appName: string; title: string; bounds: Rect };
  focusedElement(): InspectedElement | null;
  elementAt(point: Point): InspectedElement | null;
  controls(): InspectedElement[];
  textLines(): { text: string; frame: Rect }[];
}

declare global {
  /** Exposed by the main process in every frame. */
  function tellDesktop(message: FrameMessage): Promise<unknown>;
  var receivePushes: (pushes: Push[]) => void;
  /** Resolves when the sound has ended, with whether anything was listening. */
  var playSound: (source: SoundSource, file: Uint8Array) => Promise<boolean>;
  var displayHost: DisplayHost;
}

export const menuBarHeight = 28;
export const pixelsPerWheelStep = 100;
