import type { DrawingItemOf } from '@common/drawing/drawingItem';
import clsx from 'clsx';
import { type Ref, useState } from 'react';
import { entranceStyle, useEntranceDelay } from '../entrance';
import { fadeTransition, type Reveal } from '../timeline';

const pillStaggerMs = 90;
const shiftTransition = 'top 450ms cubic-bezier(0.22, 1, 0.36, 1)';

interface FollowUpPillsProps {
  ref: Ref<HTMLDivElement>;
  set: DrawingItemOf<'followups'>;
  /** How much the card above has grown. */
  shiftDown: number;
  reveal: Reveal;
  isFading: boolean;
  isReducedMotion: boolean;
  onAsk(question: string): void;
}

/** The questions that end an explanation. A set answers one click. */
export function FollowUpPills({ ref, set, shiftDown, reveal, isFading, isReducedMotion, onAsk }: FollowUpPillsProps) {
  const delayMs = useEntranceDelay(reveal.startMs);
  const [asked, setAsked] = useState<string | null>(null);
  const { x: left, y: top, width } = set.rect;

  function ask(question: string) {
    setAsked(question);
    onAsk(question);
  }

  return (
    <div
      ref={ref}
      data-followups={set.id}
      className="absolute flex flex-wrap items-start justify-center gap-2"
      style={{
        left,
        top: top + shiftDown,
        width,
        opacity: isFading ? 0 : 1,
        transition: `${fadeTransition}, ${shiftTransition}`,
      }}
    >
      {[...new Set(set.questions)].map((question, index) => (
        <button
          key={question}
          type="button"
          disabled={asked !== null}
          onClick={() => ask(question)}
          className={clsx(
            'pointer-events-auto whitespace-nowrap rounded-full border border-white/12 bg-[#0b0f22]/85 px-3.5 py-1.5',
            'font-medium text-pavu-glass-text text-[12.5px] shadow-[0_8px_30px_-10px_rgb(0_0_0/0.7)] backdrop-blur-xl',
            'transition-[background-color,opacity] enabled:cursor-pointer enabled:hover:bg-[#1a2342]/90 disabled:cursor-default',
            asked !== null && asked !== question && 'opacity-45',
          )}
          style={entranceStyle(delayMs + index * pillStaggerMs, isReducedMotion)}
        >
          {question}
        </button>
      ))}
    </div>
  );
}
