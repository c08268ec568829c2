/*
 * Offers the transcript behind a button that folds it out below the notes. Opening mounts an inner
 * component, which loads the segments through a store hook. The segments are then merged into
 * lines of one voice each, and every line is given its speaker's label from the meeting. Loading,
 * failure and an empty transcript each get a line of text instead.
 */
import { formatClock } from '@common/dates';
import type { MeetingDetail } from '@common/meetings/meeting';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { bringIntoView } from '@renderer/shared/dom/scrolling';
import { ChevronIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useState } from 'react';
import { Notice } from '../../controlCenter/blocks/Notice';
import { useMeetingTranscript } from '../store/meetingsHooks';
import { mergeTranscript, speakerLabel } from './speakers';

/** The transcript is the largest part of a meeting, so it is fetched only while it is unfolded. */
export function MeetingTranscriptFold({ meeting }: { meeting: MeetingDetail }) {
  // Starts folded. Hooks can't be called conditionally, so the fetching hook sits in Transcript,
  // and mounting that component is what defers the load.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <section aria-label="Transcript" className="flex flex-col gap-2.5 border-white/6 border-t pt-4">
      <TextButton
        aria-expanded={isOpen}
        className="flex items-center gap-1.5 self-start"
        onClick={() => setIsOpen(!isOpen)}
      >
        <ChevronIcon isOpen={isOpen} />
        {isOpen ? 'Hide transcript' : 'View transcript'}
      </TextButton>
      {isOpen && <Transcript meeting={meeting} />}
    </section>
  );
}

function Transcript({ meeting: { id, speakers } }: { meeting: MeetingDetail }) {
  // An error is shown even if segments are present.
  const { value: segments, status, error } = useMeetingTranscript(id);
  if (status === 'error') return <Notice tone="warning">{error || "Couldn't load the transcript."}</Notice>;
  // Covers two cases: an undefined value is still loading, while an empty array is an answer and
  // means that no speech was found.
  if (!segments?.length) {
    const line = segments ? "Nothing was said, or it couldn't be made out." : 'Loading the transcript…';
    return <p className="text-[13px] text-pavu-text-tertiary">{line}</p>;
  }

  // The imported ref function keeps its identity between renders, so React calls it when the list
  // is mounted and not on each render. An inline function would be called again every time.
  return (
    <ol
      ref={bringIntoView}
      className="grid max-h-90 select-text scroll-mb-6 grid-cols-[auto_1fr] gap-x-3.5 gap-y-2 overflow-y-auto rounded-2xl border border-white/6 bg-black/20 px-4 py-3.5 text-[13px] leading-5"
    >
      {mergeTranscript(segments).map(({ speakerId, startSeconds, text }) => {
        // Labels are looked up at render time and aren't stored in the lines, so a renamed speaker
        // shows up without another fetch. The user becomes "You", and an id with no matching
        // speaker is shown as it is.
        const { label, isUser } = speakerLabel(speakers, speakerId);
        // Lines carry no id of their own, and the start time alone isn't enough: two voices may
        // both begin at second 5. Speaker and text tell them apart.
        return (
          <li key={`${startSeconds} ${speakerId} ${text}`} className="col-span-2 grid grid-cols-subgrid">
            <span className="text-right text-[11.5px] text-pavu-text-tertiary tabular-nums">
              {formatClock(startSeconds)}
            </span>
            <p className="wrap-anywhere text-pavu-text-secondary">
              <b className={clsx('font-semibold', isUser ? 'text-pavu-cyan' : 'text-pavu-text-primary')}>{label}:</b>{' '}
              {text}
            </p>
          </li>
        );
      })}
    </ol>
  );
}
