/*
 * Keeps the draft of a job and hands it over through `onSend`, while the follow-up, the problem
 * line and the field's ref belong to the parent. Enter and the round button both submit the form,
 * so `send` is the one way out. The draft is cleared only when `onSend` resolves to true, so a job
 * that was not taken can be changed and sent again.
 */
import type { DeskTask } from '@common/desk/deskTask';
import { CloseIcon, SendIcon } from '@renderer/shared/icons';
import { type RefObject, type SubmitEvent, useState } from 'react';
import { IconButton } from '../controlCenter/blocks/IconButton';
import { sheetWidth } from './sheets/Sheet';

interface ComposerProps {
  fieldRef: RefObject<HTMLInputElement | null>;
  followUp: DeskTask | null;
  problem: string | null;
  /**
   * Moves the composer left by half of `sheetWidth`, which puts a centred box in the middle of the
   * room to the left of a sheet that wide.
   */
  isBesideSheet: boolean;
  /** Gives whether the Desk took the job. */
  onSend(text: string): Promise<boolean>;
  onDropFollowUp(): void;
}

export function Composer({ fieldRef, followUp, problem, isBesideSheet, onSend, onDropFollowUp }: ComposerProps) {
  const [text, setText] = useState('');
  const [isSending, setIsSending] = useState(false);
  // Spaces alone trim to nothing and keep the button disabled, and a send still under way holds
  // back a second one.
  const canSend = text.trim() !== '' && !isSending;

  async function send(event: SubmitEvent): Promise<void> {
    // Without this the browser would submit the form itself and load a new page.
    event.preventDefault();
    // Checked here as well, so that the rule does not rest on the disabled button alone.
    if (!canSend) return;
    setIsSending(true);
    if (await onSend(text.trim())) setText('');
    // Reached for true and false alike. A rejected `onSend` would skip it and leave the button
    // disabled, so a failure has to come back as false.
    setIsSending(false);
  }

  return (
    <div
      className="pointer-events-none absolute inset-x-0 bottom-4 mx-auto flex w-110 flex-col items-center gap-1.5 duration-300 *:pointer-events-auto motion-safe:transition-[translate]"
      style={{ translate: isBesideSheet ? -sheetWidth / 2 : 0 }}
    >
      {problem && (
        <p role="alert" className="overlay-glass wrap-anywhere rounded-xl px-3 py-1 text-[12px] text-pavu-danger">
          {problem}
        </p>
      )}
      {followUp && (
        <div className="overlay-glass flex max-w-80 items-center gap-2 rounded-full py-1 pr-1 pl-3 text-[12px]">
          <span className="shrink-0 font-medium text-pavu-periwinkle">Following up on</span>
          <span className="truncate">{followUp.text}</span>
          <IconButton label="Not a follow-up" className="size-5" onClick={onDropFollowUp}>
            <CloseIcon size={8} />
          </IconButton>
        </div>
      )}
      <form
        onSubmit={send}
        className="flex h-11 w-full items-center gap-2 rounded-full border border-white/12 bg-pavu-void/80 pr-1.5 pl-4.5 shadow-pavu-float transition-colors focus-within:border-pavu-periwinkle/70"
      >
        <input
          ref={fieldRef}
          aria-label="A job for your Desk"
          placeholder={followUp ? 'What next on that task…' : 'Give your Desk something to do…'}
          value={text}
          onChange={({ target }) => setText(target.value)}
          className="h-full min-w-0 flex-1 select-text outline-none"
        />
        <button
          type="submit"
          aria-label="Give it to the Desk"
          disabled={!canSend}
          className="grid size-8 place-items-center rounded-full transition enabled:bg-pavu-gradient enabled:hover:brightness-110 disabled:bg-white/6 disabled:text-pavu-text-tertiary"
        >
          <SendIcon />
        </button>
      </form>
    </div>
  );
}
