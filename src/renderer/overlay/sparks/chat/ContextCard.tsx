/*
 * Shows what a spark saw of the user's screen, as a card that folds. The caller asks
 * isWorthShowing first, since ContextCard doesn't check for an empty context itself. Closed, the
 * card is a single line that names the place; open, it adds a larger picture, the separate names
 * and the capture time.
 */
import type { AgentScreenContext } from '@common/sparks/agentDetail';
import { ChevronIcon } from '@renderer/shared/icons';
import { useState } from 'react';
import { formatAgo } from '../formatters';

/**
 * A window title alone isn't enough, and empty strings count as absent.
 */
export function isWorthShowing({ screenshotThumbnail, appName, browserTab }: AgentScreenContext): boolean {
  return Boolean(screenshotThumbnail || appName || browserTab);
}

export function ContextCard({ context }: { context: AgentScreenContext }) {
  const { screenshotThumbnail, appName, windowTitle, browserTab, capturedAt } = context;
  // The small thumbnail in the button disappears while the card is open, because the body then
  // shows the same picture larger.
  const [isOpen, setIsOpen] = useState(false);
  // Empty parts drop out before the join: "Notes" and "Groceries" give "Notes — Groceries", and
  // "Notes" alone gets no dash. With neither, the join gives an empty string, which || (unlike ??)
  // passes over in favour of the tab's address. If there is no tab either, the button leaves out
  // the dot too.
  const place = [appName, windowTitle].filter(Boolean).join(' — ') || browserTab?.url;

  return (
    <div className="rounded-xl border border-white/8 bg-white/3 text-[12px] text-pavu-text-secondary">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="flex h-10 w-full items-center gap-2.5 rounded-xl px-3 text-left"
      >
        {screenshotThumbnail && !isOpen && (
          <img
            src={screenshotThumbnail}
            alt=""
            draggable={false}
            className="-ml-1.5 h-7 w-11 shrink-0 rounded-md object-cover"
          />
        )}
        <span className="flex-1 truncate">
          <span className="text-pavu-text-tertiary">What I saw on your screen{place && ' · '}</span>
          {place}
        </span>
        <ChevronIcon isOpen={isOpen} className="text-pavu-text-tertiary" />
      </button>
      {isOpen && (
        <div className="flex gap-3.5 px-3 pb-3">
          {screenshotThumbnail && (
            <img
              src={screenshotThumbnail}
              alt="What was on your screen"
              draggable={false}
              className="h-24 w-40 shrink-0 rounded-lg object-cover"
            />
          )}
          <div className="wrap-anywhere min-w-0 space-y-0.5 leading-[18px]">
            {appName && <p className="font-semibold text-pavu-text-primary">{appName}</p>}
            {windowTitle && <p>{windowTitle}</p>}
            {browserTab && <p className="select-text text-pavu-periwinkle">{browserTab.url}</p>}
            <p className="text-pavu-text-tertiary">Captured {formatAgo(capturedAt)}</p>
          </div>
        </div>
      )}
    </div>
  );
}
