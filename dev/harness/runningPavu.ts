import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import type { PavuBridge } from '@bridge/pageSide';
import type { AppAction } from '@common/actions/appAction';
import type { CompanionState } from '@common/companion/companionState';
import type { Rect } from '@common/geometry/rect';
import type { PageName } from '@common/pages/pageName';
import type { SoundSource } from '@platform/browser/pageProtocol';
import type { Frame, FrameLocator, Locator, Page } from 'playwright-core';
import { approveSignIn } from '../cloud/signIn/approveSignIn';
import { AppProcess, type AppProcessOptions } from './appProcess';
import type { AutomationPort, ReportedTurn } from './automationPort';
import { DesktopView, type WindowFilter } from './desktopView';
import type { Profile } from './profile';
import { spokenSound } from './spokenSound';
import { waitFor } from './waitFor';

const startedLine = '🔑 Pavu start';
const shortcutKeys = ['Control', 'Alt'];

export interface PictureOptions {
  display?: number;
  /** Only this element, or this rectangle of the display. */
  of?: Locator | Rect;
}

/** The real app in its browser form, with the means of a user and the eyes of a test. */
export class RunningPavu {
  private currentView: DesktopView | null = null;
  private readonly earlierCrashes: string[] = [];
  private latestProcess: AppProcess | null = null;

  constructor(
    private readonly processOptions: AppProcessOptions,
    readonly profile: Profile,
    readonly automation: AutomationPort,
  ) {}

  /** The app's process: its `exited`, and `control` for dialogs, links, notifications, power and permissions. */
  get process(): AppProcess {
    if (!this.latestProcess) throw new Error('Pavu has not been started.');
    return this.latestProcess;
  }

  /** All that this run has logged. */
  get log(): string {
    return this.process.output;
  }

  get pageErrors(): Error[] {
    return this.currentView?.pageErrors ?? [];
  }

  /** Every error that a page or the main process did not catch, also from before a restart. */
  get crashes(): string[] {
    const inPages = this.pageErrors.map(({ stack, message }) => stack ?? message);
    return [...this.earlierCrashes, ...inPages, ...(this.log.match(/^💥.*/gm) ?? [])];
  }

  /** The mail app on the primary display. Its `output` element says what was done to it. */
  get sampleApp(): Locator {
    return this.display().locator('#sample-app');
  }

  get overlay(): FrameLocator {
    return this.window('overlay');
  }

  private get view(): DesktopView {
    if (!this.currentView) throw new Error('Pavu is not running.');
    return this.currentView;
  }

  async start(): Promise<void> {
    const process = new AppProcess(this.processOptions);
    this.latestProcess = process;
    const port = await waitFor('Chromium to start', () => process.control('debuggingPort'));
    this.currentView = await DesktopView.connect(port);
    await this.waitForLog(startedLine);
  }

  /** Gives the exit code. */
  async quit(): Promise<number | null | undefined> {
    const view = this.currentView;
    this.currentView = null;
    await view?.disconnect();
    return this.latestProcess?.quit();
  }

  /** On the same profile. `whileDown` may change its files. */
  async restart(whileDown?: () => unknown): Promise<void> {
    this.earlierCrashes.splice(0, Infinity, ...this.crashes);
    await this.quit();
    await whileDown?.();
    await this.start();
  }

  startSecondCopy(): AppProcess {
    return new AppProcess(this.processOptions);
  }

  display(index?: number): Page {
    return this.view.display(index);
  }

  /** For finding things in a window. It stays good when the window is closed and made again. */
  window(name: PageName, filter?: WindowFilter): FrameLocator {
    return this.view.window(name, filter);
  }

  /** For running code in a window. */
  frame(name: PageName, filter?: WindowFilter): Promise<Frame> {
    return this.view.frame(name, filter);
  }

  pointAt(target: Locator): Promise<void> {
    return this.view.pointAt(target);
  }

  /** A click that also reaches an overlay, which lets Playwright's own click pass through. */
  async click(target: Locator): Promise<void> {
    await this.pointAt(target);
    await target.click();
  }

