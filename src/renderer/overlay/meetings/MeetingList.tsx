/*
 * Draws the meetings as a navigation column of cards under day headings, with a line of text below
 * for loading, failure or an empty list. The list arrives as a Loadable, and its parts are read
 * separately: value fills the groups, while status and error choose the line. Selection is owned
 * by the parent, which passes shownId down and hears of clicks through onSelect.
 */
import { dayLabel, groupByDay } from '@common/dayLabels';
import type { Meeting } from '@common/meetings/meeting';
import { countOf } from '@common/text';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { PaneSectionLabel } from '../controlCenter/blocks/labels';
import { SweepBar } from '../controlCenter/blocks/SweepBar';
import { selectedClassName } from '../controlCenter/frame/tabLooks';
import { meetingDayKey, meetingTimeLine } from './meetingTimes';
import { WorkingDot } from './parts/WorkingDot';
import type { Loadable } from './store/meetingsStore';

/**
 * The shape that both card badges share; each adds its own colours.
 */
const badgeClassName = 'shrink-0 rounded-full px-1.5 font-semibold text-[10.5px] leading-[17px]';

interface MeetingListProps {
  list: Loadable<Meeting[]>;
  /**
   * May name a meeting that isn't in the list, or be undefined; no card is then marked as
   * selected.
   */
  shownId: string | undefined;
  onSelect(meetingId: string): void;
}

export function MeetingList({ list, shownId, onSelect }: MeetingListProps) {
  const note = noteOn(list);
  // The groups don't wait for the status, so any meetings in value stay listed during a load or
  // after a failure, with the note beneath them. A missing value counts as an empty list. The day
  // key both groups the meetings and is turned into the heading.
  return (
    <nav
      aria-label="Meetings"
      className="scrolled-edge flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto px-3 pt-1 pb-3"
    >
      {groupByDay(list.value ?? [], meetingDayKey).map(({ key, items }) => (
        <MeetingDayGroup key={key} title={dayLabel(key)}>
          {items.map((meeting) => (
            <MeetingCard
              key={meeting.id}
              meeting={meeting}
              isSelected={meeting.id === shownId}
              onSelect={() => onSelect(meeting.id)}
            />
          ))}
        </MeetingDayGroup>
      ))}
      {note && (
        <p
          className={clsx(
            'wrap-anywhere px-3 text-[12px] leading-[18px]',
            list.status === 'error' ? 'text-pavu-warning' : 'text-pavu-text-tertiary',
          )}
        >
          {note}
        </p>
      )}
    </nav>
  );
}

/**
 * Status is tested before value, so an empty list is called empty only when it is neither loading
 * nor failed. A failure without a message gets the general sentence. With meetings at hand and
 * nothing to report the result is null, and the paragraph is left out.
 */
function noteOn({ value, status, error }: Loadable<Meeting[]>): string | null {
  if (status === 'loading') return 'Loading…';
  if (status === 'error') return error || "Couldn't load your meetings.";
  return value?.length ? null : 'No meetings yet. Start notes when a call begins.';
}

/**
 * Takes its cards as children, so the selection logic stays in MeetingList and this part handles
 * just the heading and spacing.
 */
function MeetingDayGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-0.5">
      <PaneSectionLabel className="mb-1 px-3">{title}</PaneSectionLabel>
      {children}
    </section>
  );
}

/**
 * The whole card is one button, which is why its inner parts are spans: a button may not contain
 * block elements such as p or div. The selected card is marked with aria-current as well as by its
 * looks.
 */
function MeetingCard({ meeting, isSelected, onSelect }: { meeting: Meeting; isSelected: boolean; onSelect(): void }) {
  // The status picks at most one extra mark. A ready meeting shows its open tasks if there are
  // more than zero, a failed one shows "Failed", and one in processing shows the progress line and
  // bar. Open tasks of a meeting that isn't ready are therefore not counted on its card.
  const { title, status, openTaskCount } = meeting;
  return (
    <button
      type="button"
      aria-current={isSelected ? 'page' : undefined}
      onClick={onSelect}
      className={clsx(
        'relative overflow-clip rounded-xl px-3 py-2 text-left -outline-offset-1 transition-colors duration-200',
        isSelected ? selectedClassName : 'hover:bg-white/5',
      )}
    >
      <span className="flex items-center gap-2">
        <span
          className={clsx(
            'min-w-0 flex-1 truncate font-medium text-[13px] leading-5',
            status === 'failed' && 'text-pavu-text-secondary',
          )}
        >
          {title}
        </span>
        {status === 'ready' && openTaskCount > 0 && (
          <span
            title={`${countOf(openTaskCount, 'open task')} for you`}
            className={clsx(badgeClassName, 'bg-pavu-cyan/13 text-pavu-cyan')}
          >
            {countOf(openTaskCount, 'task')}
          </span>
        )}
        {status === 'failed' && (
          <span className={clsx(badgeClassName, 'bg-pavu-danger/15 text-pavu-danger')}>Failed</span>
        )}
      </span>
      <span
        className={clsx(
          'block truncate text-[11.5px] leading-[17px]',
          isSelected ? 'text-pavu-text-secondary' : 'text-pavu-text-tertiary',
        )}
      >
        {meetingTimeLine(meeting)}
      </span>
      {status === 'processing' && (
        <>
          <span className="mt-0.5 flex items-center gap-2 text-[11.5px] text-pavu-lilac">
            <WorkingDot />
            Writing up the notes…
          </span>
          <SweepBar />
        </>
      )}
    </button>
  );
}
