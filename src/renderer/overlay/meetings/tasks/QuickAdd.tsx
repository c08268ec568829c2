import { isShortText } from '@common/fieldSchemas';
import { Button } from '@renderer/shared/controls/Button';
import { CalendarIcon, PlusIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { type SyntheticEvent, useState } from 'react';
import { DueDatePicker } from './DueDatePicker';
import { dueChipLabel } from './taskDates';

export function QuickAdd({ defaultDueDate }: { defaultDueDate: string | null }) {
  const [text, setText] = useState('');
  // Until the user picks one, the date follows the default, which moves on at midnight.
  const [pickedDate, setPickedDate] = useState<string | null>();
  const dueDate = pickedDate === undefined ? defaultDueDate : pickedDate;
  const title = text.trim();
  const canAdd = isShortText(title);
  const isTooLong = title !== '' && !canAdd;

  function add(event: SyntheticEvent) {
    event.preventDefault();
    if (!canAdd) return;
    sendAction({ type: 'addTask', title, dueDate });
    setText('');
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
          onChange={({ target }) => setText(target.value)}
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
      {isTooLong && (
        <p role="alert" className="mt-1.5 px-3.5 text-[12px] text-pavu-warning">
          That's too long for a task. Shorten it to add it.
        </p>
      )}
    </form>
  );
}
