/*
 * Shows the reply at viewIndex on a card, or an invitation to ask when there is none. The parent
 * owns the index: the pager reports the wanted one through onView, and the card redraws when the
 * prop changes. A reply passes through Heading, which says what it responds to, and Answer, which
 * picks between error, text and a waiting line. Hiding a whisper goes out as an action and changes
 * nothing locally.
 */
import type { CallSegment } from '@common/whisper/callListening';
import type { WhisperReply } from '@common/whisper/whisperSession';
import { isAutoSuggestOn } from '@common/whisper/whisperSettings';
import type { WhisperState } from '@common/whisper/whisperState';
import { ChevronLeftIcon, ChevronRightIcon, HideIcon, type IconProps } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import type { ComponentProps, ComponentType } from 'react';
import { SweepBar } from '../../../controlCenter/blocks/SweepBar';
import { chordKeys, whisperHotkeys, whisperNudgeLabels } from '../../labels';
import { Chord } from '../../parts/Chord';
import { WhisperText } from '../../parts/WhisperText';
import { replyHeading } from './replyHeading';

export interface WhisperAreaProps {
  whisper: WhisperState;
  /**
   * Counts from zero into whisper.replies.
   */
  viewIndex: number;
  onView(index: number): void;
}

/** The sheet of paper that shows one whisper at a time. */
export function WhisperArea({ whisper, viewIndex, onView }: WhisperAreaProps) {
  const { replies, listening } = whisper;
  // Undefined when the list is empty or the index lies past its end; the invitation is shown then.
  const reply = replies[viewIndex];
  // The scrolling box is keyed by the reply's id, so turning to another whisper mounts a new box
  // that starts at the top, while streaming into the same reply keeps the scroll position.
  return (
    <section aria-label="Answer" className="whisper-paper relative flex min-h-40 flex-col overflow-clip rounded-2xl">
      {reply ? (
        <>
          <div className="flex items-start gap-2 pt-2.5 pr-2.5 pl-4">
            <Heading reply={reply} recentSegments={listening.recentSegments} />
            {replies.length > 1 && <Pager count={replies.length} viewIndex={viewIndex} onView={onView} />}
            <PaperButton
              Icon={HideIcon}
              label="Hide this whisper"
              title="Hide (Esc)"
              onClick={() => sendAction({ type: 'dismissWhisperReply' })}
            />
          </div>
          <div key={reply.id} className="overflow-y-auto px-4 pt-1.5 pb-4 text-[17px] leading-[1.4]">
            <Answer reply={reply} />
          </div>
          {reply.isStreaming && <SweepBar />}
        </>
      ) : (
        <Invitation whisper={whisper} />
      )}
    </section>
  );
}

function Invitation({ whisper }: { whisper: WhisperState }) {
  return (
    <div className="m-auto px-6 text-center">
      <p className="text-balance text-[15px] leading-7">
        When they ask something, press <Chord keys={chordKeys(whisperHotkeys.answer)} tone="paper" /> or{' '}
        <strong className="whitespace-nowrap font-semibold text-whisper-answer">{whisperNudgeLabels.answer}</strong>.
      </p>
      <p className="mt-1 text-balance text-[13px] text-whisper-ink-soft">{describeAutoSuggest(whisper)}</p>
    </div>
  );
}

/**
 * Uses both the settings and the lens, since whether suggestions come can differ by kind of call.
 */
function describeAutoSuggest({ settings, lens }: WhisperState): string {
  return isAutoSuggestOn(settings, lens)
    ? 'Pavu also suggests an answer on her own when they ask you something.'
    : 'Auto-suggest is off for this kind of call.';
}

function Heading({ reply, recentSegments }: { reply: WhisperReply; recentSegments: CallSegment[] }) {
  // Null when the question matches the other side's latest line apart from case and punctuation:
  // "So, why us?" and "so why us" count as the same. The card then has a plain caption instead of
  // repeating the question.
  const heading = replyHeading(reply, recentSegments);
  if (!heading) {
    return (
      <p className="section-caption flex-1 text-whisper-answer leading-6">
        {reply.isSuggested ? 'Pavu suggests' : 'Say'}
      </p>
    );
  }
  // A suggested reply has to be recognisable in both forms: the caption above says so in words,
  // and here a pill stands beside the question.
  return (
    <>
      <p
        title={heading.text}
        className="wrap-anywhere mt-0.75 line-clamp-2 flex-1 text-[13px] text-whisper-ink-soft leading-[18px]"
      >
        <span className="font-semibold text-whisper-ink">{heading.label}:</span> {heading.text}
      </p>
      {reply.isSuggested && (
        <span className="mt-0.5 rounded-full bg-whisper-answer/10 px-2 font-semibold text-[11px] text-whisper-answer leading-5">
          Suggested
        </span>
      )}
    </>
  );
}

/**
 * The index counts from zero and the display from one: with three whispers and viewIndex 0 it
 * reads 1/3 and the left button is disabled. Disabling at both ends keeps onView within 0 to count
 * - 1.
 */
function Pager({ count, viewIndex, onView }: { count: number } & Omit<WhisperAreaProps, 'whisper'>) {
  return (
    <div className="flex items-center text-[12px] text-whisper-ink-soft tabular-nums">
      <PaperButton
        Icon={ChevronLeftIcon}
        label="Earlier whisper"
        disabled={viewIndex === 0}
        onClick={() => onView(viewIndex - 1)}
      />
      {viewIndex + 1}/{count}
      <PaperButton
        Icon={ChevronRightIcon}
        label="Later whisper"
        disabled={viewIndex === count - 1}
        onClick={() => onView(viewIndex + 1)}
      />
    </div>
  );
}

function Answer({ reply: { error, text, isStreaming } }: { reply: WhisperReply }) {
  // The error comes first, so text that had arrived before a failure is not shown with it.
  if (error) {
    return (
      <p role="alert" className="text-whisper-error text-[15px]">
        {error}
      </p>
    );
  }
  if (text) return <WhisperText text={text} tone="paper" isStreaming={isStreaming} />;
  // Reached with empty text: still streaming means that the first words are awaited, otherwise the
  // reply finished without any.
  return <p className="text-whisper-ink-soft">{isStreaming ? 'Thinking…' : 'No answer came for this one.'}</p>;
}

function PaperButton({
  Icon,
  label,
  ...buttonProps
}: ComponentProps<'button'> & { Icon: ComponentType<IconProps>; label: string }) {
  // The spread comes last so that a caller's props win over the defaults. The hide button thus
  // gets the tooltip "Hide (Esc)" and is still announced by its label; a className passed in would
  // replace the styling altogether.
  return (
    <button
      type="button"
      aria-label={label}
      title={label}
      className="grid size-6 shrink-0 place-items-center rounded-full text-whisper-ink-soft transition-colors enabled:hover:bg-whisper-ink/8 enabled:hover:text-whisper-ink disabled:opacity-35"
      {...buttonProps}
    >
      <Icon size={14} />
    </button>
  );
}
