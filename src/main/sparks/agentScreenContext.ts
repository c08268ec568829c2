/*
 * Gathers what is on the user's screen for a spark: frontmost app, window title, optional browser
 * tab and a screenshot with a small thumbnail. The first function takes the snapshot and logs a
 * shortened, redacted line about it. The second can later add the browser tab to that same
 * snapshot, for callers that left it out at first.
 */
import { redactedExcerpt } from '@common/redactSecrets';
import type { AgentScreenContext } from '@common/sparks/agentDetail';
import { knownBrowsers } from '@main/screen/apps/browsers';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import { captureAllScreensAsJPEG } from '@main/screen/capture/screenshots';
import { getFrontmostAppName } from '@main/screen/probes/frontApp';
import { readBrowserTab, readWindowTitle } from '@main/screen/probes/frontPage';
import { desktop } from '@platform/desktop';
import type { CapturedScreenContext, ScreenContextRequest } from './manager/screenContextSource';

const thumbnailWidth = 360;
const loggedTitleLength = 60;
const loggedAddressLength = 80;

/** What the user is looking at. Never fails: whatever cannot be read is absent. */
export async function captureAgentScreenContext({
  existingCaptures = [],
  includeBrowserTab,
}: ScreenContextRequest): Promise<CapturedScreenContext> {
  const capturedAt = Date.now();
  // The three reads run side by side. A failed capture becomes an empty list, so the app name and
  // title still get through.
  const [captures, appName, windowTitle] = await Promise.all([
    existingCaptures.length > 0 ? existingCaptures : captureAllScreensAsJPEG().catch(() => []),
    getFrontmostAppName(),
    readWindowTitle(),
  ]);
  // This waits for the reads above because the tab is asked of the app they name.
  const browserTab = appName && includeBrowserTab ? await readBrowserTab(appName) : null;
  // The pointer's screen wins, then the first capture, then null when there are none.
  const screenshot = captures.find(({ isCursorScreen }) => isCursorScreen) ?? captures[0] ?? null;
  const screenshotThumbnail = screenshot && thumbnailFor(screenshot);
  const captured = { context: { capturedAt, appName, windowTitle, browserTab, screenshotThumbnail }, screenshot };
  console.log(`📸 Spark context: ${describeContext(captured.context)}${screenshot ? ' · screenshot' : ''}`);
  return captured;
}

/** Asking a browser can bring up a permission prompt, so that waits until a spark is really sent. */
export async function withBrowserTab(captured: CapturedScreenContext): Promise<CapturedScreenContext> {
  const { appName, browserTab } = captured.context;
  // A tab that is already there is kept, and an app outside the known browsers is never asked.
  if (browserTab || !appName || !knownBrowsers.has(appName)) return captured;
  return { ...captured, context: { ...captured.context, browserTab: await readBrowserTab(appName) } };
}

function thumbnailFor(capture: ScreenCapture): string | null {
  try {
    const image = desktop().images.fromBuffer(capture.imageData);
    if (!image) return null;
    // Keeps the proportions: 1440 by 900 becomes 360 by 225. The floor of 1 stops a very wide,
    // flat image from rounding to height 0.
    const height = Math.max(1, Math.round((image.height * thumbnailWidth) / image.width));
    const png = image.resize({ width: thumbnailWidth, height }, 'good').toPNG();
    return `data:image/png;base64,${png.toString('base64')}`;
  } catch {
    // The thumbnail only decorates the chat.
    return null;
  }
}

function describeContext({ appName, windowTitle, browserTab }: AgentScreenContext): string {
  return [
    appName ?? 'unknown app',
    windowTitle && `"${redactedExcerpt(windowTitle, loggedTitleLength)}"`,
    browserTab && redactedExcerpt(browserTab.url, loggedAddressLength),
  ]
    .filter(Boolean)
    .join(' · ');
}
