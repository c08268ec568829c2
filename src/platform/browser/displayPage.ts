import { pathToFileURL } from 'node:url';
import type { Rect } from '@common/geometry/rect';
import type { CDPSession, Page } from 'playwright-core';
import type { Display } from '../api/displays';
import { builtFile } from '../node/builtFiles';
import type { DisplayHost } from './pageProtocol';

export interface ScreenshotOptions {
  /** Pixels for each point. */
  scale: number;
  /** In the display's own points. */
  clip?: Rect;
  withProtectedWindows: boolean;
}

/** Room for Chromium's own bars above the page. */
const browserBarsHeight = 140;

/** A page or frame can close at any moment, and what was on its way there then no longer matters. */
export function ignoreClosedPage(error: unknown): void {
  if (!/closed|detached|destroyed/i.test(String(error))) console.warn('⚠️ The browser desktop failed:', error);
}

/** One display: a page with the wallpaper, the sample app and a frame for each window. */
export class DisplayPage {
  private lastScreenshot: Promise<unknown> = Promise.resolve();

  private constructor(
    readonly display: Display,
    readonly page: Page,
    private readonly session: CDPSession,
  ) {}

  static async open(page: Page, display: Display, appearance: string): Promise<DisplayPage> {
    const session = await page.context().newCDPSession(page);
    const { width, height } = display.bounds;
    const { windowId } = await session.send('Browser.getWindowForTarget');
    await session.send('Browser.setWindowBounds', { windowId, bounds: { width, height: height + browserBarsHeight } });
    await session.send('Emulation.setDeviceMetricsOverride', {
      width,
      height,
      deviceScaleFactor: display.scaleFactor,
      mobile: false,
    });
    await page.goto(
      `${pathToFileURL(builtFile('display/display.html'))}?display=${display.id}&appearance=${appearance}`,
    );
    return new DisplayPage(display, page, session);
  }

  ask<Name extends keyof DisplayHost>(
    name: Name,
    ...values: Parameters<DisplayHost[Name]>
  ): Promise<Awaited<ReturnType<DisplayHost[Name]>>> {
    const call: { name: keyof DisplayHost; values: unknown[] } = { name, values };
    return this.page.evaluate((call) => Reflect.apply(displayHost[call.name], displayHost, call.values), call);
  }

  tell<Name extends keyof DisplayHost>(name: Name, ...values: Parameters<DisplayHost[Name]>): void {
    this.ask(name, ...values).catch(ignoreClosedPage);
  }

  /** A PNG. Screenshots take turns, since one may hide the very windows that the next should show. */
  screenshot(options: ScreenshotOptions): Promise<Buffer> {
    const take = () => this.screenshotNow(options);
    const screenshot = this.lastScreenshot.then(take, take);
    this.lastScreenshot = screenshot;
    return screenshot;
  }

  private async screenshotNow({ scale, clip, withProtectedWindows }: ScreenshotOptions): Promise<Buffer> {
    const { bounds, scaleFactor } = this.display;
    await this.ask('setCapturing', !withProtectedWindows);
    try {
      const { data } = await this.session.send('Page.captureScreenshot', {
        optimizeForSpeed: true,
        clip: { ...(clip ?? { ...bounds, x: 0, y: 0 }), scale: scale / scaleFactor },
      });
      return Buffer.from(data, 'base64');
    } finally {
      await this.ask('setCapturing', false);
    }
  }
}
