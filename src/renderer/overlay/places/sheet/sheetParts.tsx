import { monthAndDay } from '@common/dates';
import { CloseIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';

const dotClassNames = {
  amber: 'text-pavu-amber',
  sky: 'text-pavu-ink',
  violet: 'text-pavu-violet',
};

/** A labelled section of the sheet. */
export function Slot({ label, aside, children }: { label: string; aside?: string; children: ReactNode }) {
  const trailing = <span className="ml-auto font-normal normal-case tracking-normal">{aside}</span>;
  return (
    <section>
      <PaneSectionLabel className="mb-1.5" trailing={trailing}>
        {label}
      </PaneSectionLabel>
      {children}
    </section>
  );
}

/** What stands where there is nothing yet. */
export function Absent({ children }: { children: string }) {
  return <p className="text-pavu-text-tertiary">{children}</p>;
}

export function GlowDot({ tone }: { tone: keyof typeof dotClassNames }) {
  return (
    <span
      className={clsx('mt-[7px] size-1.5 shrink-0 rounded-full bg-current shadow-[0_0_8px_1px]', dotClassNames[tone])}
    />
  );
}

/** It shows while its row, a `group`, is under the pointer, and while it has the focus. */
export function RemoveButton({ label, title, onClick }: { label: string; title: string; onClick(): void }) {
  return (
    <button
      type="button"
      title={title}
      aria-label={label}
      onClick={onClick}
      className="grid size-5 shrink-0 place-items-center rounded-md text-pavu-text-tertiary opacity-0 transition hover:bg-white/8 hover:text-pavu-text-primary focus-visible:opacity-100 group-hover:opacity-100"
    >
      <CloseIcon size={10} />
    </button>
  );
}

/** "14 Nov", the way the user's locale writes it. */
export function dayAndMonth(iso: string): string {
  return new Date(iso).toLocaleDateString([], monthAndDay);
}
