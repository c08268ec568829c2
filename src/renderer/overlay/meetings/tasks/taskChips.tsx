/*
 * Draws the chips under a task's title: when it is due, when its reminder comes and where it came
 * from. The first two can change the task, and do so through updateTask with just the field
 * concerned; the last can only open a meeting. Reminder and source vanish when they have nothing
 * to say, while the due date stays, since it is also the way to add one.
 */
import { daysFromToday } from '@common/dayLabels';
import type { Task, TaskSource } from '@common/meetings/task';
import { BellIcon, CalendarIcon, CloseIcon, NotesIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { updateTask } from '../store/edits';
import { DueDatePicker } from './DueDatePicker';
import { dueChipLabel, reminderLabel } from './taskDates';

const chipClassName =
  'inline-flex h-5 shrink-0 items-center gap-1 rounded-md px-1.5 font-medium text-[11px] outline-offset-1 transition';

/**
 * A source without an entry gets no chip. That includes 'meeting' when the task has no meeting id
 * to open.
 */
const taskSourceLabels: Partial<Record<TaskSource, string>> = { voice: 'Voice', brief: 'Brief', spark: 'Spark' };

export function DueDateChip({ task }: { task: Task }) {
  const { id, dueDate } = task;
  return (
    <DueDatePicker
      value={dueDate}
      align="left"
      onChange={(picked) => updateTask(id, { dueDate: picked })}
      button={(toggle) => (
        <button type="button" className={clsx(chipClassName, 'hover:brightness-125', dueToneOf(task))} {...toggle}>
          <CalendarIcon size={11} />
          {dueDate ? dueChipLabel(dueDate) : 'Add date'}
        </button>
      )}
    />
  );
}

/**
 * Without a date the chip shows on hovering the row, on focus, or while aria-expanded is true, so
 * it doesn't vanish when the pointer leaves the row for the open picker.
 */
function dueToneOf({ dueDate, status }: Task): string {
  if (!dueDate) {
    return 'bg-white/4 text-pavu-text-tertiary opacity-0 focus:opacity-100 group-hover/task:opacity-100 aria-expanded:opacity-100';
  }
  // For an open task, yesterday gives -1 and red, today 0 and cyan, tomorrow 1 and gray. A done
  // task is gray even if it was late.
  const days = daysFromToday(dueDate);
  if (status === 'done' || days > 0) return 'bg-white/7 text-pavu-text-secondary';
  return days < 0 ? 'bg-pavu-danger/13 text-pavu-danger' : 'bg-pavu-cyan/12 text-pavu-cyan';
}

/**
 * A reminder that has fired stays as a struck-through record, without the button to clear it.
 * Before that the button has no width until hover or keyboard focus, but it is still rendered, so
 * Tab can reach it.
 */
export function ReminderChip({ task: { id, remindAt, reminderFiredAt } }: { task: Task }) {
  if (!remindAt) return null;
  return (
    <span
      title={reminderFiredAt ? 'Reminded' : 'Pavu will remind you'}
      className={clsx(
        chipClassName,
        'group/reminder',
        reminderFiredAt ? 'bg-white/4 text-pavu-text-tertiary line-through' : 'bg-pavu-violet/18 text-pavu-lilac',
      )}
    >
      <BellIcon size={11} />
      {reminderLabel(remindAt)}
      {!reminderFiredAt && (
        <button
          type="button"
          aria-label="Clear reminder"
          onClick={() => updateTask(id, { remindAt: null })}
          className="-ml-1 flex h-full w-0 items-center justify-end overflow-hidden rounded-sm hover:text-white focus-visible:w-4 group-hover/reminder:w-4"
        >
          <CloseIcon size={11} />
        </button>
      )}
    </span>
  );
}

/** Where the task came from; a meeting can be opened from here. */
export function SourceChip({ task, onOpenMeeting }: { task: Task; onOpenMeeting(meetingId: string): void }) {
  const { source, meetingId, meetingTitle } = task;
  const outlined = clsx(chipClassName, 'text-pavu-text-tertiary inset-ring inset-ring-white/9');
  if (source !== 'meeting' || !meetingId) {
    const tag = taskSourceLabels[source];
    return tag ? <span className={outlined}>{tag}</span> : null;
  }
  return (
    <button
      type="button"
      title={meetingTitle ?? undefined}
      onClick={() => onOpenMeeting(meetingId)}
      className={clsx(outlined, 'max-w-[220px] hover:bg-white/6 hover:text-pavu-text-primary')}
    >
      <NotesIcon size={11} />
      <span className="truncate">From {meetingTitle ?? 'a meeting'}</span>
    </button>
  );
}
