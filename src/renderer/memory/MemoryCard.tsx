/*
 * Supplies the building blocks of the memory lists: a card with a Forget button, the list around
 * the cards, tags and small print. A card knows its item by kind and id alone and leaves its looks
 * to its children. Forgetting goes straight to the bridge, and a failure travels through the
 * context to the window rather than being kept in the card.
 */
import type { MemoryItemKind } from '@common/memory/memoryRecords';
import { CloseIcon } from '@renderer/shared/icons';
import { createContext, type ReactNode, use } from 'react';

/** The window shows why a forget failed, since the card itself may be gone by then. */
export const ShowForgetFailure = createContext<(failure: string | null) => void>(() => {});

interface MemoryCardProps {
  kind: MemoryItemKind;
  itemId: string;
  children: ReactNode;
}

export function MemoryCard({ kind, itemId, children }: MemoryCardProps) {
  // Without a provider above it, the context's default swallows the message.
  const showFailure = use(ShowForgetFailure);

  async function forget(): Promise<void> {
    // Clears the message of an earlier attempt, so that what is on show belongs to this one.
    showFailure(null);
    const result = await pavu.forgetMemoryItem(kind, itemId);
    // Success changes nothing here: the card stays until its parent renders a list without that
    // item.
    if (!result.ok) showFailure(result.error);
  }

  return (
    <li className="group flex items-start gap-3 rounded-2xl border border-pavu-border bg-white/3 px-4 py-3 transition hover:bg-white/5">
      <div className="flex min-w-0 flex-1 flex-col gap-1.5 leading-relaxed wrap-anywhere whitespace-pre-wrap select-text">
        {children}
      </div>
      <button
        type="button"
        title="Forget"
        aria-label="Forget"
        onClick={forget}
        className="-mr-1 grid size-6 shrink-0 place-items-center rounded-full bg-white/6 text-pavu-text-secondary opacity-0 transition group-hover:opacity-100 hover:bg-pavu-danger/20 hover:text-pavu-danger focus-visible:opacity-100"
      >
        <CloseIcon size={12} />
      </button>
    </li>
  );
}

export function CardList({ children }: { children: ReactNode }) {
  return <ul className="flex flex-col gap-2">{children}</ul>;
}

export function Tag({ children }: { children: ReactNode }) {
  return <span className="rounded-full bg-pavu-violet/15 px-2 py-px text-[11px] text-pavu-lilac">{children}</span>;
}

/** A line of small print, with or without tags. */
export function Details({ children }: { children: ReactNode }) {
  return (
    <p className="flex flex-wrap items-center gap-x-2 gap-y-1 text-[11.5px] text-pavu-text-tertiary">{children}</p>
  );
}

/**
 * With 'Editor' the text '14:05' becomes '14:05 · Editor'; a null or empty app name leaves it as
 * it is.
 */
export function withApp(text: string, appName: string | null): string {
  return appName ? `${text} · ${appName}` : text;
}
