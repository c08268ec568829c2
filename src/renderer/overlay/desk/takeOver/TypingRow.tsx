import type { DeskFieldKind, DeskLiveState } from '@common/desk/deskLive';
import { Button } from '@renderer/shared/controls/Button';
import { Chip } from '@renderer/shared/controls/Chip';
import { TextButton } from '@renderer/shared/controls/TextButton';
import clsx from 'clsx';
import { type SubmitEvent, useEffect, useRef, useState } from 'react';
import { valueInput } from './liveInputs';

const maximumLabelLength = 40;

const FIELD_NAMES: Record<DeskFieldKind, string> = {
  phone: 'Phone number',
  email: 'Email',
  password: 'Password',
  otp: 'Code',
  text: 'Text',
};

const inputModes = { phone: 'tel', email: 'email', password: 'text', otp: 'numeric', text: 'text' } as const;

/** The value is another site's, so no browser, password manager or analytics client may take an interest in it. */
const unwatched = {
  autoComplete: 'off',
  autoCapitalize: 'off',
  autoCorrect: 'off',
  spellCheck: false,
  'data-lpignore': 'true',
  'data-1p-ignore': 'true',
};

interface TypingTarget {
  field: DeskFieldKind;
  label: string;
  /** The guide asks for it; otherwise it is the field that has the focus on the page. */
  isAsked: boolean;
  /** Tells targets apart by content, since every state push brings new objects. */
  identity: string;
}

export function typingTargetOf({ ask, focus }: DeskLiveState): TypingTarget | null {
  const target = ask ?? focus;
  if (!target) return null;
  return { field: target.field, label: fieldLabel(target), isAsked: ask !== null, identity: JSON.stringify(target) };
}

function fieldLabel({ field, label }: { field: DeskFieldKind; label: string }): string {
  return label && label.length <= maximumLabelLength ? label : FIELD_NAMES[field];
}

interface TypingRowProps {
  target: TypingTarget;
  isEnterAfter: boolean;
  onEnterAfterChange(isEnterAfter: boolean): void;
  onTypedIntoPage(): void;
}

export function TypingRow({ target, isEnterAfter, onEnterAfterChange, onTypedIntoPage }: TypingRowProps) {
  const { field, label, isAsked, identity } = target;
  const blank = { identity, value: '', isSecretShown: false };
  const [draft, setDraft] = useState(blank);
  const entry = useRef<HTMLInputElement>(null);

  if (draft.identity !== identity) setDraft(blank);
  const input = valueInput(field, draft.value, isEnterAfter);

  const askIdentity = isAsked ? identity : null;
  useEffect(() => {
    if (askIdentity) entry.current?.focus();
  }, [askIdentity]);

  function send(event: SubmitEvent): void {
    event.preventDefault();
    if (!input) return;
    pavu.sendDeskLiveInput(input);
    setDraft(blank);
    if (!isAsked) onTypedIntoPage();
  }

  return (
    <form
      onSubmit={send}
      className={clsx(
        'flex items-center gap-2.5 rounded-2xl border py-1.5 pr-1.5 pl-3.5 transition-colors',
        isAsked ? 'border-pavu-indigo/55 bg-pavu-indigo/12' : 'border-pavu-border bg-white/3',
      )}
    >
      <label className="flex min-w-0 flex-1 items-center gap-3">
        <span className="shrink-0 section-caption text-pavu-periwinkle">{label}</span>
        <input
          ref={entry}
          type={field === 'password' && !draft.isSecretShown ? 'password' : 'text'}
          inputMode={inputModes[field]}
          placeholder={
            isAsked
              ? `Type your ${label.toLowerCase()} and press Enter`
              : 'Type here instead of into the page, then Enter'
          }
          value={draft.value}
          onChange={(event) => setDraft({ ...draft, value: event.target.value })}
          className="ph-no-capture text-field flex-1"
          {...unwatched}
        />
      </label>
      {field === 'password' && (
        <TextButton className="w-9" onClick={() => setDraft({ ...draft, isSecretShown: !draft.isSecretShown })}>
          {draft.isSecretShown ? 'Hide' : 'Show'}
        </TextButton>
      )}
      <Chip
        isSelected={isEnterAfter}
        title="Press Enter on the page after typing"
        onClick={() => onEnterAfterChange(!isEnterAfter)}
      >
        Enter after
      </Chip>
      <Button type="submit" disabled={!input}>
        {isAsked ? 'Next' : 'Type'}
      </Button>
    </form>
  );
}
