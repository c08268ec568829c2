/*
 * The pieces that chat lines are built from: the spark's row with its avatar, its text, the user's
 * bubble and the notice box. They hold no state and don't know the conversation, so the caller
 * decides whether a name, a time or a label appears.
 */
import type { AgentSummary } from '@common/sparks/agentsState';
import { roleTextColor } from '@common/sparks/sparkIdentity';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { SparkAvatar } from '../avatar/SparkAvatar';
import { formatAgo } from '../formatters';
import { statusTones } from '../statusLooks';

/**
 * Keeps the line breaks of a message, lets long paths and addresses wrap inside the column, and
 * makes the text selectable.
 */
const plainTextClassName = 'wrap-anywhere select-text whitespace-pre-wrap';

interface SparkLineProps {
  summary: AgentSummary;
  /**
   * Left out for live work and for steps without a message. It is drawn beside the name, so a row
   * without a name shows no time either.
   */
  createdAt?: number;
  isNameShown: boolean;
  children: ReactNode;
}

/**
 * The avatar is drawn even when the name is hidden, which keeps the text of consecutive rows in
 * one column.
 */
export function SparkLine({ summary: { id, status, role }, createdAt, isNameShown, children }: SparkLineProps) {
  return (
    <div className="flex gap-3">
      <SparkAvatar agentId={id} status={status} size={26} />
      <div className="min-w-0 flex-1 pt-0.5">
        {isNameShown && (
          <p className="mb-0.5 flex gap-2 text-[12px] leading-5">
            <span className="truncate font-semibold" style={{ color: roleTextColor(id, statusTones[status]) }}>
              {role}
            </span>
            {createdAt !== undefined && <span className="text-pavu-text-tertiary">{formatAgo(createdAt)}</span>}
          </p>
        )}
        {children}
      </div>
    </div>
  );
}

export function SparkText({ children }: { children: ReactNode }) {
  return <p className={clsx(plainTextClassName, 'text-[14px] text-pavu-text-primary/92 leading-[1.6]')}>{children}</p>;
}

/**
 * The history labels the task "You asked"; messages and answers within the thread go without a
 * label.
 */
export function UserBubble({ label, children }: { label?: string; children: ReactNode }) {
  return (
    <div className="flex flex-col items-end gap-1">
      {label && <span className="pr-1 text-[11px] text-pavu-text-tertiary">{label}</span>}
      <p
        className={clsx(
          plainTextClassName,
          'max-w-[82%] rounded-2xl rounded-br-md bg-pavu-indigo/20 px-3.5 py-2 text-[13px] leading-5 inset-ring inset-ring-pavu-periwinkle/14',
        )}
      >
        {children}
      </p>
    </div>
  );
}

/**
 * The keys are the tones that NoticeLine accepts, and neutral applies when the caller gives none.
 */
const noticeClassNames = {
  error: 'border-pavu-danger/22 bg-pavu-danger/8 text-pavu-danger',
  warning: 'border-pavu-warning/22 bg-pavu-warning/8 text-pavu-warning',
  neutral: 'border-white/8 bg-white/3 text-pavu-text-secondary',
};

/**
 * The left margin lines the box up with the spark's text: 9.5 spacing units are 38px, the 26px
 * avatar plus the 12px gap in SparkLine. A change to either size has to be matched here.
 */
export function NoticeLine({ text, tone = 'neutral' }: { text: string; tone?: keyof typeof noticeClassNames }) {
  return (
    <p
      className={clsx(
        plainTextClassName,
        'ml-9.5 self-start rounded-xl border px-3 py-1.5 text-[12px] leading-[18px]',
        noticeClassNames[tone],
      )}
    >
      {text}
    </p>
  );
}
