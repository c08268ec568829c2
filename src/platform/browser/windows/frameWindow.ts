/*
 * Keeps a window's state in the main process and draws it by sending the whole view to a display
 * page when something changes. `load` supplies the URL, without which nothing is drawn; the page's
 * frame then reports back through `handleAttached`, from which point it can receive pushes, and
 * `handleLoaded`. The audio page goes into a background page instead of a display. The keyboard
 * focus and the count of raises are shared among the windows.
 */
import { EventEmitter } from 'node:events';
import { errorMessage } from '@common/errors';
import { roundPoint } from '@common/geometry/point';
import { rectAround, rectCenter } from '@common/geometry/rect';
import { type GlobalRect, globalRectToDisplay } from '@common/geometry/spaces';
import type { ConsoleMessage, Frame, Page } from 'playwright-core';
import type {
  DesktopWindow,
  PageSource,
  WindowEvents,
  WindowLevel,
  WindowOptions,
  WindowPage,
} from '../../api/windows';
import { pageURL } from '../../node/builtFiles';
import { type DisplayPage, ignoreClosedPage } from '../displayPage';
import type { Stage } from '../stage';
import { PushQueue } from './pushQueue';

const layerOfLevel: Record<WindowLevel, number> = { floating: 1, 'screen-saver': 2 };
/**
 * Room for the raises within one layer: a floating window raised as number 7 stacks at 100007,
 * above one in layer 0 raised as number 12. The order between layers holds as long as the count of
 * raises stays below this.
 */
const placesInLayer = 100_000;

let lastWindowId = 0;
let lastRaise = 0;

export interface KeyboardFocus {
  window: FrameWindow | null;
}

/** A window, as a frame on the display that it overlaps most. Moving it to another display loads its page anew. */
export class FrameWindow implements DesktopWindow {
  readonly id = ++lastWindowId;
  readonly name = `window-${this.id}`;
  readonly events = new EventEmitter<WindowEvents>();
  readonly webContents: WindowPage = {
    id: this.id,
    isDestroyed: () => this.isGone,
    // Cloned at once, because the push may wait in the queue while the sender goes on changing the
    // value. With no page attached the values are dropped.
    send: (channel, ...values) => this.pushes?.add({ channel, values: structuredClone(values) }),
    startFileDrag: (path) => console.log(`🖱️ The browser desktop has nowhere to drag ${path}`),
  };
  frame: Frame | null = null;
  private bounds: GlobalRect;
  private readonly flags;
  private layer = 0;
  private raisedAt = 0;
  private url: string | null = null;
  private displayPage: DisplayPage | null = null;
  private backgroundPage: Page | null = null;
  private pushes: PushQueue | null = null;
  private hasLoaded = false;
  private isGone = false;

  constructor(
    private readonly options: WindowOptions,
    private readonly stage: Stage,
    private readonly keyboardFocus: KeyboardFocus,
  ) {
    // On a single display of 1440 by 900 the work area starts at y 28 and is 872 high, so its
    // centre is 720, 464 and a window of 400 by 300 lands at 520, 314. A given x or y replaces
    // just its own coordinate.
    const centred = roundPoint(rectAround(rectCenter(stage.layout.primary().workArea), options));
    this.bounds = { ...centred, x: options.x ?? centred.x, y: options.y ?? centred.y };
    this.flags = {
      isVisible: false,
      isFocusable: options.focusable ?? true,
      isClickThrough: false,
      isProtected: false,
    };
    stage.actions.set(`close ${this.name}`, () => this.close());
  }

  owns(frame: Frame): boolean {
    if (this.backgroundPage) return frame === this.backgroundPage.mainFrame();
    // The parent is compared too, so a frame left on a former display is no longer taken for this
    // window's.
    return frame.name() === this.name && frame.parentFrame() === this.displayPage?.page.mainFrame();
  }

  /** A page has begun to load in the frame, and knows nothing of what the one before it was sent. */
  handleAttached(frame: Frame): void {
    this.frame = frame;
    this.pushes = new PushQueue((pushes) =>
      frame.evaluate((batch) => receivePushes(batch), pushes).catch(ignoreClosedPage),
    );
  }

  handleLoaded(): void {
    // Announced for the first load only; 'loaded' comes again after later ones, such as a move to
    // another display.
    if (!this.hasLoaded) this.events.emit('readyToShow');
    this.hasLoaded = true;
    if (this.isFocused()) this.displayPage?.tell('focusWindow', this.name);
    this.events.emit('loaded');
  }

  load(source: PageSource): void {
    const url = pageURL(source);
    if (source.page === 'audio') {
      this.loadInBackground(url).catch((error) => this.events.emit('loadFailed', errorMessage(error)));
    } else {
      this.url = url;
      this.leaveDisplay();
      this.render();
    }
  }

