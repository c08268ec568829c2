/*
 * Draws the tasks on the desk as a stack of paper. Only the first task is written out, on the top
 * sheet; up to two bare sheets behind it stand for the others, and a badge gives the full count.
 * Clicking the card opens the pile, while the stop button acts on the top task alone.
 */
import type { DeskTask } from '@common/desk/deskTask';
import clsx from 'clsx';
import { labelOf, planLine, stopLabel } from '../taskWords';

/** The sheets under the top one, the nearest first. */
const lowerSheets = [
  'translate-x-2.5 -translate-y-2 rotate-[1.5deg] brightness-85',
  'translate-x-[19px] -translate-y-4 rotate-[3.5deg] brightness-70',
];

interface PileProps {
  tasks: DeskTask[];
  isDeskOnline: boolean;
  onOpen(): void;
  onStop(task: DeskTask): void;
}

export function Pile({ tasks, isDeskOnline, onOpen, onStop }: PileProps) {
  const [top, ...others] = tasks;
  // Without a task there is no pile at all, and everything below can rely on top.
  if (!top) return null;
  const starts = isDeskOnline ? 'Starting now' : 'Starts when the Desk is awake';
  // Used when the top task is not queued: its own plan line if it lies alone, a hint to open the
  // pile if others lie beneath.
  const underWay = others.length > 0 ? 'Open to see them all' : planLine(top);

  // Later siblings paint over earlier ones, so the sheets are reversed to draw the farthest first.
  // The stop button is positioned and comes after the button that covers the card, which keeps it
  // on top and clickable.
  return (
    <div className="absolute top-[calc(var(--desk-line)+18px)] left-[calc(50%-384px)] h-29.5 w-54 motion-safe:animate-pavu-rise">
      {lowerSheets
        .slice(0, others.length)
        .toReversed()
        .map((placement) => (
          <div key={placement} className={clsx('desk-paper absolute inset-0', placement)} />
        ))}
      <div className="desk-paper absolute inset-0 flex -rotate-2 flex-col px-3.5 pt-2.5 pb-2 duration-200 hover:-translate-y-0.5 motion-safe:transition-transform">
        <div className="flex items-center justify-between whitespace-nowrap font-bold text-[9.5px] leading-4">
          <span
            className={clsx(
              'uppercase tracking-wider',
              top.status === 'needs_you' ? 'text-[#a34d00]' : 'text-[#4652b8]',
            )}
          >
            {labelOf(top)}
          </span>
          {others.length > 0 && (
            <span className="rounded-full bg-[#1c1e33]/10 px-1.5 font-semibold">{tasks.length} on the desk</span>
          )}
        </div>
        {/* Its pseudo-element covers the card, so that all of the card opens the pile. */}
        <button type="button" onClick={onOpen} className="mt-1 text-left after:absolute after:inset-0">
          <span className="wrap-anywhere line-clamp-3 font-medium text-[12.5px] leading-[17px]">{top.text}</span>
        </button>
        <div className="mt-auto flex items-center justify-between gap-2 text-[10.5px] leading-3">
          <span className="line-clamp-2 text-[#555975]">{top.status === 'queued' ? starts : underWay}</span>
          <button
            type="button"
            onClick={() => onStop(top)}
            className="relative -mr-1.5 h-6 shrink-0 rounded-full px-2 font-semibold text-[#b3243c] text-[11px] transition-colors hover:bg-[#b3243c]/12"
          >
            {stopLabel(top)}
          </button>
        </div>
      </div>
    </div>
  );
}
