/*
 * Renders one button that toggles between the newest words of the call and a short scrollable
 * history. Closed, latestWordsOf turns the listening state into a caption, a text and two style
 * flags, which LatestWords draws. Opened, RecentLines lists the finished segments instead.
 */
import type { CallListeningState, CallSegment } from '@common/whisper/callListening';
import { byPosition } from '@renderer/shared/byPosition';
import clsx from 'clsx';
import { useState } from 'react';

interface LiveLineProps {
  listening: CallListeningState;
  isPaused: boolean;
}

/** What is being said on the call; opened, the last few lines of it. */
export function LiveLine({ listening, isPaused }: LiveLineProps) {
  // Opening before anything has been said changes only aria-expanded: the latest words stay until
  // the first segment arrives, and then the history takes their place.
  const [isOpen, setIsOpen] = useState(false);
  const { recentSegments } = listening;
  return (
    <button
      type="button"
      aria-expanded={isOpen}
      onClick={() => setIsOpen(!isOpen)}
      className="flex min-h-19.5 flex-col justify-center gap-1 rounded-2xl border border-white/7 bg-white/4 px-4 py-2 text-left text-[14px] leading-5 transition-colors hover:bg-white/6"
    >
      {isOpen && recentSegments.length > 0 ? (
        <RecentLines segments={recentSegments} />
      ) : (
        <LatestWords listening={listening} isPaused={isPaused} />
      )}
    </button>
  );
}

function LatestWords({ listening, isPaused }: LiveLineProps) {
  const { caption, words, isTheirs, isSpeaking } = latestWordsOf(listening, isPaused);
  return (
    <>
      <span className={clsx('section-caption', isSpeaking ? 'text-whisper-blue' : 'text-pavu-text-tertiary')}>
        {caption}
      </span>
      {/* Words still being spoken overflow at the top, so that the newest stay in view. */}
      <span
        className={clsx(
          'wrap-anywhere',
          isSpeaking ? 'flex max-h-[2lh] items-end overflow-hidden' : 'line-clamp-2',
          !isTheirs && 'text-pavu-text-secondary',
        )}
      >
        <span className={clsx(isSpeaking && 'whisper-caret')}>{words}</span>
      </span>
    </>
  );
}

/**
 * The first match wins: their unfinished words, yours, the last finished segment, then a
 * placeholder. A flag left out is undefined and counts as false, so your own words get the
 * secondary colour.
 */
function latestWordsOf({ interim, recentSegments }: CallListeningState, isPaused: boolean) {
  // When both sides talk at once, the other side's words are shown.
  if (interim.them) return { caption: "They're saying", words: interim.them, isTheirs: true, isSpeaking: true };
  if (interim.you) return { caption: "You're saying", words: interim.you, isSpeaking: true };
  // Undefined while no segment exists, which leads to the placeholder below.
  const latest = recentSegments.at(-1);
  if (latest?.speaker === 'them') return { caption: 'They said', words: latest.text, isTheirs: true };
  if (latest) return { caption: 'You said', words: latest.text };
  return isPaused
    ? { caption: 'Paused', words: 'Nothing is being heard.' }
    : { caption: 'Listening', words: 'Both sides of the call, as they talk.' };
}

function RecentLines({ segments }: { segments: CallSegment[] }) {
  // The reversed column around a single child makes the scroll start at the bottom, with the lines
  // themselves still in spoken order. The last one keeps the full colour: of three segments, 0 and
  // 1 are dimmed and 2 is not.
  return (
    <span className="flex max-h-44 flex-col-reverse overflow-y-auto">
      <span className="grid grid-cols-[auto_1fr] items-baseline gap-x-3 gap-y-1.5 py-1">
        {byPosition(segments).map(([index, { speaker, text }]) => (
          <span key={index} className="contents">
            <span className={clsx('section-caption', speaker === 'them' ? 'text-pavu-lilac' : 'text-pavu-cyan')}>
              {speaker === 'them' ? 'Them' : 'You'}
            </span>
            <span className={clsx('wrap-anywhere', index < segments.length - 1 && 'text-pavu-text-secondary')}>
              {text}
            </span>
          </span>
        ))}
      </span>
    </span>
  );
}
