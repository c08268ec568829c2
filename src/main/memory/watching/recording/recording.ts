import { redactSecrets } from '@common/redactSecrets';
import { getFrontmostAppName } from '@main/screen/probes/frontApp';
import { Generation } from '@main/shell/generation';
import { Timer, within } from '@main/shell/timing';
import type { HookKeyEvent, HookMouseEvent, HookWheelEvent, ScrollDirection } from '@platform/api/input';
import { type ClickEvent, countEvents, type Demonstration, type DemonstrationEvent } from '../demonstration';
import { CaptureReel } from './captureReel';
import { heldModifiers, readKeyPress } from './keyPress';
import { TypingRun } from './typingRun';

const typingPauseMs = 700;
const coalesceWindowMs = 1000;
const screenMapFinishTimeoutMs = 3500;
const maximumEvents = 600;

/** One demonstration in the making. Each has a record of its own, so a slow answer cannot land in the next. */
export class Recording {
  readonly startedAt = Date.now();
  private readonly events: DemonstrationEvent[] = [];
  private readonly reel = new CaptureReel();
  private readonly pendingWork: Promise<unknown>[] = [];
  private readonly typingPause = new Timer();
  private pendingTyping: TypingRun | null = null;
  private currentAppName: string | null = null;
  /** Aborts when the user does something that can move the keyboard's focus. */
  private readonly focusMove = new Generation();
  private isReadingApp = false;
  private hasEnded = false;

  constructor(private readonly titleHint: string | null) {
    this.track(this.reel.takeCapture('at the start'));
    void this.pollFrontmostApp(this.startedAt);
  }

  get clickCount(): number {
    return countEvents(this.events, 'click');
  }

  addNarration(words: string): void {
    const text = redactSecrets(words.trim());
    if (text) this.push({ kind: 'said', at: Date.now(), text });
  }

  /** One read at a time: on Windows it can outlast the poll, and answers out of order would invent switches. */
  async pollFrontmostApp(at?: number): Promise<void> {
    if (this.isReadingApp) return;
    this.isReadingApp = true;
    const appName = await getFrontmostAppName();
    this.isReadingApp = false;
    if (this.hasEnded || appName === null || appName === this.currentAppName) return;
    this.leaveField();
    this.currentAppName = appName;
    this.push({ kind: 'app', at: at ?? Date.now(), appName });
  }

  handleMouseDown(event: HookMouseEvent): void {
    this.leaveField();
    const click: ClickEvent = {
      kind: 'click',
      ...this.nowInApp(),
      button: event.button,
      clicks: Math.max(1, event.clicks),
      modifiers: heldModifiers(event),
      target: null,
      nearby: [],
      captureIndex: null,
    };
    this.push(click);
    this.track(this.reel.labelAndCapture(click, this.clickCount));
  }

  handleKeyDown(event: HookKeyEvent): void {
    const press = readKeyPress(event);
    switch (press?.type) {
      case 'shortcut':
        this.leaveField();
        this.push({ kind: 'shortcut', ...this.nowInApp(), keys: press.keys });
        break;
      case 'named':
        this.leaveField();
        this.pushKey(press.key);
        break;
      case 'backspace':
        if (this.pendingTyping) this.continueTyping().backspace();
        break;
      case 'character':
        this.continueTyping().type(press.character);
        break;
    }
  }

  handleWheel(event: HookWheelEvent): void {
    const direction = scrollDirectionOf(event);
    const recent = this.recentEvent();
    if (recent?.kind === 'scroll' && recent.direction === direction) return;
    this.finishTypingRun();
    this.push({ kind: 'scroll', ...this.nowInApp(), direction });
  }

  /** Waits a little for the labels and fields that are still being read. */
  async finish(): Promise<Demonstration> {
    const { startedAt, titleHint } = this;
    const endedAt = Date.now();
    this.finishTypingRun();
    this.abandon();
    this.track(this.reel.takeCapture('at the end'));
    await within(screenMapFinishTimeoutMs, Promise.all(this.pendingWork), null);
    const events = this.events.toSorted((first, second) => first.at - second.at);
    // Copies, or a screenshot that came late could thin the list out from under the clicks' indexes.
    return { startedAt, endedAt, titleHint, events: structuredClone(events), captures: [...this.reel.captures] };
  }

  abandon(): void {
    this.hasEnded = true;
    this.typingPause.stop();
  }

  private continueTyping(): TypingRun {
    this.pendingTyping ??= new TypingRun(this.currentAppName, this.focusMove.signal);
    this.typingPause.start(typingPauseMs, () => this.finishTypingRun());
    return this.pendingTyping;
  }

  private leaveField(): void {
    this.finishTypingRun();
    this.focusMove.advance();
  }

  private finishTypingRun(): void {
    const run = this.pendingTyping;
    if (!run) return;
    this.pendingTyping = null;
    this.typingPause.stop();
    this.push(run.event);
    this.track(run.finish());
  }

  private pushKey(key: string): void {
    const recent = this.recentEvent();
    if (recent?.kind === 'key' && recent.key === key) recent.count += 1;
    else this.push({ kind: 'key', ...this.nowInApp(), key, count: 1 });
  }

  /** The last event, while it is young enough for a repeat to be folded into it. */
  private recentEvent(): DemonstrationEvent | undefined {
    const last = this.events.at(-1);
    return last && Date.now() - last.at <= coalesceWindowMs ? last : undefined;
  }

  private nowInApp() {
    return { at: Date.now(), appName: this.currentAppName };
  }

  private push(event: DemonstrationEvent): void {
    if (this.events.length < maximumEvents) this.events.push(event);
  }

  /** Work that fails only leaves its event with less detail. */
  private track(work: Promise<unknown>): void {
    this.pendingWork.push(work.catch(() => {}));
  }
}

function scrollDirectionOf({ direction, rotation }: HookWheelEvent): ScrollDirection {
  if (direction === 'horizontal') return rotation > 0 ? 'right' : 'left';
  return rotation > 0 ? 'down' : 'up';
}
