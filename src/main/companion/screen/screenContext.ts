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
const screenMapWaitMs = 1200;

/** What a turn sees of the screen. The map is of the first capture. */
export interface ScreenLook {
  captures: ScreenCapture[];
  screenMap: ScreenMap | null;
  appName: string | null;
}

interface EarlyScreenCapture {
  startedAt: number;
  /** Empty after a failure: the turn then captures again, and reports what goes wrong. */
  captures: Promise<ScreenCapture[]>;
  appName: Promise<string | null>;
  isTaken: boolean;
}

/** The screenshots and the screen map that a turn and its tools work from. Every list has the pointer's display first. */
export class ScreenContext {
  private latestScreenCaptures: ScreenCapture[] = [];
  private earlyScreenCapture: EarlyScreenCapture | null = null;
  private screenMapRead: { capture: ScreenCapture; screenMap: Promise<ScreenMap | null> } | null = null;
  /** A stopped turn's capture may arrive after its successor's, and must not take its place. */
  private newestRequest: Promise<ScreenCapture[]> | null = null;

  constructor(private readonly parts: CompanionParts<'zerirDictationManager'>) {}

  getLatestScreenCaptures(): ScreenCapture[] {
    return this.latestScreenCaptures;
  }

  /** Taken as the user starts to speak, so the turn finds it ready and the recognizer learns the words on screen. */
  startEarlyScreenCapture(): void {
    const captures = captureAllScreensAsJPEG().catch(() => []);
    // Asked after the picture, by when a settings box that the press closed has handed the focus back.
    const appName = captures.then(getFrontmostAppName);
    this.earlyScreenCapture = { startedAt: Date.now(), captures, appName, isTaken: false };
    void captures.then(([first]) => {
      if (!first) return;
      void this.startScreenMapRead(first);
      freeRegionOf(first);
    });
  }

  /** For the turn that takes a dropped one's place, which would otherwise wait for a new screen map. */
  putEarlyScreenCaptureBack(): void {
    if (this.earlyScreenCapture) this.earlyScreenCapture.isTaken = false;
  }

  /** For when Pavu has changed what is on screen. */
  forgetEarlyScreenCapture(): void {
    this.earlyScreenCapture = null;
  }

  async lookForTurn(): Promise<ScreenLook> {
    const early = this.usableEarlyCapture;
    if (early) early.isTaken = true;
    const appName = early?.appName ?? getFrontmostAppName();
    const captures = await this.takeScreenCapturesForTurn(early);
    return { captures, screenMap: await this.screenMapForTurn(captures), appName: await appName };
  }

  /** Only names the app in front, and leaves the early screenshots to a turn that wants them. */
  async glanceForTurn(): Promise<ScreenLook> {
    return {
      captures: [],
      screenMap: null,
      appName: await (this.usableEarlyCapture?.appName ?? getFrontmostAppName()),
    };
  }

  refreshScreenCaptures(): Promise<ScreenCapture[]> {
    return this.adopt(captureAllScreensAsJPEG());
  }

  private get usableEarlyCapture(): EarlyScreenCapture | null {
    const early = this.earlyScreenCapture;
    return early && !early.isTaken && Date.now() - early.startedAt < earlyCaptureMaximumAgeMs ? early : null;
  }

  private async takeScreenCapturesForTurn(early: EarlyScreenCapture | null): Promise<ScreenCapture[]> {
    const captures = early ? await this.adopt(early.captures) : [];
    return captures.length > 0 ? captures : this.refreshScreenCaptures();
  }

  private async screenMapForTurn([first]: readonly ScreenCapture[]): Promise<ScreenMap | null> {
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
