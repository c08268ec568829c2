/*
 * A one-line form for typing a question to Pavu during a session. The trimmed draft decides
 * whether it can be sent, and a draft over the limit stays in the field with a note on how much to
 * cut.
 */
import { maximumWhisperAskLength } from '@common/actions/whisperAction';
import { countOf } from '@common/text';
import { SendIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { type SubmitEvent, useState } from 'react';
import { ErrorLine } from '../../parts/notices';
import { borrowKeyboard } from './useKeyboardLoan';

export function AskRow({ isOn }: { isOn: boolean }) {
  const [draft, setDraft] = useState('');
  const text = draft.trim();
  // Negative or zero means it fits; 3 over the limit shows "3 characters too long".
  const excessLength = text.length - maximumWhisperAskLength;
  const canSend = isOn && text !== '' && excessLength <= 0;

  function submit(event: SubmitEvent) {
    // Comes before the check so that a refused draft does not trigger the browser's own form
    // submission either, which would reload the page.
    event.preventDefault();
    if (!canSend) return;
    sendAction({ type: 'whisperAsk', text });
    setDraft('');
  }

  return (
    <form onSubmit={submit} className="relative flex flex-col gap-1.5">
      <input
        aria-label="Ask Pavu quietly"
        aria-invalid={excessLength > 0}
        placeholder="Ask quietly…"
        value={draft}
        disabled={!isOn}
        onPointerDown={borrowKeyboard}
        onChange={({ target }) => setDraft(target.value)}
        className="h-10 text-field pr-11 pl-3.5 text-[14px] disabled:opacity-55"
      />
      <button
        type="submit"
        aria-label="Send"
        disabled={!canSend}
        className="absolute top-1.5 right-1.5 grid size-7 place-items-center rounded-lg bg-white/6 text-pavu-text-tertiary transition enabled:bg-pavu-gradient enabled:text-white"
      >
        <SendIcon size={14} />
      </button>
      {excessLength > 0 && (
        <ErrorLine>{countOf(excessLength, 'character')} too long to ask. Shorten it, or put it in Prep.</ErrorLine>
      )}
    </form>
  );
}
