/*
 * Draws the buttons that ask for a whisper of a given kind, in a prominent group with hotkeys and
 * a compact group without. Both send the same action through send and are disabled unless the
 * session is on.
 */
import type { WhisperNudge } from '@common/whisper/whisperSession';
import { Button } from '@renderer/shared/controls/Button';
import { sendAction } from '@renderer/shared/pavuBridge';
import { chordKeys, whisperHotkeys, whisperNudgeLabels } from '../../labels';
import { Chord } from '../../parts/Chord';

/**
 * The order matters, as the first entry gets the full-width button. "as const" keeps the literal
 * names, so that the compiler can check each lookup in whisperHotkeys.
 */
const primaryNudges = ['answer', 'missed', 'screen'] as const;
/**
 * Typed as plain nudges, because these need a label but no hotkey.
 */
const secondaryNudges: WhisperNudge[] = ['follow_up', 'push_back', 'shorter', 'example', 'numbers', 'code'];

const send = (nudge: WhisperNudge) => sendAction({ type: 'whisperNudge', nudge });

export function PrimaryActions({ isOn }: { isOn: boolean }) {
  // The tuple type guarantees a first entry, so widest needs no check for undefined.
  const [widest, ...others] = primaryNudges;
  return (
    <div className="grid grid-cols-2 gap-2">
      <Button size="lg" className="col-span-2 max-h-11 gap-3" disabled={!isOn} onClick={() => send(widest)}>
        {whisperNudgeLabels[widest]}
        <Chord keys={chordKeys(whisperHotkeys[widest])} tone={isOn ? 'light' : 'dark'} />
      </Button>
      {others.map((nudge) => (
        <Button key={nudge} variant="secondary" disabled={!isOn} onClick={() => send(nudge)}>
          {whisperNudgeLabels[nudge]}
          <Chord keys={chordKeys(whisperHotkeys[nudge])} size="xs" />
        </Button>
      ))}
    </div>
  );
}

export function SecondaryActions({ isOn }: { isOn: boolean }) {
  return (
    <div className="grid grid-cols-3 gap-1.5">
      {secondaryNudges.map((nudge) => (
        <button
          key={nudge}
          type="button"
          disabled={!isOn}
          onClick={() => send(nudge)}
          className="h-7 rounded-full border border-white/12 font-medium text-[12px] text-pavu-text-secondary transition-colors enabled:hover:border-white/25 enabled:hover:bg-white/5 enabled:hover:text-pavu-text-primary disabled:opacity-45"
        >
          {whisperNudgeLabels[nudge]}
        </button>
      ))}
    </div>
  );
}
