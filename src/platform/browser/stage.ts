import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import { rectCenter } from '@common/geometry/rect';
import type { GlobalPoint } from '@common/geometry/spaces';
import type { BrowserContext, Frame, Page } from 'playwright-core';
import type { Display } from '../api/displays';
import { builtFile } from '../node/builtFiles';
import { displayLayout } from '../node/displayLayout';
import { launchChromium } from './chromium';
import { DisplayPage } from './displayPage';
import { limitFrameRate } from './frameRate';
import { type FrameMessage, menuBarHeight } from './pageProtocol';
import type { BrowserSettings } from './settings';

/** Chromium with its display pages, and what belongs to the desktop as a whole: the pointer and the keyboard. */
export class Stage extends EventEmitter<{ closed: [] }> {
  readonly layout;
  pointer: GlobalPoint;
  displayPages: DisplayPage[] = [];
  /** What a button on a display does, by the id that the button sends. */
  readonly actions = new Map<string, () => void>();
  private keyboardDisplayId: number;
  private openContext: BrowserContext | null = null;

  constructor(
    readonly settings: BrowserSettings,
    private readonly receive: (frame: Frame, message: FrameMessage) => unknown,
  ) {
    super();
    const displays = settings.displays.map(({ scaleFactor, ...bounds }, index): Display => {
      const workArea = { ...bounds, y: bounds.y + menuBarHeight, height: bounds.height - menuBarHeight };
      return { id: index + 1, bounds, workArea, scaleFactor };
    });
    this.layout = displayLayout(() => displays);
    this.pointer = rectCenter(this.layout.primary().bounds);
    this.keyboardDisplayId = this.layout.primary().id;
  }

  get context(): BrowserContext {
    if (!this.openContext) throw new Error('The desktop is not ready yet.');
    return this.openContext;
  }

  /** The display whose page gets the keys. */
  get keyboardDisplay(): DisplayPage {
    return this.pageOf({ id: this.keyboardDisplayId });
  }

  set keyboardDisplay({ display }: DisplayPage) {
    this.keyboardDisplayId = display.id;
  }

  async open(userDataFolder: string): Promise<void> {
    this.openContext = await launchChromium(join(userDataFolder, 'chromium'), this.settings);
    const blankPages = this.context.pages();
    for (const display of this.layout.all()) {
      const page = await this.connect(blankPages.pop() ?? (await this.context.newPage()));
      page.on('close', () => this.emit('closed'));
      this.displayPages.push(await DisplayPage.open(page, display, this.settings.appearance));
    }
  }

  /** A page of its own, and with it a thread of its own, for a window that is never shown. */
  async openBackgroundPage(): Promise<Page> {
    const page = await this.connect(await this.context.newPage());
    await this.keyboardDisplay.page.bringToFront();
    return page;
  }

  pageOf({ id }: Pick<Display, 'id'>): DisplayPage {
    const displayPage = this.displayPages.find(({ display }) => display.id === id);
    if (!displayPage) throw new Error(`Display ${id} is not open.`);
    return displayPage;
  }

  async close(): Promise<void> {
    await this.openContext?.close();
  }

  /** Page by page, so that a website opened in another tab never gets the bridge. */
  private async connect(page: Page): Promise<Page> {
    await page.exposeBinding('tellDesktop', ({ frame }, message: FrameMessage) => this.receive(frame, message));
    await page.addInitScript({ path: builtFile('injected/injected.js') });
    const { framesPerSecond } = this.settings;
    if (framesPerSecond) await page.addInitScript(limitFrameRate, framesPerSecond);
    return page;
  }
}
