import type { GlobalPoint, GlobalRect, ScreenshotPoint } from '@common/geometry/spaces';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import type { SentenceTiming } from '@main/voice/speech/captionPacer';
import type { ScreenCapture } from '../capture/screenCapture';
import type { ActionGate } from '../consent/actionGate';
import type { HandOffHost } from './handOffs';
import type { IntegrationToolHost } from './integrationTool';
import type { MemoryToolHost } from './memoryTools';

/** Where the brain pointed, in a screenshot too coarse to hit a small target. */
export interface RoughTarget {
  capture: ScreenCapture;
  screenshotPoint: ScreenshotPoint;
  roughGlobalPoint: GlobalPoint;
  label: string | null;
}

/** What the tools that see and touch the screen need of the companion. */
export interface ScreenToolHost {
  readonly actionGate: ActionGate;
  emitOverlayEvent(event: OverlayEvent): void;
  setHomeDisplay(displayBounds: GlobalRect): void;
  /** A tool's name, or a few words on what it did, for the turn's moment in memory. */
  recordToolUse(summary: string): void;
  /** Fires just before the voice reaches that character of the turn's spoken words. */
  scheduleAtSpokenOffset(offset: number, fire: (timing: SentenceTiming) => void): void;
  /** The screenshots that the brain saw last, the pointer's display first. */
  getLatestScreenCaptures(): ScreenCapture[];
  refreshScreenCaptures(): Promise<ScreenCapture[]>;
  /** Without it, and when it fails, the rough point stands. */
  refineTarget?(target: RoughTarget): Promise<GlobalPoint>;
  /** The toolkit only turns it on; the host turns it off when the turn ends. */
  setActing(isActing: boolean): void;
  /** Resolves once no window of Pavu's would take a click or a key. */
  prepareForSyntheticInput(): Promise<void>;
}

export interface ToolkitHost extends ScreenToolHost, HandOffHost, MemoryToolHost, IntegrationToolHost {}
