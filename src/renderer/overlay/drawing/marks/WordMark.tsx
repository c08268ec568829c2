/*
 * Shows the text of a mark as page elements placed at display coordinates. wordsOf turns each kind
 * of mark into text, anchor and classes, or into null when there are no words to show; WordMark
 * then adds the entrance delay and the fade. A region's frame is ink, so only its label is handled
 * here.
 */
import type { ScreenMark, ScreenTone } from '@common/drawing/screenMark';
import type { DisplayPoint } from '@common/geometry/spaces';
import clsx from 'clsx';
import { entranceStyle, useEntranceDelay } from '../entrance';
import { fadeTransition, type Reveal } from '../timeline';

/** A region's label waits until its frame is mostly there. */
const regionLabelShare = 0.6;

/**
 * Moves an element back by half its own width and height, so that its middle lies on the anchor.
 */
const centered = '-translate-1/2';
const textSizes = { small: 'text-[13px]', normal: 'text-[16px]', large: 'text-[24px]' };
const textTones = { light: 'mark-text-on-light', dark: 'mark-text-on-dark' };

interface WordMarkProps {
  mark: ScreenMark;
  tone: ScreenTone;
  reveal: Reveal;
  isFading: boolean;
  isReducedMotion: boolean;
}

interface Words {
  text: string;
  anchor: DisplayPoint;
  /** Classes: which point of the words lies on the anchor, and how they look. */
  alignment: string;
  look: string;
}

/** The typed words of a mark: a pill, a badge, plain text or a region's label. */
export function WordMark({ mark, tone, reveal, isFading, isReducedMotion }: WordMarkProps) {
  // The hook stands before the early return so that it runs on every render. A region that starts
  // at 1000 ms and lasts 500 has its label wait until 1300 ms.
  const delayMs = useEntranceDelay(
    reveal.startMs + (mark.kind === 'region' ? regionLabelShare * reveal.durationMs : 0),
  );
  const words = wordsOf(mark, tone);
  if (!words) return null;

  // The outer element holds the place and the fade, the inner one the entrance, so neither style
  // overwrites the other.
  return (
    <div
      data-mark={mark.kind}
      className={clsx('absolute', words.alignment)}
      style={{ left: words.anchor.x, top: words.anchor.y, opacity: isFading ? 0 : 1, transition: fadeTransition }}
    >
      <div
        className={clsx('whitespace-nowrap leading-none', words.look)}
        style={entranceStyle(delayMs, isReducedMotion)}
      >
        {words.text}
      </div>
    </div>
  );
}

function wordsOf(mark: ScreenMark, tone: ScreenTone): Words | null {
  switch (mark.kind) {
    case 'pill':
      return {
        text: mark.text,
        anchor: mark,
        alignment: centered,
        look: 'mark-capsule px-3 py-[5px] font-semibold text-[13px] tracking-[0.1px]',
      };
    case 'badge':
      return {
        text: mark.text,
        anchor: mark,
        alignment: centered,
        look: 'mark-capsule grid h-[26px] min-w-[26px] place-items-center px-1 font-bold text-[13px]',
      };
    // Left-aligned text begins at the anchor and is centred on it only vertically.
    case 'text':
      return {
        text: mark.text,
        anchor: mark,
        alignment: mark.align === 'left' ? '-translate-y-1/2' : centered,
        look: clsx('font-semibold', textSizes[mark.size], textTones[tone]),
      };
    // With the region's corner at (100, 200) the anchor is (110, 196), and the label stands wholly
    // above it.
    case 'region':
      if (!mark.label) return null;
      return {
        text: mark.label,
        anchor: { x: mark.x + 10, y: mark.y - 4 },
        alignment: '-translate-y-full',
        look: 'mark-capsule px-2.5 py-[3px] font-semibold text-[11.5px]',
      };
    default:
      return null;
  }
}
