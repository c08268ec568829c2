/*
 * Sits under the live session and lets the user change the call type and answer shape or unfold
 * the prep notes. The two menus show the values in the Whisper state and send changes as actions,
 * while the prep editor's open state is local.
 */
import type { WhisperState } from '@common/whisper/whisperState';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useState } from 'react';
import { formatChoices, lensChoices } from '../../labels';
import { ChipMenu, FoldChip } from './ChipMenu';
import { PrepEditor } from './PrepEditor';

export function Footer({ whisper }: { whisper: WhisperState }) {
  const [isPrepOpen, setIsPrepOpen] = useState(false);
  // Prep is trimmed before the test, so notes made of spaces alone do not show "added".
  return (
    <>
      <div className="flex gap-1.5">
        <ChipMenu
          label="Call"
          value={whisper.lens}
          choices={lensChoices}
          onChange={(lens) => sendAction({ type: 'setWhisperLens', lens })}
        />
        <ChipMenu
          label="Shape"
          value={whisper.format}
          choices={formatChoices}
          onChange={(format) => sendAction({ type: 'setWhisperFormat', format })}
        />
        <span className="flex-1" />
        <FoldChip isOpen={isPrepOpen} onClick={() => setIsPrepOpen(!isPrepOpen)}>
          Prep {whisper.prep.trim() && <span className="text-pavu-cyan">· added</span>}
        </FoldChip>
      </div>
      {isPrepOpen && <PrepEditor whisper={whisper} />}
    </>
  );
}
