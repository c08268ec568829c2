/*
 * Lays out the live call panel as one column that scrolls as a whole, and passes each part the
 * slice of the whisper state it needs.
 */
import { useRef } from 'react';
import { ErrorLine } from '../../parts/notices';
import { AskRow } from './AskRow';
import { Footer } from './Footer';
import { LiveLine } from './LiveLine';
import { PrimaryActions, SecondaryActions } from './nudgeButtons';
import { useKeyboardReturn } from './useKeyboardLoan';
import { WhisperArea, type WhisperAreaProps } from './WhisperArea';

/** When the panel would outgrow the work area, the answer and the opened live line give way and scroll. */
export function LiveBody({ whisper, viewIndex, onView }: WhisperAreaProps) {
  const bodyRef = useRef<HTMLDivElement>(null);
  // The hook reads the ref once the column is mounted, so the ref belongs on this outer div, which
  // is rendered unconditionally.
  useKeyboardReturn(bodyRef);
  // Any other phase, 'ending' for instance, leaves the nudge buttons disabled.
  const isOn = whisper.phase === 'on';
  return (
    <div ref={bodyRef} className="relative -mt-1 flex flex-col gap-3 overflow-y-auto px-4 pt-1 pb-4">
      <ErrorLine>{whisper.listening.error}</ErrorLine>
      <LiveLine listening={whisper.listening} isPaused={whisper.isPaused} />
      <WhisperArea whisper={whisper} viewIndex={viewIndex} onView={onView} />
      <PrimaryActions isOn={isOn} />
      <SecondaryActions isOn={isOn} />
      <AskRow isOn={isOn} />
      <Footer whisper={whisper} />
    </div>
  );
}
