/*
 * Draws tasks as rows that are edited in place. A tick, a new title or a removal goes out through
 * updateTask or removeTask, and nothing in the row is changed by hand: it shows the result once a
 * changed task comes down again as a prop. The same status drives the tick box and the look of the
 * title, so the two can't disagree.
 */
import type { Task } from '@common/meetings/task';
import { CheckIcon, CloseIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { InlineField } from '../parts/InlineField';
import { isDeletable, removeTask, updateTask } from '../store/edits';
import { DueDateChip, ReminderChip, SourceChip } from './taskChips';

interface TaskListProps {
  /**
   * Drawn in the order given. The ids serve as row keys, so they must be unique within one list.
   */
  tasks: Task[];
  /** Without it the rows don't say where they came from, as under a meeting's own notes. */
  onOpenMeeting?(meetingId: string): void;
}

export function TaskList({ tasks, onOpenMeeting }: TaskListProps) {
  return (
    <ul className="-mx-2.5">
      {tasks.map((task) => (
        <TaskRow key={task.id} task={task} onOpenMeeting={onOpenMeeting} />
      ))}
    </ul>
  );
}

/**
 * The `group/task` name on the item is what the remove button and an undated due chip respond to:
 * hovering anywhere on the row reveals both. Without that name they would stay hidden from the
 * mouse, and only focus would show them.
 */
function TaskRow({ task, onOpenMeeting }: { task: Task } & Pick<TaskListProps, 'onOpenMeeting'>) {
  return (
    <li className="group/task flex items-start gap-3 rounded-xl px-2.5 py-2 transition-colors hover:bg-white/4">
      <TaskCheckbox task={task} />
      <div className="flex min-w-0 flex-1 flex-col items-start gap-1">
        <EditableTitle task={task} />
        <div className="flex max-w-full flex-wrap items-center gap-1.5">
          {/* Invisible until it is wanted, a chip without a date would leave a gap before the others. */}
          <div className={clsx(!task.dueDate && 'order-last')}>
            <DueDateChip task={task} />
          </div>
          <ReminderChip task={task} />
          {onOpenMeeting && <SourceChip task={task} onOpenMeeting={onOpenMeeting} />}
          {task.notes && <span className="min-w-0 truncate text-[11.5px] text-pavu-text-tertiary">{task.notes}</span>}
        </div>
      </div>
      <button
        type="button"
        aria-label="Remove task"
        title={isDeletable(task) ? 'Delete' : 'Dismiss'}
        onClick={() => removeTask(task)}
        className="grid size-6 shrink-0 place-items-center rounded-full text-pavu-text-tertiary opacity-0 transition hover:bg-pavu-danger/15 hover:text-pavu-danger focus:opacity-100 group-hover/task:opacity-100"
      >
        <CloseIcon />
      </button>
    </li>
  );
}

/**
 * The input is stripped of its native look, and the tick is drawn over it with pointer events off,
 * so a click on the tick still reaches the input. Any status but 'done' counts as unticked.
 */
function TaskCheckbox({ task: { id, status } }: { task: Task }) {
  const isDone = status === 'done';
  return (
    <span className="relative mt-px grid size-[18px] shrink-0 place-items-center">
      <input
        type="checkbox"
        checked={isDone}
        aria-label={isDone ? 'Mark as not done' : 'Mark as done'}
        onChange={() => updateTask(id, { status: isDone ? 'open' : 'done' })}
        className={clsx(
          'absolute inset-0 cursor-pointer appearance-none rounded-md transition-colors',
          isDone ? 'bg-pavu-gradient' : 'border-[1.5px] border-white/30 hover:border-pavu-periwinkle',
        )}
      />
      {isDone && <CheckIcon className="pointer-events-none relative text-white" />}
    </span>
  );
}

/**
 * The field edits the bare title, so the "Waiting on" prefix can't end up in the saved text. The
 * prefix gives up its amber once the task is done, and takes the muted color of the struck-through
 * title.
 */
function EditableTitle({ task: { id, title, status, isMine, ownerLabel } }: { task: Task }) {
  const isDone = status === 'done';
  return (
    <InlineField
      value={title}
      label="Task title"
      className="w-full text-[13.5px] leading-5"
      onCommit={(edited) => updateTask(id, { title: edited })}
    >
      {(edit) => (
        <button
          type="button"
          title="Click to edit"
          onClick={edit}
          className={clsx(
            'wrap-anywhere cursor-text! rounded-sm text-left text-[13.5px] leading-5',
            isDone && 'text-pavu-text-tertiary line-through',
          )}
        >
          {!isMine && (
            <span className={clsx('font-semibold', !isDone && 'text-pavu-amber')}>
              Waiting on {ownerLabel ?? 'someone'}:{' '}
            </span>
          )}
          {title}
        </button>
      )}
    </InlineField>
  );
}
