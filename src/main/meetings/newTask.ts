import { formatLocalISODate } from '@common/dates';
import { maximumTaskTitleLength, type NewTask } from '@common/meetings/task';
import { truncate } from '@common/text';

export type TaskRequest = Partial<NewTask> & { title: string };

/** A task with a reminder and no date is due on the day of its reminder. A title that has to be cut goes whole into the notes. */
export function newTaskOf({ title, dueDate, notes, remindAt, source }: TaskRequest): NewTask {
  const wholeTitle = title.trim();
  const isCut = wholeTitle.length > maximumTaskTitleLength;
  return {
    title: truncate(wholeTitle, maximumTaskTitleLength),
    dueDate: dueDate ?? (remindAt ? formatLocalISODate(Date.parse(remindAt)) : null),
    notes: isCut ? [wholeTitle, notes].filter(Boolean).join('\n\n') : (notes ?? null),
    remindAt: remindAt ?? null,
    source: source ?? 'manual',
  };
}
