/*
 * Shows one past session: a top bar with its facts, a delete button and a settings button, and
 * below it the write-up. The pane starts from the summary it is given and loads the detail by id,
 * so the heading and the sections with known content appear before the replies do. A failed or
 * empty load replaces the write-up with one line, while the top bar stays usable. Deleting and
 * opening the settings are reported to the parent, which decides what to show next.
 */
import { formatLocalISODate } from '@common/dates';
import { dayLabel } from '@common/dayLabels';
import type { WhisperSession, WhisperSessionDetail } from '@common/whisper/whisperSession';
import { whisperLensLabels } from '@common/whisper/whisperSettings';
import { GearIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { ConfirmDelete } from '../../controlCenter/blocks/ConfirmDelete';
import { IconButton } from '../../controlCenter/blocks/IconButton';
import { Notice } from '../../controlCenter/blocks/Notice';
import { PaneHeading } from '../../controlCenter/blocks/PaneHeading';
import type { DragHandle } from '../../controlCenter/dragHandle';
import { DetailTopBar } from '../../controlCenter/frame/DetailTopBar';
import { BulletList } from '../parts/BulletList';
import { WritingUp } from '../parts/notices';
import { Section } from '../parts/Section';
import { ReplyCard, TranscriptFold } from './sessionRecord';
import { sessionWhenLine } from './sessionWhenLine';
import { useWhisperSession } from './useWhisperSession';

/**
 * The keys are the two load states that end without a detail, so the state itself looks up its
 * line.
 */
const problemLines = { missing: 'This session is gone.', error: "Couldn't load this session." };

interface WhisperSessionPaneProps {
  summary: WhisperSession;
  dragHandle: DragHandle;
  onOpenSettings(): void;
  onDeleted(): void;
}

export function WhisperSessionPane({ summary, dragHandle, onOpenSettings, onDeleted }: WhisperSessionPaneProps) {
  // The status goes in as well, so that a session open during its write-up is fetched again when
  // that status changes.
  const load = useWhisperSession(summary.id, summary.status);
  // Null means still loading by the time WriteUp gets it, since the missing and error states take
  // the other branch.
  const detail = load.state === 'ready' ? load.detail : null;
  // A loaded detail wins over the summary from the list. When the list moves on from
  // 'summarizing', the old detail still counts until the second fetch answers, so the progress
  // card stays up for that short time.
  const session = detail ?? summary;
  const facts = [
    dayLabel(formatLocalISODate(session.startedAt)),
    sessionWhenLine(session),
    whisperLensLabels[session.lens],
  ];

  // Sends the action and leaves the session at once, without waiting for an answer. The order
  // matters little to the id, as it is read before the parent is told.
  function deleteSession() {
    sendAction({ type: 'deleteWhisperSession', sessionId: session.id });
    onDeleted();
  }

  return (
    <>
      <DetailTopBar dragHandle={dragHandle}>
        <PaneHeading subtitle={facts.join(' · ')}>
          <span className="truncate">{session.title}</span>
        </PaneHeading>
        <span title="Delete this session" className="flex">
          <ConfirmDelete label="Delete" armedLabel="Click again to delete" onConfirm={deleteSession} />
        </span>
        <IconButton label="Whisper settings" onClick={onOpenSettings}>
          <GearIcon size={14} />
        </IconButton>
      </DetailTopBar>
      {load.state === 'missing' || load.state === 'error' ? (
        <p className="m-auto text-[14px] text-pavu-text-secondary">{problemLines[load.state]}</p>
      ) : (
        <WriteUp session={session} detail={detail} />
      )}
    </>
  );
}

/**
 * Sections without content drop out, but "Whispers" is always there. Its count uses the loaded
 * replies and falls back to session.whisperCount before that, so a loaded empty list counts 0. The
 * same empty check covers both a null detail and zero replies, and the inner test tells "Loading…"
 * from "Nothing was asked this time."
 */
function WriteUp({ session, detail }: { session: WhisperSession; detail: WhisperSessionDetail | null }) {
  const { status, summary, questionsAsked, tasks, coaching } = session;
  return (
    <div className="flex min-h-0 flex-1 flex-col gap-6 overflow-y-auto px-7 pt-1 pb-7 text-[14px] leading-[21px] *:shrink-0">
      {status === 'summarizing' && <WritingUp hint="A short summary, what they asked, and anything you promised." />}
      {status === 'failed' && (
        <Notice tone="warning">
          <p className="font-semibold">Couldn't write up this session</p>
          <p className="text-pavu-text-secondary">The whispers below are kept.</p>
        </Notice>
      )}
      <ProseSection title="Summary" text={summary} />
      <ListSection title="They asked" items={questionsAsked} />
      <Section title="Whispers" count={detail?.replies.length ?? session.whisperCount}>
        {!detail?.replies.length && (
          <p className="text-pavu-text-tertiary">{detail ? 'Nothing was asked this time.' : 'Loading…'}</p>
        )}
        {detail?.replies.map((reply) => (
          <ReplyCard key={reply.id} reply={reply} startedAt={session.startedAt} />
        ))}
      </Section>
      <ListSection title="To do" items={tasks} />
      <ProseSection title="How it went" text={coaching} />
      {detail?.hasTranscript && <TranscriptFold detail={detail} />}
    </div>
  );
}

/**
 * Null and an empty string both leave out the whole section, so no heading stands above nothing.
 * Line breaks in the text are kept by whitespace-pre-line.
 */
function ProseSection({ title, text }: { title: string; text: string | null }) {
  if (!text) return null;
  return (
    <Section title={title}>
      <p className="select-text whitespace-pre-line">{text}</p>
    </Section>
  );
}

/**
 * Returns before the heading for an empty list, so a count of 0 is never shown here.
 */
function ListSection({ title, items }: { title: string; items: string[] }) {
  if (items.length === 0) return null;
  return (
    <Section title={title} count={items.length}>
      <BulletList items={items} />
    </Section>
  );
}