  show(): void {
    // Comes first, as `focus` does nothing until a render has assigned a display.
    this.showInactive();
    this.focus();
  }

  showInactive(): void {
    this.raisedAt = ++lastRaise;
    this.change({ isVisible: true });
  }

  hide(): void {
    this.giveUpFocus();
    this.change({ isVisible: false });
  }

  focus(): void {
    if (!this.flags.isFocusable || !this.displayPage) return;
    this.keyboardFocus.window = this;
    this.stage.keyboardDisplay = this.displayPage;
    this.raisedAt = ++lastRaise;
    this.render();
    // Keys that go to a frame which is still loading are lost, to the input hook too.
    if (this.hasLoaded) this.displayPage.tell('focusWindow', this.name);
  }

  close(): void {
    this.destroy();
  }

  destroy(): void {
    if (this.isGone) return;
    // Set before the event below, so that a listener which calls `destroy` again returns at once
    // and 'closed' is emitted only once.
    this.isGone = true;
    this.leaveDisplay();
    this.backgroundPage?.close().catch(ignoreClosedPage);
    this.stage.actions.delete(`close ${this.name}`);
    this.events.emit('closed');
  }

  isDestroyed(): boolean {
    return this.isGone;
  }

  isVisible(): boolean {
    return this.flags.isVisible && !this.isGone;
  }

  isFocused(): boolean {
    return this.keyboardFocus.window === this;
  }

  getBounds(): GlobalRect {
    return { ...this.bounds };
  }

  setBounds(bounds: GlobalRect): void {
    this.bounds = { ...bounds };
    this.render();
  }

  setFocusable(isFocusable: boolean): void {
    if (!isFocusable) this.giveUpFocus();
    this.change({ isFocusable });
  }

  setClickThrough(isClickThrough: boolean): void {
    this.change({ isClickThrough });
  }

  setAlwaysOnTop(level: WindowLevel, relativeLevel = 0): void {
    // The screen-saver level with a relative level of 1 gives layer 3, above floating at 1.
    this.layer = layerOfLevel[level] + relativeLevel;
    this.render();
  }

  /** There is only one workspace. */
  showOnAllWorkspaces(): void {}

  setContentProtection(isProtected: boolean): void {
    this.change({ isProtected });
  }

  private change(flags: Partial<FrameWindow['flags']>): void {
    Object.assign(this.flags, flags);
    this.render();
  }

  private render(): void {
    // Changes made before `load` are kept in the fields and go out with the first view.
    if (this.isGone || !this.url) return;
    const displayPage = this.stage.pageOf(this.stage.layout.matching(this.bounds));
    // Must run before the new display is noted, because the removal is sent to the old one. By
    // moving, the window also loses its focus and its push queue.
    if (displayPage !== this.displayPage) this.leaveDisplay();
    this.displayPage = displayPage;
    const { title = 'Pavu', frame = true, transparent, backgroundColor = 'white' } = this.options;
    displayPage.tell('showWindow', {
      ...this.flags,
      name: this.name,
      title,
      url: this.url,
      bounds: globalRectToDisplay(this.bounds, displayPage.display.bounds),
      backgroundColor: transparent ? 'transparent' : backgroundColor,
      stackingOrder: this.layer * placesInLayer + this.raisedAt,
      hasTitleBar: frame,
    });
  }

  private leaveDisplay(): void {
    // Needs `displayPage` to tell the page, so it comes before that is cleared.
    this.giveUpFocus();
    this.displayPage?.tell('removeWindow', this.name);
    this.displayPage = null;
    this.frame = null;
    this.pushes = null;
  }

  private giveUpFocus(): void {
    // Keeps a window without the focus from taking it away from the one that has it.
    if (!this.isFocused()) return;
    this.keyboardFocus.window = null;
    this.displayPage?.tell('focusWindow', null);
  }

  private async loadInBackground(url: string): Promise<void> {
    const page = await this.stage.openBackgroundPage();
    // The window was destroyed while the page was opening, when `destroy` had no page to close
    // yet.
    if (this.isGone) return page.close();
    // Noted before navigation, so that `owns` recognises the frame once its page reports.
    this.backgroundPage = page;
    page.on('console', (message) => this.passOnConsoleMessage(message));
    await page.goto(url);
  }

  private passOnConsoleMessage(message: ConsoleMessage): void {
    this.events.emit('consoleMessage', message.text());
    // Playwright would keep a handle to every logged value for as long as the page lives.
    for (const value of message.args()) value.dispose().catch(ignoreClosedPage);
  }
}
