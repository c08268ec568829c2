import { useRef } from 'react';
import { ErrorLine } from '../../parts/notices';
import { AskRow } from './AskRow';
import { Footer } from './Footer';
import { LiveLine } from './LiveLine';
import { PrimaryActions, SecondaryActions } from './nudgeButtons';
import { useKeyboardReturn } from './useKeyboardLoan';
import { WhisperArea, type WhisperAreaProps } from './WhisperArea';

export function LiveBody({ whisper, viewIndex, onView }: WhisperAreaProps) {
  const bodyRef = useRef<HTMLDivElement>(null);
  useKeyboardReturn(bodyRef);
  const isOn = whisper.phase === 'on';
  return (
    <div ref={bodyRef} className="flex flex-col gap-3">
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
