import type { GlobalPoint, ScreenshotPoint } from '@common/geometry/spaces';
import type { DrawingHost } from '@main/drawing/drawingDirector';
import type { ForgettingHost, MemoryToolHost } from '@main/memory/memoryTools';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import type { ActionGate } from '@main/screen/consent/actionGate';
import type { HandOffHost } from './handOffs';
import type { IntegrationToolHost } from './integrationTool';

/** Where the brain pointed, in a screenshot too coarse to hit a small target. */
export interface RoughTarget {
  capture: ScreenCapture;
  screenshotPoint: ScreenshotPoint;
  roughGlobalPoint: GlobalPoint;
  label: string | null;
}

/** What the tools that see and touch the screen need of the companion. */
export interface ScreenToolHost extends DrawingHost {
  readonly actionGate: ActionGate;
  /** The screenshots that the brain saw last, the pointer's display first. */
  getLatestScreenCaptures(): ScreenCapture[];
  refreshScreenCaptures(): Promise<ScreenCapture[]>;
  /** Without it, and when it fails, the rough point stands. */
  refineTarget?(target: RoughTarget): Promise<GlobalPoint>;
  isScreenLocked(): boolean;
  /** The toolkit only turns it on; the host turns it off when the turn ends. */
  setActing(isActing: boolean): void;
  /** Resolves once no window of Pavu's would take a click or a key. */
  prepareForSyntheticInput(): Promise<void>;
}

export interface ToolkitHost extends ScreenToolHost, HandOffHost, MemoryToolHost, ForgettingHost, IntegrationToolHost {}
