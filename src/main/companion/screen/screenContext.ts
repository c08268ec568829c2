import { secondMs } from '@common/durations';
import { freeRegionOf } from '@main/screen/capture/freeRegion';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import { captureAllScreensAsJPEG } from '@main/screen/capture/screenshots';
import { readScreenMap } from '@main/screen/map/readScreenMap';
import { keytermsFromScreenMap } from '@main/screen/map/screenKeyterms';
import type { ScreenMap } from '@main/screen/map/screenMap';
import { getFrontmostAppName } from '@main/screen/probes/frontApp';
import { within } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';

const earlyCaptureMaximumAgeMs = 30 * secondMs;
const earlyFrontAppMaximumAgeMs = 3 * secondMs;
const screenMapWaitMs = 1200;

/** The screenshots and the screen map that a turn and its tools work from. Every list has the pointer's display first. */
export class ScreenContext {
  private latestScreenCaptures: ScreenCapture[] = [];
  private earlyScreenCapture: { startedAt: number; captures: Promise<ScreenCapture[]>; isTaken: boolean } | null = null;
  private earlyFrontApp: { startedAt: number; name: Promise<string | null> } | null = null;
  private screenMapRead: { capture: ScreenCapture; screenMap: Promise<ScreenMap | null> } | null = null;
  /** A stopped turn's capture may arrive after its successor's, and must not take its place. */
  private newestRequest: Promise<ScreenCapture[]> | null = null;

  constructor(private readonly parts: CompanionParts<'zerirDictationManager'>) {}

  getLatestScreenCaptures(): ScreenCapture[] {
    return this.latestScreenCaptures;
  }

  /** Taken as the user starts to speak, so the turn finds it ready and the recognizer learns the words on screen. */
  startEarlyScreenCapture(): void {
    // After a failure the turn captures again, and reports what goes wrong then.
    const captures = captureAllScreensAsJPEG().catch(() => []);
    this.earlyScreenCapture = { startedAt: Date.now(), captures, isTaken: false };
    void captures.then(async ([first]) => {
      if (first && (await this.startScreenMapRead(first))) freeRegionOf(first);
    });
  }

  /** It costs a child process, which can run while the final words are still on their way. */
  startEarlyFrontAppRead(): void {
    this.earlyFrontApp = { startedAt: Date.now(), name: getFrontmostAppName() };
  }

  takeFrontAppNameForTurn(): Promise<string | null> {
    const early = this.earlyFrontApp;
    this.earlyFrontApp = null;
    return early && Date.now() - early.startedAt < earlyFrontAppMaximumAgeMs ? early.name : getFrontmostAppName();
  }

  async takeScreenCapturesForTurn(): Promise<ScreenCapture[]> {
    const early = this.earlyScreenCapture;
    const isUsable = early && !early.isTaken && Date.now() - early.startedAt < earlyCaptureMaximumAgeMs;
    if (early) early.isTaken = true;
    const captures = isUsable ? await this.adopt(early.captures) : [];
    return captures.length > 0 ? captures : this.refreshScreenCaptures();
  }

  /** For the turn that takes a dropped one's place, which would otherwise wait for a new screen map. */
  putEarlyScreenCaptureBack(): void {
    if (this.earlyScreenCapture) this.earlyScreenCapture.isTaken = false;
  }

  refreshScreenCaptures(): Promise<ScreenCapture[]> {
    return this.adopt(captureAllScreensAsJPEG());
  }

  async screenMapForTurn([first]: readonly ScreenCapture[]): Promise<ScreenMap | null> {
    return first ? within(screenMapWaitMs, this.startScreenMapRead(first), null) : null;
  }

  private async adopt(request: Promise<ScreenCapture[]>): Promise<ScreenCapture[]> {
    this.newestRequest = request;
    const captures = await request;
    if (this.newestRequest === request && captures[0]) {
      this.latestScreenCaptures = captures;
      void this.startScreenMapRead(captures[0]);
    }
    return captures;
  }

  private startScreenMapRead(capture: ScreenCapture): Promise<ScreenMap | null> {
    if (this.screenMapRead?.capture !== capture) {
      const screenMap = readScreenMap(capture).then((map) => {
        if (map && this.screenMapRead?.capture === capture) this.teachRecognizer(map);
        return map;
      });
      this.screenMapRead = { capture, screenMap };
    }
    return this.screenMapRead.screenMap;
  }

  private teachRecognizer(map: ScreenMap): void {
    this.parts.zerirDictationManager.updateContextualKeyterms(keytermsFromScreenMap(map));
    console.log(`🗺️ Screen map: ${map.items.length} items in ${map.readMs}ms`);
  }
}
