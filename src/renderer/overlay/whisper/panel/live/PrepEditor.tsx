/*
 * Edits the prep notes in a local draft and sends them as an action when they differ from what was
 * last sent. The keyboard is borrowed while the editor is mounted and returned after the last
 * flush. Notes that change elsewhere are taken over only while the field is not focused.
 */
import type { WhisperState } from '@common/whisper/whisperState';
import { useTimeout } from '@renderer/shared/hooks/useTimeout';
import { CalendarIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { borrowKeyboard, returnKeyboard } from './useKeyboardLoan';

const prepDebounceMs = 400;

/** The notes that go with every ask. They are sent at a pause in the typing, on leaving the field and on closing. */
export function PrepEditor({ whisper: { prep, armedEvent } }: { whisper: WhisperState }) {
  const [draft, setDraft] = useState(prep);
  // The text that the app is known to have; flush compares against it, so the timer, the blur and
  // the unmount do not send the same notes twice.
  const lastSentRef = useRef(prep);
  const fieldRef = useRef<HTMLTextAreaElement>(null);

  function flush(text: string) {
    if (text === lastSentRef.current) return;
    lastSentRef.current = text;
    sendAction({ type: 'setWhisperPrep', text });
  }
  // Lets the cleanup below, created once at mount, send the draft as it stands at unmount and not
  // the one from the first render.
  const flushDraft = useEffectEvent(() => flush(draft));

  useEffect(() => {
    borrowKeyboard();
    fieldRef.current?.focus();
    return () => {
      flushDraft();
      returnKeyboard();
    };
  }, []);

  useTimeout(draft, prepDebounceMs, () => flush(draft));

  useEffect(() => {
    // A late state update must not overwrite newer typing: if "ab" comes back while the field
    // already reads "abc", the draft stays "abc".
    if (document.activeElement === fieldRef.current) return;
    // Noted as sent, so that adopting these notes does not send them straight back.
    lastSentRef.current = prep;
    setDraft(prep);
  }, [prep]);

  return (
    <div className="flex flex-col gap-2">
      {armedEvent && (
        <p className="flex items-center gap-2 px-1 text-[12px] text-pavu-text-secondary">
          <CalendarIcon />
          <span className="truncate">
            <span className="font-semibold text-pavu-text-primary">{armedEvent.title}</span>
            {armedEvent.attendees.length > 0 && ` · ${armedEvent.attendees.join(', ')}`}
          </span>
        </p>
      )}
      <textarea
        ref={fieldRef}
        rows={4}
        aria-label="Prep notes"
        placeholder="Paste the job description, the brief, names…"
        value={draft}
        onPointerDown={borrowKeyboard}
        onChange={({ target }) => setDraft(target.value)}
        onBlur={() => flush(draft)}
        className="h-auto resize-none text-field px-3.5 py-2.5 leading-[19px]"
      />
    </div>
  );
}
