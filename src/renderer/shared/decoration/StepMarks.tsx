/*
 * Draws progress as a row of pills, one for each mark, coloured by state. `marksUpTo` builds the
 * marks for plain linear progress; callers with other rules can pass their own list.
 */
import clsx from 'clsx';

export type StepMark = 'done' | 'current' | 'ahead';

const markClassNames: Record<StepMark, string> = {
  done: 'bg-pavu-indigo',
  current: 'bg-pavu-gradient shadow-[0_0_10px_rgb(91_124_255/0.6)]',
  ahead: 'bg-white/18',
};

export function marksUpTo(currentIndex: number, count: number): StepMark[] {
  // `marksUpTo(1, 3)` gives done, current, ahead. An index equal to `count` matches no mark, so
  // all are done; -1 leaves all ahead.
  return Array.from({ length: count }, (_, index) => {
    if (index === currentIndex) return 'current';
    return index < currentIndex ? 'done' : 'ahead';
  });
}

interface StepMarksProps {
  marks: StepMark[];
  /** In points. */
  width?: number;
  currentWidth: number;
}

/** Progress as a row of marks. It is decoration: the words beside it say the same. */
export function StepMarks({ marks, width = 6, currentWidth }: StepMarksProps) {
  return (
    <div aria-hidden className="flex items-center gap-1.5">
      {marks.map((mark, index) => (
        <span
          key={index}
          className={clsx('h-1.5 rounded-full duration-500 motion-safe:transition-all', markClassNames[mark])}
          style={{ width: mark === 'current' ? currentWidth : width }}
        />
      ))}
    </div>
  );
}
