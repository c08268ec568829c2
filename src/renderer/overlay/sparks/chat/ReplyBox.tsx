/*
 * A growing text field with a send button, used for answers and for follow-ups. It keeps no text
 * itself: the parent's draft supplies the text, its setter and whether sending is held. Enter and
 * the button both end in send, which passes the trimmed text on and then empties the draft.
 */
import { Button } from '@renderer/shared/controls/Button';
import { isEnter } from '@renderer/shared/dom/inputEvents';
import { useAutoFocus } from '@renderer/shared/hooks/useAutoFocus';
import clsx from 'clsx';
import type { KeyboardEvent } from 'react';

/**
 * The keys are the tones that ReplyBox accepts, so an entry added here widens the tone prop as
 * well.
 */
const borderClassNames = {
  default: 'border-white/12 has-[textarea:focus]:border-pavu-periwinkle/70',
  needs: 'border-pavu-warning/35 has-[textarea:focus]:border-pavu-warning/75',
};

/** What the user is writing to a spark. One draft serves both of the chat's boxes, which take each other's place. */
export interface ReplyDraft {
  text: string;
  /** The spark would drop a message now, so the text stays and nothing is sent. */
  isHeld: boolean;
  setText(text: string): void;
}

interface ReplyBoxProps {
  draft: ReplyDraft;
  placeholder: string;
  buttonLabel: string;
  tone?: keyof typeof borderClassNames;
  autoFocus?: boolean;
  onSend(text: string): void;
}

export function ReplyBox({
  draft,
  placeholder,
  buttonLabel,
  tone = 'default',
  autoFocus = false,
  onSend,
}: ReplyBoxProps) {
  const { text, isHeld, setText } = draft;
  const fieldRef = useAutoFocus(autoFocus);
  const canSend = !isHeld && text.trim() !== '';

  function send() {
    // The disabled button doesn't cover the Enter key, which calls send directly. Returning here
    // also keeps the text of a held draft.
    if (!canSend) return;
    onSend(text.trim());
    setText('');
  }

  function sendOnEnter(event: KeyboardEvent) {
    // Shift+Enter goes through to the textarea and starts a new line.
    if (!isEnter(event) || event.shiftKey) return;
    // Runs even when send then refuses, so Enter on a held or blank draft doesn't add a line
    // break.
    event.preventDefault();
    send();
  }

  return (
    <div
      className={clsx(
        'flex items-end gap-2 rounded-[21px] border bg-black/28 py-1.5 pr-1.5 pl-4 transition-colors duration-200',
        borderClassNames[tone],
      )}
    >
      <textarea
        ref={fieldRef}
        rows={1}
        aria-label={placeholder}
        placeholder={placeholder}
        value={text}
        onChange={({ target }) => setText(target.value)}
        onKeyDown={sendOnEnter}
        className="field-sizing-content max-h-24 min-w-0 flex-1 select-text resize-none py-1 text-[13px] leading-5 outline-none placeholder:truncate"
      />
      <Button size="sm" disabled={!canSend} onClick={send}>
        {buttonLabel}
      </Button>
    </div>
  );
}
