/*
 * Offers what can be done with a whole place: send it a task, let it rest, relight it or delete
 * it. Dark and lit places get different actions, and both lead to the same confirmation before
 * deletion. Calls go through the sheet's store, whose boolean answers decide what the footer does
 * next. While the store is busy, buttons that would start another call are disabled.
 */
import type { Place } from '@common/places/place';
import { Button } from '@renderer/shared/controls/Button';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { SendIcon, TrashIcon } from '@renderer/shared/icons';
import { type SyntheticEvent, useRef, useState } from 'react';
import type { PlaceSheetStore } from './placeSheetStore';

interface FooterProps {
  place: Place;
  sheet: PlaceSheetStore;
  isBusy: boolean;
}

export function SheetFooter({ onDeleted, ...footer }: FooterProps & { onDeleted(): void }) {
  const { place, sheet, isBusy } = footer;
  const [isConfirmingDelete, setIsConfirmingDelete] = useState(false);
  // React sets this to null when the footer unmounts, which is how `deletePlace` learns that the
  // sheet has gone.
  const footerRef = useRef<HTMLElement>(null);
  // The two are separate component types, so a switch between dark and lit mounts the other
  // afresh, and a task typed but not sent is lost with `LitActions`.
  const Actions = place.isDark ? DarkActions : LitActions;

  // After a failed deletion the confirmation closes and the actions return. If the sheet has gone
  // meanwhile, the else branch runs too, but setting state has no effect any more.
  async function deletePlace(): Promise<void> {
    const isDeleted = await sheet.deletePlace();
    // The user may have opened another place meanwhile, which should stay open.
    if (isDeleted && footerRef.current) onDeleted();
    else setIsConfirmingDelete(false);
  }

  return (
    <footer ref={footerRef} className="border-white/7 border-t px-5 pt-3.5 pb-3">
      {isConfirmingDelete && (
        <div className="grid grid-cols-2 gap-2.5 pb-1">
          <p role="alert" className="wrap-anywhere col-span-2 text-pavu-text-secondary">
            Delete <strong className="font-semibold text-pavu-text-primary">{place.name}</strong> with its lists, docs,
            loops and trail? This can’t be undone.
          </p>
          <Button variant="secondary" autoFocus onClick={() => setIsConfirmingDelete(false)}>
            Keep it
          </Button>
          <Button variant="danger" disabled={isBusy} onClick={deletePlace}>
            Delete place
          </Button>
        </div>
      )}
      {/* Only hidden, so that a task half written is still there after "Keep it". */}
      <div hidden={isConfirmingDelete}>
        <Actions {...footer} onDelete={() => setIsConfirmingDelete(true)} />
      </div>
    </footer>
  );
}

type ActionsProps = FooterProps & { onDelete(): void };

function DarkActions({ sheet, isBusy, onDelete }: ActionsProps) {
  return (
    <div className="flex flex-col gap-2">
      <Button disabled={isBusy} onClick={() => sheet.setDark(false)}>
        Relight this place
      </Button>
      <TextButton className="flex items-center gap-1 self-end" onClick={onDelete}>
        <TrashIcon size={12} />
        Delete place
      </TextButton>
    </div>
  );
}

/**
 * Keeps the draft and the outcome of the last send in its own state. It stays mounted while the
 * confirmation is shown, which is why both survive "Keep it".
 */
function LitActions({ place, sheet, isBusy, onDelete }: ActionsProps) {
  const [task, setTask] = useState('');
  // Typing does not reset it: "Sent" stays until a later send fails.
  const [hasSent, setHasSent] = useState(false);
  // A task of spaces alone counts as empty.
  const canSend = task.trim() !== '' && !isBusy;
  const prompt = `Ask Pavu to work on ${place.name}…`;

  async function send(event: SyntheticEvent): Promise<void> {
    // Without this the browser would submit the form itself and load the page again.
    event.preventDefault();
    if (!canSend) return;
    const isSent = await sheet.sendSpark(task.trim());
    setHasSent(isSent);
    // The field is cleared only on success, so a task that failed to send can be tried again
    // without retyping.
    if (isSent) setTask('');
  }

  return (
    <>
      <form className="flex gap-2" onSubmit={send}>
        <input
          className="text-field flex-1 text-ellipsis"
          aria-label={prompt}
          placeholder={prompt}
          value={task}
          onChange={({ target }) => setTask(target.value)}
        />
        <Button type="submit" aria-label="Send" disabled={!canSend} className="w-9 px-0!">
          <SendIcon size={15} />
        </Button>
      </form>
      <div className="mt-2 flex items-center gap-3">
        <p role="status" className="min-w-0 flex-1 text-[11px] text-pavu-text-tertiary leading-4">
          {hasSent ? 'Sent. A spark is working on it here.' : 'A spark works on it here.'}
        </p>
        <TextButton disabled={isBusy} onClick={() => sheet.setDark(true)}>
          Let it rest
        </TextButton>
        <TextButton
          title="Delete place"
          aria-label="Delete place"
          className="flex items-center gap-1"
          disabled={isBusy}
          onClick={onDelete}
        >
          <TrashIcon size={12} />
          Delete
        </TextButton>
      </div>
    </>
  );
}
