/*
 * Offers a due date in a popover: today, tomorrow, the next Monday, a date typed by hand, or none.
 * Each choice calls onChange with a date key or null, and the picker passes that on and closes the
 * panel. The caller owns the value and supplies the button.
 */
import { formatLocalISODate, monthAndDay } from '@common/dates';
import { addDays, fromDateKey } from '@common/dayLabels';
import clsx from 'clsx';
import type { ComponentProps } from 'react';
import { Popover, popoverItemClassName } from '../parts/Popover';
import { DateField } from './DateField';
import { nextMonday, shortWeekday } from './taskDates';

const pickerWidth = 210;

interface DueDatePickerProps extends Pick<ComponentProps<typeof Popover>, 'button' | 'align'> {
  value: string | null;
  onChange(dueDate: string | null): void;
}

export function DueDatePicker({ value, onChange, ...popover }: DueDatePickerProps) {
  return (
    <Popover width={pickerWidth} {...popover}>
      {(close) => (
        <DateChoices
          value={value}
          onChange={(dueDate) => {
            onChange(dueDate);
            // Besides closing the panel, this gives the focus back to the button.
            close();
          }}
        />
      )}
    </Popover>
  );
}

function DateChoices({ value, onChange }: Pick<DueDatePickerProps, 'value' | 'onChange'>) {
  // Read when the choices render. They mount anew each time the popover opens, so a midnight that
  // passes while it is closed does not leave old dates behind.
  const today = formatLocalISODate();
  const tomorrow = addDays(today, 1);
  const monday = nextMonday(today);
  const mondayHint = fromDateKey(monday).toLocaleDateString([], monthAndDay);

  return (
    <>
      <PickerItem label="Today" hint={shortWeekday(today)} onClick={() => onChange(today)} />
      <PickerItem label="Tomorrow" hint={shortWeekday(tomorrow)} onClick={() => onChange(tomorrow)} />
      <PickerItem label="Next week" hint={mondayHint} onClick={() => onChange(monday)} />
      <DateField value={value} onPick={onChange} />
      {value && (
        <div className="border-white/8 border-t pt-1.5">
          <PickerItem label="Clear date" tone="danger" onClick={() => onChange(null)} />
        </div>
      )}
    </>
  );
}

interface PickerItemProps {
  label: string;
  hint?: string;
  tone?: 'danger';
  onClick(): void;
}

/**
 * The explicit button type matters: QuickAdd puts the picker inside its form, where a plain button
 * would submit.
 */
function PickerItem({ label, hint, tone, onClick }: PickerItemProps) {
  return (
    <button
      type="button"
      onClick={onClick}
      className={clsx(popoverItemClassName, tone === 'danger' && 'text-pavu-text-secondary hover:text-pavu-danger')}
    >
      {label}
      {hint && <span className="ml-auto text-[11.5px] text-pavu-text-tertiary">{hint}</span>}
    </button>
  );
}
