/*
 * Connects the global input hook and three timers to one Recording at a time. start() creates the
 * recording and attaches everything; stop() and cancel() both detach it all first, then finish or
 * drop the recording. Input is passed on to the current recording, except while the app is sending
 * synthetic keys. The time limit only emits an event, so a listener has to call stop() or cancel()
 * to end the recording.
 */
import { EventEmitter } from 'node:events';
import { minuteMs } from '@common/durations';
import { isSendingSyntheticKeys } from '@main/screen/input/syntheticKeys';
import { Timer } from '@main/shell/timing';
import type { HookKeyEvent, HookMouseEvent, HookWheelEvent } from '@platform/api/input';
import { desktop } from '@platform/desktop';
import type { Demonstration } from '../demonstration';
import { Recording } from './recording';

const maximumDemonstrationMs = 10 * minuteMs;
const warningBeforeEndMs = minuteMs;
const appPollIntervalMs = 500;

/** Follows the user's clicks, keys and apps during a demonstration. The shortcut monitor keeps the hook running. */
export class DemonstrationRecorder extends EventEmitter<{ warning: []; timeUp: [] }> {
  private recording: Recording | null = null;
  private readonly appPollTimer = new Timer();
  private readonly warningTimer = new Timer();
  private readonly timeUpTimer = new Timer();

  /**
   * Arrow functions in fields keep one identity, which off() needs to remove the listeners that
   * on() added.
   */
  private readonly onMouseDown = (event: HookMouseEvent) => this.recordingOfUser?.handleMouseDown(event);
  private readonly onKeyDown = (event: HookKeyEvent) => this.recordingOfUser?.handleKeyDown(event);
  private readonly onWheel = (event: HookWheelEvent) => this.recordingOfUser?.handleWheel(event);

  get elapsedMs(): number {
    return this.recording ? Date.now() - this.recording.startedAt : 0;
  }

  get clickCount(): number {
    return this.recording?.clickCount ?? 0;
  }

  start(titleHint: string | null): void {
    // A second start is ignored, or the listeners would be attached twice and each click logged
    // double.
    if (this.recording) return;
    const recording = new Recording(titleHint);
    this.recording = recording;
    desktop()
      .inputHook.events.on('mousedown', this.onMouseDown)
      .on('keydown', this.onKeyDown)
      .on('wheel', this.onWheel);
    this.appPollTimer.repeat(appPollIntervalMs, () => void recording.pollFrontmostApp());
    this.warningTimer.start(maximumDemonstrationMs - warningBeforeEndMs, () => this.emit('warning'));
    this.timeUpTimer.start(maximumDemonstrationMs, () => this.emit('timeUp'));
  }

  addNarration(text: string): void {
    this.recording?.addNarration(text);
  }

  /** `null` when nothing was being recorded. */
  async stop(): Promise<Demonstration | null> {
    // The recording is detached before finish() is awaited, so a new one can start while the old
    // one still waits for its reads.
    return this.detach()?.finish() ?? null;
  }

  cancel(): void {
    this.detach()?.abandon();
  }

  /** Pavu's own input is no part of a demonstration. */
  private get recordingOfUser(): Recording | null {
    return isSendingSyntheticKeys() ? null : this.recording;
  }

  private detach(): Recording | null {
    const { recording } = this;
    this.recording = null;
    // Does no harm when nothing is recording: removing a listener that is not attached has no
    // effect.
    desktop()
      .inputHook.events.off('mousedown', this.onMouseDown)
      .off('keydown', this.onKeyDown)
      .off('wheel', this.onWheel);
    for (const timer of [this.appPollTimer, this.warningTimer, this.timeUpTimer]) timer.stop();
    return recording;
  }
}
