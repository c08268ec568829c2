import { minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { AgentScreenContext } from '@common/sparks/agentDetail';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';

const controlCenterContextMaximumAgeMs = 10 * minuteMs;

export interface CapturedScreenContext {
  context: AgentScreenContext;
  screenshot: ScreenCapture | null;
}

export interface ScreenContextRequest {
  /** Used in the place of new screenshots. */
  existingCaptures?: readonly ScreenCapture[];
  includeBrowserTab: boolean;
}

/** Reads what the user is looking at. */
export interface ScreenContextSource {
  captureAgentScreenContext(request: ScreenContextRequest): Promise<CapturedScreenContext>;
  withBrowserTab(captured: CapturedScreenContext): Promise<CapturedScreenContext>;
}

/** A spark is sent all the same when the screen cannot be read. */
export function withoutContext(error: unknown): null {
  console.warn('⚠️ Spark screen context failed:', errorMessage(error));
  return null;
}

/** The screen as it was when the control center opened: by the time a task is typed, the box is in front. */
export class ControlCenterContext {
  private prepared: { startedAt: number; capture: Promise<CapturedScreenContext | null> } | null = null;

  constructor(private readonly source: ScreenContextSource) {}

  prepare(): void {
    const capture = this.source.captureAgentScreenContext({ includeBrowserTab: false }).catch(withoutContext);
    this.prepared = { startedAt: Date.now(), capture };
  }

  forget(): void {
    this.prepared = null;
  }

  /** Serves every spark that is sent while it is fresh. */
  async read(): Promise<CapturedScreenContext | null> {
    if (!this.prepared || Date.now() - this.prepared.startedAt >= controlCenterContextMaximumAgeMs) return null;
    const captured = await this.prepared.capture;
    // A tab that cannot be read leaves the rest of the context as it is.
    return captured && this.source.withBrowserTab(captured).catch(() => captured);
  }
}
