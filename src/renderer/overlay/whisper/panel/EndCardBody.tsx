/*
 * Shows the write-up of a finished Whisper session: its title, length and count, the summary, the
 * questions asked, the tasks and any coaching, above buttons to open it in the control center or
 * dismiss it. Each part depends on its own field of the session, so the card fills in as the
 * write-up arrives. Leaving the card goes through the dismiss action, because it holds no open
 * state of its own.
 */
import { formatMeetingDuration } from '@common/dayLabels';
import type { WhisperSession } from '@common/whisper/whisperSession';
import { Button } from '@renderer/shared/controls/Button';
import { ChevronRightIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { openControlCenterAt } from '../../controlCenter/pendingRoute';
import { lensAndCount } from '../labels';
import { BulletList } from '../parts/BulletList';
import { ErrorLine, WritingUp } from '../parts/notices';
import { Section } from '../parts/Section';

const dismiss = () => sendAction({ type: 'dismissWhisperEndCard' });

export function EndCardBody({ session }: { session: WhisperSession }) {
  const { id, title, durationSeconds, lens, whisperCount, status, summary, questionsAsked, tasks, coaching } = session;

  // The control center is asked for by session id, and the card is dismissed straight after
  // without waiting for a result.
  function openInWhisper() {
    openControlCenterAt({ view: 'whisper', sessionId: id });
    dismiss();
  }

  // Status and content are tested separately, so a failed write-up shows its error line alongside
  // whatever lists the session has. Coaching needs both the interview lens and some text.
  return (
    <>
      <div className="relative flex flex-col gap-4 overflow-y-auto px-4 pb-4 text-[14px] leading-5 *:shrink-0">
        <div className="px-1">
          <p className="section-caption text-whisper-blue">Write-up</p>
          <h3 className="wrap-anywhere mt-1 font-semibold text-[20px] leading-6.5 tracking-tight">{title}</h3>
          <p className="mt-1 text-[13px] text-pavu-text-secondary">
            {formatMeetingDuration(durationSeconds)} · {lensAndCount(lens, whisperCount)}
          </p>
        </div>
        {status === 'summarizing' && <WritingUp />}
        {summary && (
          <p className="whisper-paper select-text whitespace-pre-line rounded-2xl px-4 py-3.5 text-[15px] leading-[22px]">
            {summary}
          </p>
        )}
        <div className="flex flex-col gap-4 px-1 empty:hidden">
          {status === 'failed' && <ErrorLine>Couldn't write this one up. The whispers are kept.</ErrorLine>}
          <EndCardList title="They asked" items={questionsAsked} isCollapsible />
          <EndCardList title="To do" items={tasks} />
          {lens === 'interview' && coaching && (
            <Section title="How it went">
              <p className="select-text text-pavu-text-secondary">{coaching}</p>
            </Section>
          )}
        </div>
      </div>
      <div className="relative flex gap-2 px-4 pb-4">
        <Button className="flex-1" onClick={openInWhisper}>
          Open in Whisper
        </Button>
        <Button variant="ghost" onClick={dismiss}>
          Dismiss
        </Button>
      </div>
    </>
  );
}

function EndCardList({ title, items, isCollapsible }: { title: string; items: string[]; isCollapsible?: boolean }) {
  // Returning null leaves no element behind, so when the error, lists and coaching are all absent
  // the wrapper is empty and its empty:hidden class removes it from the layout.
  if (items.length === 0) return null;
  if (!isCollapsible) {
    return (
      <Section title={title}>
        <BulletList items={items} />
      </Section>
    );
  }
  // A native details element keeps the open state, so no React state is needed; the count stays
  // visible while the list is folded.
  return (
    <details className="group">
      <summary className="section-caption flex w-fit cursor-pointer items-center gap-2 rounded-sm text-pavu-text-tertiary hover:text-pavu-text-primary">
        {title}
        <span className="text-pavu-text-secondary">{items.length}</span>
        <ChevronRightIcon size={13} className="group-open:rotate-90 motion-safe:transition" />
      </summary>
      <BulletList items={items} className="mt-2" />
    </details>
  );
}
