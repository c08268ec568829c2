/*
 * Draws the record inside a session's write-up: one card for each reply and a transcript that
 * folds open. Both show times counted from the start of the session, not the time of day, through
 * the shared TimeInto. The fold's open state lives in the component and is lost when it unmounts;
 * everything else comes from the props.
 */
import { formatClock } from '@common/dates';
import { secondMs } from '@common/durations';
import type { WhisperReply, WhisperReplySource, WhisperSessionDetail } from '@common/whisper/whisperSession';
import { byPosition } from '@renderer/shared/byPosition';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { ChevronRightIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { useState } from 'react';
import { whisperNudgeLabels } from '../labels';
import { ErrorLine } from '../parts/notices';
import { WhisperText } from '../parts/WhisperText';

/**
 * Null means the reply gets no badge. The Record type asks for an entry for every source, so
 * adding a source without deciding on its label fails the type check.
 */
const replySourceLabels: Record<WhisperReplySource, string | null> = {
  hotkey: 'Hotkey',
  pill: null,
  typed: 'Asked',
  voice: 'Said',
  auto: 'Suggested',
};

/**
 * An error takes the place of the answer, even if the reply also has text. The prompt is cut to
 * one line, and its title attribute gives the full wording on hover.
 */
export function ReplyCard({ reply, startedAt }: { reply: WhisperReply; startedAt: number }) {
  const { askedAt, prompt, nudge, source, isSuggested, text, error } = reply;
  // A nudge says more than the way it was sent, so its label wins: a reply with a nudge and source
  // 'hotkey' shows the nudge's label, not "Hotkey". Without a nudge, 'typed' gives "Asked" and
  // 'pill' gives no badge. The colour is a separate matter and follows isSuggested.
  const badge = nudge ? whisperNudgeLabels[nudge] : replySourceLabels[source];
  return (
    <article className="rounded-2xl border border-white/7 bg-white/3.5 px-4 py-3">
      <div className="mb-1.5 flex items-center gap-2.5 text-[12px]">
        <TimeInto at={askedAt} startedAt={startedAt} />
        <span title={prompt} className="flex-1 truncate text-pavu-text-secondary">
          {prompt}
        </span>
        {badge && (
          <span
            className={clsx(
              'shrink-0 rounded-full px-2 font-medium text-[11px] leading-5',
              isSuggested ? 'bg-pavu-cyan/12 text-pavu-cyan' : 'bg-white/7 text-pavu-text-secondary',
            )}
          >
            {badge}
          </span>
        )}
      </div>
      {error ? <ErrorLine>{error}</ErrorLine> : <WhisperText text={text} className="text-pavu-text-primary/80" />}
    </article>
  );
}

/**
 * WriteUp mounts this when the detail has a transcript, yet the list itself may be empty, which
 * gets a line of its own. Any speaker other than 'you' is labelled "Them:". Lines are keyed by
 * their position, as they carry no id here.
 */
export function TranscriptFold({ detail: { transcript, startedAt } }: { detail: WhisperSessionDetail }) {
  // Closed at first, and the lines are not rendered until it opens, so a long transcript costs
  // nothing for those who don't read it.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <section>
      <TextButton aria-expanded={isOpen} className="flex items-center gap-1.5" onClick={() => setIsOpen(!isOpen)}>
        <ChevronRightIcon size={13} className={clsx('motion-safe:transition', isOpen && 'rotate-90')} />
        {isOpen ? 'Hide transcript' : 'View transcript'}
      </TextButton>
      {isOpen && (
        <div className="mt-2 flex max-h-90 select-text flex-col gap-1.5 overflow-y-auto rounded-2xl border border-white/7 bg-black/20 px-4 py-3 text-[13px] leading-5">
          {transcript.length === 0 && "Nothing was said, or it couldn't be made out."}
          {byPosition(transcript).map(([index, { at, speaker, text }]) => (
            <p key={index} className="flex items-baseline gap-2.5">
              <TimeInto at={at} startedAt={startedAt} />
              <span className="wrap-anywhere">
                <span className={clsx('font-semibold', speaker === 'you' && 'text-pavu-cyan')}>
                  {speaker === 'you' ? 'You:' : 'Them:'}
                </span>{' '}
                <span className="text-pavu-text-secondary">{text}</span>
              </span>
            </p>
          ))}
        </div>
      )}
    </section>
  );
}

function TimeInto({ at, startedAt }: { at: number; startedAt: number }) {
  return (
    <span className="shrink-0 text-[12px] text-pavu-text-tertiary tabular-nums">
      {formatClock((at - startedAt) / secondMs)}
    </span>
  );
}
