/*
 * Keeps a rest deadline for the cloud voice and another for the live voice, plus the latest
 * failure message, all in memory. Each getter compares its deadline with the clock, so a rest runs
 * out by itself and needs no timer.
 */
import { minuteMs } from '@common/durations';
import { collapseWhitespace, cutTo } from '@common/text';

const cloudVoiceRetryDelayMs = 2 * minuteMs;
const liveRetryDelayMs = 5 * minuteMs;
const maximumFailureLength = 200;

/** Which ways of speaking are resting after a failure, and what the last failure was. */
export class VoiceHealth {
  /**
   * Zero lies in the past, so nothing rests at first.
   */
  private cloudVoiceRetryAt = 0;
  private liveRetryAt = 0;
  private lastVoiceFailure: { at: number; message: string } | null = null;

  get isCloudVoiceResting(): boolean {
    return Date.now() < this.cloudVoiceRetryAt;
  }

  get isLiveVoiceResting(): boolean {
    return Date.now() < this.liveRetryAt;
  }

  restCloudVoice(): void {
    // Another failure during a rest starts the full delay again.
    this.cloudVoiceRetryAt = Date.now() + cloudVoiceRetryDelayMs;
  }

  restLiveVoice(): void {
    this.liveRetryAt = Date.now() + liveRetryDelayMs;
  }

  noteVoiceFailure(message: string): void {
    this.lastVoiceFailure = { at: Date.now(), message: cutTo(collapseWhitespace(message), maximumFailureLength) };
  }

  voiceFailureSince(since: number): string | null {
    return this.lastVoiceFailure && this.lastVoiceFailure.at >= since ? this.lastVoiceFailure.message : null;
  }
}
