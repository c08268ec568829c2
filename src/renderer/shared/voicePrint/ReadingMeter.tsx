/*
 * Draws an enrollment view as level bars, a progress track with a mark at the minimum length, and
 * a clock. It holds no state and moves only when a new view arrives.
 */
import { pad } from '@common/dates';
import clsx from 'clsx';
import { type EnrollmentView, minimumSeconds, targetSeconds } from './enrollment';

/**
 * In pixels. A level of 0.5 gives 12; a level of 0.1 would give 2.4 and is raised to 3, so silence
 * still shows a row of dots.
 */
const barHeight = { least: 3, most: 24 };

/** How loud the reading is, and how far along. */
export function ReadingMeter({ view: { phase, levels, elapsedSeconds } }: { view: EnrollmentView }) {
  // A recording may run past the target: 36 of 30 seconds would be 120%, so the track stops at
  // full while the clock goes on.
  const progress = Math.min(1, elapsedSeconds / targetSeconds);
  return (
    <>
      <div aria-hidden className="flex h-6 shrink-0 items-center gap-[3px]">
        {levels.map((level, place) => (
          <span
            key={place}
            className={clsx(
              'w-[3px] rounded-full duration-75 motion-safe:transition-[height]',
              phase === 'recording' ? 'bg-linear-to-t from-pavu-violet to-pavu-cyan' : 'bg-white/20',
            )}
            style={{ height: Math.max(barHeight.least, level * barHeight.most) }}
          />
        ))}
      </div>
      <div className="relative h-1.5 min-w-8 flex-1 rounded-full bg-white/10">
        <div className="h-full rounded-full bg-pavu-gradient" style={{ width: `${progress * 100}%` }} />
        <span
          title="The least that works"
          className="absolute -top-1 h-3.5 w-2.5 -translate-x-1/2 bg-white/45 bg-clip-content px-1"
          style={{ left: `${(minimumSeconds / targetSeconds) * 100}%` }}
        />
      </div>
      <span role="timer" className="shrink-0 text-[12px] text-pavu-text-secondary tabular-nums">
        {shortClock(elapsedSeconds)} / {shortClock(targetSeconds)}
      </span>
    </>
  );
}

function shortClock(seconds: number): string {
  // Rounds down, so a second shows only once it has passed: 75.6 seconds give minute 1 and second
  // 15.
  return `${Math.floor(seconds / 60)}:${pad(Math.floor(seconds) % 60)}`;
}
