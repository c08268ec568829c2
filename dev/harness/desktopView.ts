import type { PageName } from '@common/pages/pageName';
import { type Browser, chromium, type Frame, type FrameLocator, type Locator, type Page } from 'playwright-core';
import { waitFor } from './waitFor';

const actionTimeoutMs = 20_000;

export interface WindowFilter {
  /** The display's place in the list; the primary one is 0. */
  display?: number;
  /** Of the permission guide's two windows. */
  role?: 'panel' | 'bar';
}

const addressPart = (name: PageName, role?: string) => `/${name}.html${role ? `?role=${role}` : ''}`;

/** The pages of a running app, through a second connection to its Chromium. */
export class DesktopView {
  /** Uncaught errors of every page. */
  readonly pageErrors: Error[] = [];

  private constructor(private readonly browser: Browser) {
    for (const context of browser.contexts()) {
      context.setDefaultTimeout(actionTimeoutMs);
      context.on('weberror', (webError) => this.pageErrors.push(webError.error()));
    }
  }

  static async connect(debuggingPort: number): Promise<DesktopView> {
    const view = new DesktopView(
      await chromium.connectOverCDP(`http://127.0.0.1:${debuggingPort}`, { noDefaults: true }),
    );
    // Playwright's own screenshots end by restoring the size that this connection knows of.
    for (const page of view.pages().filter((candidate) => candidate.url().includes('?display='))) {
      const { scale, ...size } = await page.evaluate(() => ({
        width: innerWidth,
        height: innerHeight,
        scale: devicePixelRatio,
      }));
      if (scale === 1) await page.setViewportSize(size);
    }
    return view;
  }

  display(index = 0): Page {
    const page = this.pages().find((candidate) => candidate.url().includes(`?display=${index + 1}&`));
    if (!page) throw new Error(`There is no display ${index}.`);
    return page;
  }

  window(name: PageName, { display, role }: WindowFilter = {}): FrameLocator {
    return this.display(display)
      .locator(`iframe[src*="${addressPart(name, role)}"]`)
      .last()
      .contentFrame();
  }

  /** Waits until the window's page has loaded. */
  async frame(name: PageName, { display, role }: WindowFilter = {}): Promise<Frame> {
    const frame = await waitFor(`the ${name} window`, () =>
      (name === 'audio' ? this.pages() : [this.display(display)])
        .flatMap((page) => page.frames())
        .findLast((candidate) => candidate.url().includes(addressPart(name, role))),
    );
    await frame.waitForLoadState();
    return frame;
  }

  /**
   * Brings the pointer onto the element and waits until its window takes the mouse. An overlay does so only once the
   * pointer is on something of its own, and Playwright's actions wait for that before they move the pointer at all.
   */
  async pointAt(target: Locator): Promise<void> {
    const page = target.page();
    await target.evaluate((element) => element.scrollIntoView({ block: 'nearest', behavior: 'instant' }));
    await waitFor(`${target} to take the mouse`, async () => {
      const box = await target.boundingBox();
      if (!box) return false;
      await page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
      return target.evaluate(() => !frameElement || parent.getComputedStyle(frameElement).pointerEvents !== 'none');
    });
  }

  disconnect(): Promise<void> {
    return this.browser.close();
  }

  private pages(): Page[] {
    return this.browser.contexts().flatMap((context) => context.pages());
  }
}
