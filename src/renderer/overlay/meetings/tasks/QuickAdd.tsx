/*
 * Takes a title and a date and hands them to addTask without waiting for the result. Refusals come
 * back through the store's refusedTasks: the oldest fills the field when it is empty, and the next
 * one is named below until its turn. A task that was put back stays in the store until the field
 * is emptied, which sending does too.
 */
import { maximumTaskTitleLength } from '@common/meetings/task';
import { truncate } from '@common/text';
import { Button } from '@renderer/shared/controls/Button';
import { CalendarIcon, PlusIcon } from '@renderer/shared/icons';
import { type ReactNode, type SyntheticEvent, useState } from 'react';
import { addTask, forgetRefusedTask } from '../store/edits';
import { type RefusedTask, useMeetingsStore } from '../store/meetingsStore';
import { DueDatePicker } from './DueDatePicker';
import { dueChipLabel } from './taskDates';

const quotedTitleLength = 60;

/** The field is free for the next task at once. One that could not be added comes back as soon as it is empty. */
export function QuickAdd({ defaultDueDate }: { defaultDueDate: string | null }) {
  const [text, setText] = useState('');
  // Until the user picks one, the date follows the default, which moves on at midnight.
  const [pickedDate, setPickedDate] = useState<string | null>();
  // Undefined means not picked, and null means picked as no date. So "Clear date" holds even
  // against a default of today, which ?? would bring back.
  const dueDate = pickedDate === undefined ? defaultDueDate : pickedDate;
  const title = text.trim();
  const isTooLong = title.length > maximumTaskTitleLength;
  const canAdd = title !== '' && !isTooLong;
  const refusedTasks = useMeetingsStore((cache) => cache.refusedTasks);
  /** The refused task that was put back. It stays in the store, for the next field, until it is sent or wiped. */
  const [returned, setReturned] = useState<RefusedTask>();
  // With A and B refused, A is put back and B waits here. Once A is sent or wiped, B takes the
  // empty field.
  const waiting = refusedTasks.find((task) => task !== returned);

  // Setting state while rendering makes React render again at once, before the empty field is
  // shown. It doesn't loop, as the title put back isn't empty and the returned task no longer
  // counts as waiting.
  if (waiting && text === '') {
    setReturned(waiting);
    setText(waiting.title);
    setPickedDate(waiting.dueDate);
  }

  function changeText(typed: string) {
    setText(typed);
    if (typed !== '' || !returned) return;
    // The store must lose the task too, or it would be found waiting again and refill the field.
    forgetRefusedTask(returned);
    setReturned(undefined);
  }

  function add(event: SyntheticEvent) {
    event.preventDefault();
    if (!canAdd) return;
    void addTask(title, dueDate);
    // Going through changeText also forgets a returned task, so a second refusal is queued without
    // the old one beside it.
    changeText('');
  }

  return (
    <form onSubmit={add}>
      <div className="flex h-11 items-center gap-2 rounded-2xl border border-pavu-border bg-black/25 pr-2 pl-3.5 transition-colors has-[>input:focus]:border-pavu-periwinkle/70">
        <PlusIcon size={15} className="text-pavu-text-tertiary" />
        <input
          aria-label="Add a task"
          aria-invalid={isTooLong}
          placeholder="Add a task…"
          value={text}
          onChange={({ target }) => changeText(target.value)}
          className="h-full min-w-0 flex-1 select-text text-[13.5px] outline-none"
        />
        <DueDatePicker
          value={dueDate}
          align="right"
          onChange={setPickedDate}
          button={(toggle) => (
            <Button variant="ghost" size="sm" className="gap-1.5! font-medium!" {...toggle}>
              <CalendarIcon />
              {dueDate ? dueChipLabel(dueDate) : 'Date'}
            </Button>
          )}
        />
        <Button type="submit" size="sm" disabled={!canAdd}>
          Add
        </Button>
      </div>
      {isTooLong && <Problem>That's too long for a task. Shorten it to add it.</Problem>}
      {returned && (
        <Problem>
          {returned.isInDoubt ? 'May not have been added' : 'Not added'}: {returned.error}
        </Problem>
      )}
      {waiting && (
        <Problem>
          "{truncate(waiting.title, quotedTitleLength)}" {waiting.isInDoubt ? 'may not have been' : 'was not'} added:{' '}
          {waiting.error}
        </Problem>
      )}
    </form>
  );
}

/**
 * The alert role has screen readers speak the text as it appears.
 */
function Problem({ children }: { children: ReactNode }) {
  return (
    <p role="alert" className="wrap-anywhere mt-1.5 px-3.5 text-[12px] text-pavu-warning">
      {children}
    </p>
  );
}
