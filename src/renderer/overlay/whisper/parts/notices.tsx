/*
 * Small status blocks for the whisper views: an alert line that takes itself away when it has no
 * message, and a card with a sweep bar for a write-up in progress. Whoever mounts the card decides
 * when it shows.
 */
import type { ReactNode } from 'react';
import { SweepBar } from '../../controlCenter/blocks/SweepBar';
import { WhisperDot } from './WhisperDot';

export function ErrorLine({ children }: { children: ReactNode }) {
  // Null, undefined and an empty string render nothing, so callers can pass an optional error
  // without a check and no empty alert stands in the page.
  if (!children) return null;
  return (
    <p role="alert" className="wrap-anywhere text-[12.5px] text-pavu-danger leading-[18px]">
      {children}
    </p>
  );
}

export function WritingUp({ hint }: { hint?: string }) {
  return (
    <div role="status" className="relative overflow-clip rounded-2xl border border-white/8 bg-white/4 px-4 py-3.5">
      <p className="flex items-center gap-2.5 font-medium text-[14px]">
        <WhisperDot />
        Writing it up…
      </p>
      {hint && <p className="mt-1 text-[12.5px] text-pavu-text-secondary">{hint}</p>}
      <SweepBar />
    </div>
  );
}