  /** The orb is drawn around an anchor of no size, which Playwright would never click. */
  async clickOrb(display = 0): Promise<void> {
    await this.pointAt(this.window('overlay', { display }).locator('[data-orb]'));
    await this.display(display).mouse.down();
    await this.display(display).mouse.up();
  }

  /** Any one-way or request-and-reply operation of the bridge, sent from the audio page. */
  async bridge<Name extends keyof PavuBridge>(
    name: Name,
    ...values: Parameters<PavuBridge[Name]>
  ): Promise<Awaited<ReturnType<PavuBridge[Name]>>> {
    const call: { name: keyof PavuBridge; values: unknown[] } = { name, values };
    const frame = await this.frame('audio');
    return frame.evaluate((call) => Reflect.apply(pavu[call.name], pavu, call.values), call);
  }

  send(action: AppAction): Promise<void> {
    return this.bridge('sendAction', action);
  }

  state(): Promise<CompanionState> {
    return this.bridge('getCompanionState');
  }

  waitForState(holds: (state: CompanionState) => unknown, timeoutMs?: number): Promise<CompanionState> {
    const matching = async () => {
      const state = await this.state();
      return holds(state) ? state : null;
    };
    return waitFor(`a state with ${holds}`, matching, timeoutMs);
  }

  async waitForLog(text: string | RegExp): Promise<void> {
    const isLogged = () => (typeof text === 'string' ? this.log.includes(text) : text.test(this.log));
    await waitFor(`"${text}" in the log`, isLogged).catch((error) => {
      throw new Error(`${error.message}\n${this.log}`);
    });
  }

  /** The address of the link that `open` makes the app open. */
  async linkOpenedBy(open: () => Promise<unknown>): Promise<string> {
    const links = async () => (await this.process.control('record')).links;
    const count = (await links()).length;
    await open();
    return waitFor('a link to open', async () => (await links())[count]);
  }

  /** Through the real sign-in, with nobody at the browser. */
  async signIn(userId?: string): Promise<void> {
    await this.process.control('setConditions', { areLinksHeldBack: true });
    await approveSignIn(await this.linkOpenedBy(() => this.send({ type: 'signIn' })), userId);
    await this.process.control('setConditions', { areLinksHeldBack: false });
    await this.waitForState(({ account, cloud }) => account.isSignedIn && cloud.hasConfig);
  }

  /** Handles the text as heard, without waiting for what comes of it. */
  async hear(text: string): Promise<void> {
    await this.automation.post('/heard', { text });
  }

  /** The report of the turn that `begin` starts. The voice may still be speaking. */
  async turnStartedBy(begin: () => Promise<unknown>, timeoutMs?: number): Promise<ReportedTurn> {
    const earlier = new Set((await this.automation.turns()).map(({ turnId }) => turnId));
    await begin();
    const newTurn = async () => (await this.automation.turns()).find(({ turnId }) => !earlier.has(turnId));
    return waitFor('the turn to end', newTurn, timeoutMs);
  }

  ask(text: string, timeoutMs?: number): Promise<ReportedTurn> {
    return this.turnStartedBy(() => this.hear(text), timeoutMs);
  }

  /** Holds the push-to-talk shortcut for as long as `whileHeld` takes. */
  async holdShortcut(whileHeld: () => Promise<unknown>): Promise<void> {
    const { keyboard } = this.display();
    for (const key of shortcutKeys) await keyboard.down(key);
    try {
      await whileHeld();
    } finally {
      for (const key of shortcutKeys) await keyboard.up(key);
    }
  }

  /** Speaks into the microphone, or as the far side of a call, once something listens there; ends with the sound. */
  async speak(words: string | Uint8Array, source: SoundSource = 'microphone'): Promise<void> {
    const sound = typeof words === 'string' ? spokenSound(words) : words;
    await waitFor(`a page to listen to the ${source}`, () => this.process.control('playSound', source, sound));
  }

  /** Saves what the user sees as a PNG, Pavu's own windows included. */
  async picture(path: string, { display = 0, of }: PictureOptions = {}): Promise<void> {
    const clip = of && 'boundingBox' in of ? ((await of.boundingBox()) ?? undefined) : of;
    const png = await this.process.control('picture', display, clip);
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, png);
  }
}
