/*
 * Shows an amber message with one action beside it. The alert role has screen readers announce it
 * when it appears, and long text is cut after three lines.
 */
import { TextButton } from '@renderer/shared/controls/TextButton';
import type { ReactNode } from 'react';

interface MemoryNoticeProps {
  actionLabel: string;
  onAction(): void;
  children: ReactNode;
}

export function MemoryNotice({ actionLabel, onAction, children }: MemoryNoticeProps) {
  return (
    <div className="mx-6 mt-3 flex shrink-0 items-center gap-3 rounded-xl bg-pavu-amber/10 px-4 py-2">
      <p role="alert" className="line-clamp-3 flex-1 text-[12.5px] wrap-anywhere text-pavu-amber">
        {children}
      </p>
      <TextButton onClick={onAction}>{actionLabel}</TextButton>
    </div>
  );
}
