/*
 * Shows the control for the current whisper at the top of the column: a form to start one while
 * the phase is 'off', and a live card with a clock and a stop button in any other phase. Both send
 * actions over the bridge and keep no result; the view changes when a new WhisperState comes in as
 * a prop. The one piece of local state is the lens picked in the form, which leaves the form with
 * the start action. A listening error stands below whichever of the two is shown.
 */
import { formatTimeOfDay } from '@common/dayLabels';
import type { WhisperLens } from '@common/whisper/whisperSettings';
import type { WhisperState } from '@common/whisper/whisperState';
import { Button } from '@renderer/shared/controls/Button';
import { Segmented } from '@renderer/shared/controls/Segmented';
import { useRunningClock } from '@renderer/shared/hooks/useRunningClock';
import { StopIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useState } from 'react';
import { SweepBar } from '../../controlCenter/blocks/SweepBar';
import {
  chordKeys,
  isHearingOneSide,
  isWhispering,
  lensAndCount,
  lensChoices,
  statusTitle,
  whisperHotkeys,
} from '../labels';
import { Chord } from '../parts/Chord';
import { ErrorLine } from '../parts/notices';
import { WhisperDot } from '../parts/WhisperDot';

/**
 * The key on StartForm makes a fresh form when whisper.lens changes. Without it the form would
 * keep the lens it first mounted with, since useState reads its argument once. A pick that has not
 * been started is dropped by that remount.
 */
export function LiveControl({ whisper }: { whisper: WhisperState }) {
  return (
    <div className="flex shrink-0 flex-col gap-2 px-3 pb-3">
      {whisper.phase === 'off' ? <StartForm key={whisper.lens} whisper={whisper} /> : <LiveCard whisper={whisper} />}
      <ErrorLine>{whisper.listening.error}</ErrorLine>
    </div>
  );
}

function StartForm({ whisper: { lens: currentLens, armedEvent } }: { whisper: WhisperState }) {
  // A pick stays here until the start button sends it, so trying out lenses changes neither the
  // settings nor the shared state.
  const [lens, setLens] = useState(currentLens);
  return (
    <>
      <Button onClick={() => sendAction({ type: 'startWhisper', lens })}>
        <span className="flex rounded-full ring-2 ring-white/70">
          <WhisperDot size={7} isStill />
        </span>
        Start Whisper
      </Button>
      <Segmented<WhisperLens>
        label="Kind of call"
        size="xs"
        isFluid
        value={lens}
        choices={lensChoices}
        onChange={setLens}
      />
      <p className="text-center text-[11.5px] text-pavu-text-tertiary">
        Or press <Chord keys={chordKeys(whisperHotkeys.toggle)} size="xs" /> on any call.
      </p>
      {armedEvent && (
        <p className="wrap-anywhere rounded-xl bg-whisper-blue/10 px-3 py-2 text-[12px] text-whisper-blue">
          Armed for <strong className="font-semibold text-pavu-text-primary">{armedEvent.title}</strong> at{' '}
          {formatTimeOfDay(armedEvent.startsAt)}
        </p>
      )}
    </>
  );
}

/**
 * Takes every phase but 'off', so it also stays up during 'ending'. Stop is disabled then, which
 * keeps a second stop from being sent while the first is at work.
 */
function LiveCard({ whisper }: { whisper: WhisperState }) {
  const { phase, startedAt, lens, replies, isThinking } = whisper;
  // The clock is told to run just in phase 'on'; during 'ending' it gets false while the card is
  // still on screen.
  const clock = useRunningClock(startedAt, phase === 'on');
  return (
    <div className="relative flex flex-col gap-2 overflow-clip rounded-2xl border border-whisper-blue/25 bg-whisper-blue/7 p-3">
      <div>
        <div className="flex items-center gap-2.5 text-[14px]">
          <WhisperDot isStill={!isWhispering(whisper)} />
          <span className="flex-1 font-semibold">{statusTitle(whisper)}</span>
          <span role="timer" className="text-[13px] text-pavu-text-secondary tabular-nums">
            {clock}
          </span>
        </div>
        <p className="mt-0.5 pl-4.5 text-[12px] text-pavu-text-secondary">{lensAndCount(lens, replies.length)}</p>
      </div>
      {isHearingOneSide(whisper) && (
        <p className="text-[11.5px] text-pavu-warning leading-4">
          Only your side can be heard. Pavu can't hear the computer's audio, so the other side is missing.
        </p>
      )}
      <Button
        size="sm"
        variant="secondary"
        disabled={phase === 'ending'}
        onClick={() => sendAction({ type: 'stopWhisper' })}
      >
        <StopIcon size={10} className="text-pavu-danger" />
        Stop
      </Button>
      {isThinking && <SweepBar />}
    </div>
  );
}
