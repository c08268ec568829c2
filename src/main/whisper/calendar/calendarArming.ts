/*
 * Polls the calendar for upcoming calls and picks the one that is about to begin or has just
 * begun. One timer reads the calendar; a faster one checks the events already held against the
 * clock, because an event can come due between two reads. Both paths end in updateArmedEvent,
 * which emits a change when the armed event differs and has a newly armed one announced. Stopping
 * forgets the events, but not which starts were announced.
 */
import { EventEmitter } from 'node:events';
import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { countOf } from '@common/text';
import type { CalendarCallEvent } from '@common/whisper/whisperState';
import { Timer } from '@main/shell/timing';

const calendarRefreshMs = 10 * minuteMs;
/**
 * However often refresh is called, a read within a minute of the last one's start is skipped.
 */
const leastCalendarGapMs = minuteMs;
const armingTickMs = 30 * secondMs;
/**
 * With the next constant, an event at 12:00 is armed from 11:57 to 12:20, both ends included.
 */
const armBeforeMs = 3 * minuteMs;
const armAfterMs = 20 * minuteMs;

export interface CallCalendar {
  isConnected(): boolean;
  /** Sorted by their start. */
  listUpcomingCallEvents(): Promise<CalendarCallEvent[]>;
}

interface CallAnnouncer {
  isOnCall(): boolean;
  speak(line: string): void;
}

/** Follows the calendar, and holds the event that a call beginning now would be. */
export class CalendarArming extends EventEmitter<{ change: [] }> {
  private events: CalendarCallEvent[] = [];
  private armed: CalendarCallEvent | null = null;
  /** Also the identity of the read whose answer is wanted. */
  private lastRead: { startedAt: number } | null = null;
  /**
   * Kept through stop and forgetEvents, so that an event read again is not announced again. Two
   * events with the same start share one announcement.
   */
  private readonly announcedStarts = new Set<string>();
  private readonly refreshTimer = new Timer();
  private readonly armingTimer = new Timer();

  constructor(
    private readonly calendar: CallCalendar,
    private readonly announcer: CallAnnouncer,
  ) {
    super();
  }

  get armedEvent(): CalendarCallEvent | null {
    return this.armed;
  }

  get upcomingCallEvents(): readonly CalendarCallEvent[] {
    return this.events;
  }

  /** Reads the calendar now, and from now on. */
  refresh(): void {
    // A further call asks for a read but leaves the running timers as they are.
    if (!this.refreshTimer.isRunning) {
      this.refreshTimer.repeat(calendarRefreshMs, () => void this.refreshCalendar());
      this.armingTimer.repeat(armingTickMs, () => this.updateArmedEvent());
    }
    void this.refreshCalendar();
  }

  stop(): void {
    this.refreshTimer.stop();
    this.armingTimer.stop();
    this.forgetEvents();
  }

  updateArmedEvent(): void {
    const now = Date.now();
    // The list is sorted, so of two events in range the earlier one stays armed until its twenty
    // minutes are over.
    const event = this.events.find(({ startsAt }) => {
      const untilStartMs = Date.parse(startsAt) - now;
      return untilStartMs <= armBeforeMs && untilStartMs >= -armAfterMs;
    });
    // Compares objects, not contents: a new read can bring the same event as a new object, which
    // counts as a change. The next line therefore compares the starts, so that it is not taken for
    // newly armed.
    if (this.armed === (event ?? null)) return;
    const isNewlyArmed = event && event.startsAt !== this.armed?.startsAt;
    this.armed = event ?? null;
    if (isNewlyArmed) this.announce(event);
    this.emit('change');
  }

  private async refreshCalendar(): Promise<void> {
    // The connected apps become known a moment after the sign-in, so finding no calendar must not count as a read.
    if (!this.calendar.isConnected()) {
      this.forgetEvents();
      return;
    }
    if (this.lastRead && Date.now() - this.lastRead.startedAt < leastCalendarGapMs) return;
    const read = { startedAt: Date.now() };
    // Set before the wait, so that a second refresh in the meantime already finds this read and
    // keeps its distance.
    this.lastRead = read;
    const events = await this.calendar.listUpcomingCallEvents().catch((error) => {
      console.warn('⚠️ Calendar read for Whisper failed:', errorMessage(error));
      return [];
    });
    // The events were forgotten, or a later read has begun, while this one waited; its answer
    // would bring back an old list.
    if (this.lastRead !== read) return;
    this.events = events;
    this.updateArmedEvent();
  }

  private forgetEvents(): void {
    this.lastRead = null;
    this.events = [];
    this.updateArmedEvent();
  }

  private announce({ title, startsAt }: CalendarCallEvent): void {
    if (this.announcer.isOnCall() || this.announcedStarts.has(startsAt)) return;
    this.announcedStarts.add(startsAt);
    const untilStartMs = Date.parse(startsAt) - Date.now();
    // The start is already marked by now, so an event first seen after its beginning stays
    // unannounced for good.
    if (untilStartMs <= 0) return;
    // 150 seconds are 2.5 minutes and become 3; 20 seconds round to 0 and are raised to 1.
    const minutes = Math.max(1, Math.round(untilStartMs / minuteMs));
    // An event without a title is already called "your call".
    const name = /^your\b/i.test(title) ? title : `your ${title}`;
    this.announcer.speak(`${name} is in ${countOf(minutes, 'minute')}. i'll whisper when it starts.`);
  }
}
