/*
 * Draws one task of the history as a row that folds open. The row keeps no state: isOpen comes
 * from the parent and a click on the header calls onToggle, so the parent decides what is open.
 * Closed, it shows the text, the time and the number of files; opened, it adds the file rows, the
 * summary with its links and bold text, and a follow-up button.
 */
import { type DeskFile, type DeskTask, isWatchCheck } from '@common/desk/deskTask';
import { firstLine } from '@common/text';
import { Button } from '@renderer/shared/controls/Button';
import { FileIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { Dot } from '../Dot';
import { FileRow } from './FileRow';
import { InlineMarkdown } from './InlineMarkdown';

interface JobRowProps {
  task: DeskTask;
  isOpen: boolean;
  onToggle(): void;
  onOpenFile(file: DeskFile): void;
  onFollowUp(): void;
}

/**
 * Falls back to the creation time when no finish time is recorded, so that the row has a time to
 * show even then.
 */
export function endTimeOf({ finishedAt, createdAt }: DeskTask): string {
  return finishedAt ?? createdAt;
}

export function JobRow({ task, isOpen, onToggle, onOpenFile, onFollowUp }: JobRowProps) {
  const { text, status, summary, files } = task;
  // A watch check carries a "watch" tag and, while closed, shows just the first line of its text.
  // Other tasks hand over the full text, and the styling cuts it at two lines until the row opens.
  const isCheck = isWatchCheck(task);

  return (
    <div className={clsx('rounded-xl transition-colors', isOpen ? 'bg-white/5' : 'hover:bg-white/4')}>
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={onToggle}
        className="flex w-full items-start gap-2.5 rounded-xl px-2 py-1.5 text-left -outline-offset-2"
      >
        <Dot tone={status === 'done' ? 'green' : 'red'} className="mt-[7px]" />
        <span className={clsx('min-w-0 flex-1', isOpen ? 'whitespace-pre-line' : 'line-clamp-2')}>
          {isCheck && (
            <span className="mr-1.5 rounded-md bg-pavu-cyan/12 px-1.5 py-px font-medium text-[10.5px] text-pavu-cyan">
              watch
            </span>
          )}
          {isCheck && !isOpen ? firstLine(text) : text}
        </span>
        <span className="flex shrink-0 flex-col items-end text-[11px] text-pavu-text-tertiary tabular-nums">
          {new Date(endTimeOf(task)).toLocaleTimeString([], { hour: '2-digit', minute: '2-digit' })}
          {files.length > 0 && (
            <span className="flex items-center gap-0.5">
              <FileIcon size={11} />
              {files.length}
            </span>
          )}
        </span>
      </button>
      {isOpen && (
        <div className="space-y-2 pr-2 pb-3 pl-6">
          {files.map((file) => (
            <div key={file.id} className="rounded-xl border border-pavu-border bg-black/20">
              <FileRow file={file} onOpen={() => onOpenFile(file)} />
            </div>
          ))}
          {summary && (
            <p className="select-text whitespace-pre-line text-[12.5px] text-pavu-text-secondary">
              <InlineMarkdown text={summary} />
            </p>
          )}
          <Button variant="secondary" size="sm" onClick={onFollowUp}>
            Follow up on this
          </Button>
        </div>
      )}
    </div>
  );
}
