import { TextButton } from '@renderer/shared/controls/TextButton';
import { type KeyboardEvent, useId, useState } from 'react';

/** While its year is being typed, a date field passes through the years 2, 20 and 202. */
const wholeDatePattern = /^[1-9]\d{3}-\d{2}-\d{2}$/;

/**
 * The field holds a whole date after every digit typed over an old one and every turn of the calendar's page, on the
 * way to the date that is meant. So it waits for Enter or "Set".
 */
export function DateField({ value, onPick }: { value: string | null; onPick(dateKey: string): void }) {
  const fieldId = useId();
  const [wholeDraft, setWholeDraft] = useState<string | null>(null);

  function pickOnEnter(event: KeyboardEvent) {
    if (event.key !== 'Enter') return;
    // It would also submit a form around the picker.
    event.preventDefault();
    if (wholeDraft) onPick(wholeDraft);
  }

  return (
    <div className="px-2.5 pt-1.5 pb-2">
      <div className="flex h-4 items-center justify-between text-[11px] text-pavu-text-tertiary">
        <label htmlFor={fieldId}>Pick a date</label>
        {wholeDraft && (
          <TextButton onClick={() => onPick(wholeDraft)}>
            <span className="text-pavu-cyan">Set</span>
          </TextButton>
        )}
      </div>
      <input
        id={fieldId}
        type="date"
        max="9999-12-31"
        defaultValue={value ?? ''}
        onChange={({ target }) => setWholeDraft(wholeDatePattern.test(target.value) ? target.value : null)}
        onKeyDown={pickOnEnter}
        className="text-field mt-1 w-full"
      />
    </div>
  );
}
