/*
 * Lists past whisper sessions under day headings and lets the user pick one. The history is
 * grouped by the local date of each start, then each session becomes a button that hands its id
 * back up through onSelect. The list holds no selection of its own: the card whose id equals
 * shownId is marked, so the parent has to pass the new id for the mark to move.
 */
import { formatLocalISODate } from '@common/dates';
import { dayLabel, groupByDay } from '@common/dayLabels';
import type { WhisperSession } from '@common/whisper/whisperSession';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { SweepBar } from '../../controlCenter/blocks/SweepBar';
import { selectedClassName } from '../../controlCenter/frame/tabLooks';
import { lensAndCount } from '../labels';
import { WhisperDot } from '../parts/WhisperDot';
import { sessionWhenLine } from './sessionWhenLine';

interface SessionListProps {
  history: WhisperSession[];
  /**
   * With undefined no card is marked, as when the settings cover the selected session.
   */
  shownId: string | undefined;
  onSelect(sessionId: string): void;
}

/**
 * The day comes from the local date, so a call that starts at 00:10 goes under the new day on the
 * user's own clock. The same date string is the group's React key and the input for its heading.
 * An empty history shows a hint in the middle instead.
 */
export function SessionList({ history, shownId, onSelect }: SessionListProps) {
  return (
    <nav aria-label="Whisper sessions" className="flex min-h-0 flex-1 flex-col gap-3 overflow-y-auto px-3 pt-1 pb-3">
      {history.length === 0 && (
        <p className="m-auto text-balance px-4 text-center text-[12.5px] text-pavu-text-tertiary leading-[18px]">
          No sessions yet. Start Whisper when a call begins, or press the chord.
        </p>
      )}
      {groupByDay(history, ({ startedAt }) => formatLocalISODate(startedAt)).map(({ key, items }) => (
        <DayGroup key={key} title={dayLabel(key)}>
          {items.map((session) => (
            <SessionCard
              key={session.id}
              session={session}
              isSelected={session.id === shownId}
              onSelect={() => onSelect(session.id)}
            />
          ))}
        </DayGroup>
      ))}
    </nav>
  );
}

/**
 * The heading sits in the same section as its cards, with the same side padding as the text inside
 * them, so both line up.
 */
function DayGroup({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-1">
      <PaneSectionLabel className="px-3">{title}</PaneSectionLabel>
      {children}
    </section>
  );
}

interface SessionCardProps {
  session: WhisperSession;
  isSelected: boolean;
  /**
   * Takes no id, because SessionList has already bound the session's id in the callback it passes.
   */
  onSelect(): void;
}

/**
 * Two statuses change the look. 'summarizing' adds a dot and a sweep bar, and 'failed' greys the
 * title and adds a badge; any other status leaves the card plain. A failed session can still be
 * picked, since the button is never disabled.
 */
function SessionCard({ session, isSelected, onSelect }: SessionCardProps) {
  // The count comes stored with the session, because the list has no replies to count.
  const { title, status, lens, whisperCount } = session;
  return (
    <button
      type="button"
      aria-current={isSelected}
      onClick={onSelect}
      className={clsx(
        'relative flex flex-col overflow-clip rounded-xl px-3 py-2 text-left text-[11.5px] leading-4 transition-colors',
        isSelected ? selectedClassName : 'hover:bg-white/5',
      )}
    >
      <span className="mb-0.5 flex items-center gap-2">
        <span
          className={clsx(
            'flex-1 truncate font-semibold text-[13px] leading-5',
            status === 'failed' && 'text-pavu-text-tertiary',
          )}
        >
          {title}
        </span>
        {status === 'summarizing' && (
          <span title="Writing it up" className="flex">
            <WhisperDot size={6} />
          </span>
        )}
        {status === 'failed' && (
          <span className="rounded-full bg-pavu-danger/12 px-1.5 font-semibold text-[10px] text-pavu-danger">
            Failed
          </span>
        )}
      </span>
      <span className="text-pavu-text-secondary">{sessionWhenLine(session)}</span>
      <span className="text-pavu-text-tertiary">{lensAndCount(lens, whisperCount)}</span>
      {status === 'summarizing' && <SweepBar />}
    </button>
  );
}
