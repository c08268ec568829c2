/*
 * Deletes all memory after the user has typed a confirming word. The card switches between a
 * button and the confirmation form, and the form calls back to run the deletion. The outcome is
 * kept in the card, not the form, so it can still be shown after success has closed the form.
 * Cloud use changes the description; the call made is the same.
 */
import { isUsingCloudMemory } from '@common/memory/cloudMemory';
import { useCompanionState } from '@renderer/shared/companionStore';
import { Button } from '@renderer/shared/controls/Button';
import { takeFocus } from '@renderer/shared/dom/focus';
import { type SubmitEvent, useState } from 'react';
import { DataCard, type Outcome } from './DataCard';

/**
 * Used for the instruction, the placeholder and the check, so the three cannot drift apart.
 */
const confirmationWord = 'DELETE';
const cloudDescription =
  'Permanently deletes everything Pavu remembers from Pavu Cloud and from this Mac, including the change log. Other devices lose it too. This can’t be undone.';
const localDescription =
  'Permanently deletes everything Pavu remembers on this Mac, including the change log. This can’t be undone.';

export function DeleteCard() {
  const isInCloud = useCompanionState(isUsingCloudMemory);
  const [isConfirming, setIsConfirming] = useState(false);
  const [outcome, setOutcome] = useState<Outcome | null>(null);

  function openConfirmation(): void {
    // Drops the result of an earlier run, which would otherwise stand under the new form.
    setOutcome(null);
    setIsConfirming(true);
  }

  async function deleteEverything(): Promise<void> {
    const { isCleared, message } = await pavu.clearAllMemory();
    setOutcome({ isSuccess: isCleared, text: isCleared ? 'All memory deleted.' : message });
    // A refused deletion keeps the form open with its message below, and the typed word stays for
    // another try. Success brings the first button back.
    setIsConfirming(!isCleared);
  }

  return (
    <DataCard
      title="Delete all memory"
      description={isInCloud ? cloudDescription : localDescription}
      isDangerous
      outcome={outcome}
    >
      {isConfirming ? (
        <Confirmation onConfirm={deleteEverything} onCancel={() => setIsConfirming(false)} />
      ) : (
        <Button variant="secondary" onClick={openConfirmation}>
          <span className="text-pavu-danger">Delete all memory…</span>
        </Button>
      )}
    </DataCard>
  );
}

function Confirmation({ onConfirm, onCancel }: { onConfirm(): Promise<void>; onCancel(): void }) {
  const [typed, setTyped] = useState('');
  const [isDeleting, setIsDeleting] = useState(false);
  // The match is exact: 'delete' or 'DELETE' with a space after it leaves the button disabled.
  // Being in progress also blocks it, so one deletion cannot be started twice.
  const canDelete = typed === confirmationWord && !isDeleting;

  function submit(event: SubmitEvent): void {
    // Without this the browser would submit the form itself and reload the page.
    event.preventDefault();
    // Submitting has its own check and does not lean on the button's disabled look.
    if (!canDelete) return;
    setIsDeleting(true);
    // Frees the form when the call ends, which matters if it stays open after a refusal; on
    // success it is already being taken away.
    void onConfirm().finally(() => setIsDeleting(false));
  }

  return (
    <form onSubmit={submit} className="flex items-end gap-2">
      <label className="flex flex-col gap-2 text-pavu-text-secondary">
        <span>
          Type <strong className="text-pavu-text-primary">{confirmationWord}</strong> to confirm.
        </span>
        <input
          ref={takeFocus}
          placeholder={confirmationWord}
          spellCheck={false}
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
          className="h-9 w-44 rounded-xl border border-pavu-border bg-white/4 px-3 text-pavu-text-primary outline-none transition focus:border-pavu-danger"
        />
      </label>
      <Button type="submit" variant="danger" disabled={!canDelete}>
        {isDeleting ? 'Deleting…' : 'Delete everything'}
      </Button>
      <Button variant="ghost" disabled={isDeleting} onClick={onCancel}>
        Cancel
      </Button>
    </form>
  );
}
