/*
 * The cards that can lead a chat: a question that waits for an answer, the result of a finished
 * spark, and the reason why one stopped. Conversation chooses among them by the status and the
 * outline, which also supplies their texts. An answer goes back through the parent's onAnswer,
 * while StopCard sends its resume action itself.
 */
import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentSummary } from '@common/sparks/agentsState';
import { roleTextColor } from '@common/sparks/sparkIdentity';
import { Button } from '@renderer/shared/controls/Button';
import { CheckIcon, PlayIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { SparkAvatar } from '../avatar/SparkAvatar';
import { pickMainArtifact } from '../files/artifactKinds';
import { FileChips } from '../files/FileChips';
import { MainFileCard } from '../files/MainFileCard';
import type { FileActions } from '../files/useFileActions';
import { formatAgo } from '../formatters';
import { stopExplanation } from './chatOutline';
import { ReplyBox, type ReplyDraft } from './ReplyBox';

/**
 * Shared by the question and the result, so that both stand out at 16px against the 14px of the
 * spark's text in the thread.
 */
const leadTextClassName = 'wrap-anywhere select-text whitespace-pre-wrap text-[16px] leading-[25px]';

interface QuestionCardProps {
  summary: AgentSummary;
  question: string;
  /**
   * Belongs to the parent, so text begun in the box at the bottom is still there when this card
   * replaces it.
   */
  draft: ReplyDraft;
  /**
   * Passed on as autoFocus, so a question that opens in an inactive chat doesn't ask for the
   * keyboard focus.
   */
  isActive: boolean;
  onAnswer(text: string): void;
}

/**
 * The parent keys this card by the question's id, so a new question mounts a new card and reply
 * field instead of reusing the old one.
 */
export function QuestionCard({
  summary: { id, role, status },
  question,
  draft,
  isActive,
  onAnswer,
}: QuestionCardProps) {
  return (
    <section className="space-y-3 rounded-2xl border border-pavu-warning/30 bg-linear-to-b from-pavu-amber/14 to-pavu-amber/5 p-4">
      <h2 className="flex items-center gap-2.5 text-[12.5px] text-pavu-ember/80">
        <SparkAvatar agentId={id} status={status} size={24} />
        <span>
          <span className="font-semibold" style={{ color: roleTextColor(id, 'needs') }}>
            {role}
          </span>
          {' · I need your answer to keep going'}
        </span>
      </h2>
      <p className={leadTextClassName}>{question}</p>
      <ReplyBox
        draft={draft}
        placeholder="Type your answer…"
        buttonLabel="Reply"
        tone="needs"
        autoFocus={isActive}
        onSend={onAnswer}
      />
    </section>
  );
}

interface ResultSectionProps {
  detail: AgentDetail;
  /**
   * Undefined when the timeline of a finished spark has no summary; a main file can then still
   * carry the section.
   */
  text: string | undefined;
  files: FileActions;
}

export function ResultSection({ detail: { summary, artifacts }, text, files }: ResultSectionProps) {
  const mainFile = pickMainArtifact(artifacts);
  // Compares by identity, so pickMainArtifact has to return an element of this very array, or the
  // main file would be listed twice. With no main file, all artifacts count as others.
  const otherFiles = artifacts.filter((file) => file !== mainFile);
  // Without a text or a main file the whole section is left out, heading included.
  if (!text && !mainFile) return null;

  return (
    <section className="space-y-3.5">
      <div className="space-y-1.5">
        <h2 className="flex items-center gap-1.5 font-semibold text-[12.5px] text-pavu-success">
          <CheckIcon size={13} /> Here's what I found
          <span className="font-normal text-pavu-text-tertiary">· finished {formatAgo(summary.updatedAt)}</span>
        </h2>
        {text && <p className={leadTextClassName}>{text}</p>}
      </div>
      {mainFile && <MainFileCard file={mainFile} actions={files} />}
      {otherFiles.length > 0 && (
        <div>
          <PaneSectionLabel className="mb-2">I also made</PaneSectionLabel>
          <FileChips files={otherFiles} actions={files} />
        </div>
      )}
    </section>
  );
}

interface StopCardProps {
  summary: AgentSummary;
  reason: string;
  /**
   * The parent passes hasBrain, so without one the card still gives the reason but its button is
   * disabled.
   */
  canResume: boolean;
}

export function StopCard({ summary: { id, status }, reason, canResume }: StopCardProps) {
  const hasFailed = status === 'failed';
  return (
    <section
      className={clsx(
        'flex items-center gap-5 rounded-2xl border px-4 py-3.5',
        hasFailed ? 'border-pavu-danger/22 bg-pavu-danger/7' : 'border-white/10 bg-white/4',
      )}
    >
      <div className="min-w-0 flex-1">
        <h2 className="font-semibold text-[14px] leading-5">
          {hasFailed ? 'I hit a problem' : 'I was stopped partway'}
        </h2>
        <p className="wrap-anywhere mt-0.5 select-text text-[12.5px] text-pavu-text-secondary leading-[19px]">
          {stopExplanation(reason)}
        </p>
      </div>
      <Button size="sm" disabled={!canResume} onClick={() => sendAction({ type: 'resumeAgent', agentId: id })}>
        <PlayIcon size={10} className="fill-current" /> Resume
      </Button>
    </section>
  );
}
