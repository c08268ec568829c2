import { Button } from '@renderer/shared/controls/Button';
import { type FocusEvent, type SubmitEvent, useState } from 'react';

/** Shows the Desk's address, except while the user is writing another. */
export function AddressBar({ url, onSent }: { url: string | null; onSent(): void }) {
  const [draft, setDraft] = useState<string | null>(null);
  const address = draft ?? url ?? '';

  function navigate(event: SubmitEvent): void {
    event.preventDefault();
    if (!address.trim()) return;
    pavu.sendDeskLiveInput({ type: 'navigate', url: address.trim() });
    onSent();
  }

  // The step from the field to "Go" must not drop what was typed.
  function dropDraft({ currentTarget, relatedTarget }: FocusEvent): void {
    if (!currentTarget.contains(relatedTarget)) setDraft(null);
  }

  return (
    <form onSubmit={navigate} onBlur={dropDraft} className="flex gap-2">
      <input
        aria-label="Address"
        placeholder="Address"
        spellCheck={false}
        value={address}
        onFocus={() => setDraft(address)}
        onChange={({ target }) => setDraft(target.value)}
        className="text-field flex-1"
      />
      <Button type="submit" variant="secondary">
        Go
      </Button>
    </form>
  );
}
