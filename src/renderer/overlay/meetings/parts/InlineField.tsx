import { maximumShortTextLength } from '@common/fieldSchemas';
import { takeFocus } from '@renderer/shared/dom/focus';
import { PencilIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { type KeyboardEvent, type ReactNode, useRef, useState } from 'react';
import { flushSync } from 'react-dom';

interface InlineFieldProps {
  value: string;
  /** What the field starts with, if not the value. */
  draft?: string;
  label: string;
  placeholder?: string;
  className: string;
  /** Given a trimmed text that is neither empty nor the value. */
  onCommit(text: string): void;
  /** What stands there at rest. */
  children(edit: () => void): ReactNode;
}

/** A text that is edited in place: Enter or leaving the field commits, and Escape abandons. */
export function InlineField({
  value,
  draft = value,
  label,
  placeholder,
  className,
  onCommit,
  children,
}: InlineFieldProps) {
  const [isEditing, setIsEditing] = useState(false);
  const holderRef = useRef<HTMLSpanElement>(null);

  function commit(typed: string) {
    const text = typed.trim();
    setIsEditing(false);
    if (text && text !== value) onCommit(text);
  }

  function handleKey(event: KeyboardEvent<HTMLInputElement>) {
    const { key, currentTarget: field } = event;
    if ((key !== 'Enter' && key !== 'Escape') || event.nativeEvent.isComposing) return;
    // Escape would go on to close the whole box, and Enter to press the button that takes the focus back.
    event.stopPropagation();
    event.preventDefault();
    if (key === 'Escape') field.value = '';
    flushSync(() => field.blur());
    holderRef.current?.querySelector('button')?.focus();
  }

  return (
    <span ref={holderRef} className="contents">
      {isEditing ? (
        <input
          ref={takeFocus}
          aria-label={label}
          placeholder={placeholder}
          defaultValue={draft}
          maxLength={maximumShortTextLength}
          onKeyDown={handleKey}
          onBlur={({ target }) => commit(target.value)}
          className={clsx(
            '-mx-1.5 min-w-0 select-text rounded-md bg-black/30 px-1.5 outline outline-pavu-periwinkle/70 outline-offset-0',
            className,
          )}
        />
      ) : (
        children(() => setIsEditing(true))
      )}
    </span>
  );
}

interface EditButtonProps {
  title: string;
  pencilSize: number;
  onClick(): void;
  children: string;
}

/** The usual thing to stand there at rest: the text, with a pencil while the pointer is on it. */
export function EditButton({ title, pencilSize, onClick, children }: EditButtonProps) {
  return (
    <button type="button" title={title} onClick={onClick} className="group flex min-w-0 items-center gap-2 rounded-sm">
      <span className="truncate">{children}</span>
      <PencilIcon size={pencilSize} className="text-pavu-text-tertiary opacity-0 group-hover:opacity-100" />
    </button>
  );
}
