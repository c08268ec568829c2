/*
 * Lists the tasks it is given as cards, each with its status, its text and the actions that fit
 * that status. The sheet takes `tasks` and `onClose` for itself and hands the remaining props on
 * to every card unchanged. It keeps no state: a card finds its approval by task id and reports
 * presses to the callbacks, so a card changes only when new props arrive.
 */
import type { DeskApproval } from '@common/desk/deskApproval';
import type { DeskTask } from '@common/desk/deskTask';
import { Button } from '@renderer/shared/controls/Button';
import clsx from 'clsx';
import { labelOf, planLine, stopLabel } from '../taskWords';
import { EmptyLine, Sheet, SheetBody, SheetHeader, SheetHeading } from './Sheet';

interface CardProps {
  approvals: DeskApproval[];
  isDeskOnline: boolean;
  onStop(task: DeskTask): void;
  onFollowUp(task: DeskTask): void;
  onOpenApproval(approvalId: string): void;
}

export function OnDeskSheet({ tasks, onClose, ...cardProps }: CardProps & { tasks: DeskTask[]; onClose(): void }) {
  // One is spelled out; any other number is a numeral, so an empty list reads "0 tasks" above the
  // empty line.
  const count = tasks.length === 1 ? 'One task' : `${tasks.length} tasks`;
  return (
    <Sheet label="On the desk">
      <SheetHeader onClose={onClose}>
        <SheetHeading subline={`${count}, worked on side by side`}>On the desk</SheetHeading>
      </SheetHeader>
      <SheetBody className="space-y-2.5">
        {tasks.length === 0 && <EmptyLine>Nothing on the desk right now.</EmptyLine>}
        {tasks.map((task) => (
          <TaskCard key={task.id} task={task} {...cardProps} />
        ))}
      </SheetBody>
    </Sheet>
  );
}

function TaskCard({
  task,
  approvals,
  isDeskOnline,
  onStop,
  onFollowUp,
  onOpenApproval,
}: CardProps & { task: DeskTask }) {
  // Takes the first approval that names this task. If a task has two, the card offers one button,
  // and the second approval takes its place once the first has left the list.
  const approval = approvals.find(({ taskId }) => taskId === task.id);
  const needsUser = task.status === 'needs_you';
  // A queued task shows when it starts in place of its plan line and has no "Follow up"; the stop
  // button stays in every status, with its wording left to `stopLabel`.
  const isQueued = task.status === 'queued';
  const starts = isDeskOnline ? 'Starting now' : 'When the Desk wakes';

  return (
    <article
      className={clsx(
        'rounded-2xl border px-3.5 py-3',
        needsUser ? 'border-pavu-amber/30 bg-pavu-amber/8' : 'border-pavu-border bg-white/3',
      )}
    >
      <div className="flex justify-between gap-3 text-[11px] text-pavu-text-tertiary">
        <span className={clsx('shrink-0 font-semibold uppercase tracking-[0.12em]', needsUser && 'text-pavu-amber')}>
          {labelOf(task)}
        </span>
        <span className="text-right">{isQueued ? starts : planLine(task)}</span>
      </div>
      <p className="mt-0.5 select-text whitespace-pre-line">{task.text}</p>
      <div className="mt-2.5 flex items-center gap-1.5">
        {approval && (
          <Button variant="caution" size="sm" className="min-w-0" onClick={() => onOpenApproval(approval.id)}>
            <span className="truncate">Look: {approval.title}</span>
          </Button>
        )}
        {!isQueued && (
          <Button variant="secondary" size="sm" onClick={() => onFollowUp(task)}>
            Follow up
          </Button>
        )}
        <button
          type="button"
          onClick={() => onStop(task)}
          className="-mr-1.5 ml-auto h-7 shrink-0 rounded-full px-2.5 font-semibold text-[12px] text-pavu-danger transition-colors hover:bg-pavu-danger/12"
        >
          {stopLabel(task)}
        </button>
      </div>
    </article>
  );
}
