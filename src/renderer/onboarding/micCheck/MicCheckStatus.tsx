/*
 * Translates the mic check's current phase into one card of text, with buttons where the user can
 * act. The phase picks the card, and the flags and labels beside it refine the wording. Nothing is
 * stored here: buttons send requests or call back to the wizard, and the card changes when a new
 * companion state arrives. All the variants share StatusCard for their frame and tone.
 */
import type { MicCheckState } from '@common/voice/micCheckState';
import { Button } from '@renderer/shared/controls/Button';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { DrawnCheck } from '@renderer/shared/decoration/DrawnCheck';
import { MicrophoneIcon, RefreshIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import type { StepProps } from '../stepProps';
import { chooseMicrophone, startMicCheck } from './micCheckRequests';
import { problemCopy } from './problemCopy';

/**
 * Limits the shortcuts on a problem card; the full list belongs to the microphone choice below it.
 */
const maximumOtherMicrophones = 3;

const toneClassNames = {
  info: 'border-pavu-border bg-white/4',
  success: 'border-pavu-success/30 bg-pavu-success/8',
  warning: 'border-pavu-warning/30 bg-pavu-warning/8',
};

type MicCheckStatusProps = Omit<StepProps, 'onContinue'>;

/** What the check has found so far, with a way out of each problem. */
export function MicCheckStatus({ companionState, onGoToPermissions }: MicCheckStatusProps) {
  // The early phases return StatusCard directly, so React keeps the same card between them and
  // only its colours and text change. HeardCard and ProblemCard are other component types, so
  // arriving at one mounts a new card and plays the rise animation again.
  const { micCheck } = companionState;
  switch (micCheck.phase) {
    case 'idle':
    case 'starting':
      return <StatusCard tone="info" title="Getting the mic ready…" />;
    case 'listening':
      return (
        <StatusCard
          tone={micCheck.isLevelLow ? 'warning' : 'info'}
          title={micCheck.isSpeechDetected ? 'Listening…' : 'Go ahead, Pavu is listening'}
        >
          {listeningAdvice(micCheck)}
        </StatusCard>
      );
    case 'transcribing':
      return (
        <StatusCard tone="info" title="Got it. Working out what you said…">
          Transcribed right here on your Mac.
        </StatusCard>
      );
    case 'heard':
      return <HeardCard micCheck={micCheck} />;
    case 'problem':
      return <ProblemCard companionState={companionState} onGoToPermissions={onGoToPermissions} />;
  }
}

function listeningAdvice({ isLevelLow, switchedFromLabel, microphoneLabel }: MicCheckState): string {
  // Low level comes first because the user can act on it at once, so it hides the notice of a
  // switch while both apply.
  if (isLevelLow) return 'Very faint. Move closer, or pick another mic below.';
  // Reached only when the level is fine and another microphone was in use before; naming both
  // tells the user which one to speak into.
  if (switchedFromLabel) return `“${switchedFromLabel}” was silent, so Pavu switched to “${microphoneLabel}”.`;
  return 'Pause for a beat when you’re done.';
}

/**
 * A transcript that doesn't match changes only the title. The phase is still 'heard', so the step
 * counts the microphone as working either way.
 */
function HeardCard({ micCheck }: { micCheck: MicCheckState }) {
  return (
    <StatusCard tone="success" title={micCheck.isMatch ? 'Pavu hears you clearly' : 'Pavu can hear you'}>
      <div className="flex items-end justify-between gap-4">
        <p className="line-clamp-3">I heard: “{micCheck.transcript}”</p>
        <TextButton onClick={startMicCheck}>Try again</TextButton>
      </div>
    </StatusCard>
  );
}

/**
 * Offers up to three other microphones plus one closing action. Without permission that action
 * leads back to the permissions step, since trying again could not help. Otherwise it is a retry,
 * drawn as the primary button only when there are no alternatives to put first.
 */
function ProblemCard({ companionState, onGoToPermissions }: MicCheckStatusProps) {
  const { micCheck, availableMicrophoneLabels, selectedMicrophoneLabel } = companionState;
  // A problem phase that names no problem falls back to the general error text, so the card always
  // has a title and detail.
  const { title, detail, offersOthers } = problemCopy[micCheck.problem ?? 'error'];
  // Leaves out the microphone that was checked, not the selected one, because the selection is
  // null under the automatic choice. With A to E available and B checked, the buttons are A, C and
  // D. A problem without offersOthers filters out every label.
  const others = availableMicrophoneLabels
    .filter((label) => offersOthers && label !== micCheck.microphoneLabel)
    .slice(0, maximumOtherMicrophones);

  return (
    <StatusCard tone="warning" title={title}>
      {detail}
      <div className="mt-2.5 flex flex-wrap gap-1.5">
        {others.map((label) => (
          <Button
            key={label}
            variant="secondary"
            size="sm"
            title={label}
            className="max-w-[200px]"
            onClick={() => chooseMicrophone(label, selectedMicrophoneLabel)}
          >
            <MicrophoneIcon /> <span className="truncate">{label}</span>
          </Button>
        ))}
        {micCheck.problem === 'no-permission' ? (
          <Button size="sm" onClick={onGoToPermissions}>
            Back to permissions
          </Button>
        ) : (
          <Button size="sm" variant={others.length > 0 ? 'ghost' : 'primary'} onClick={startMicCheck}>
            <RefreshIcon /> Try again
          </Button>
        )}
      </div>
    </StatusCard>
  );
}

/**
 * The tone sets the colours, and 'success' also adds the drawn check mark. Without children the
 * body and its margin are left out.
 */
interface StatusCardProps {
  tone: keyof typeof toneClassNames;
  title: string;
  children?: ReactNode;
}

function StatusCard({ tone, title, children }: StatusCardProps) {
  return (
    <div
      className={clsx(
        'rounded-2xl border px-4 py-3.5 transition-colors motion-safe:animate-pavu-rise',
        toneClassNames[tone],
      )}
    >
      <h2 className="flex items-center gap-2 font-semibold text-[14px]">
        {tone === 'success' && (
          <span className="text-pavu-success">
            <DrawnCheck size={15} />
          </span>
        )}
        {title}
      </h2>
      {children && <div className="mt-1 text-[12.5px] text-pavu-text-secondary leading-[18px]">{children}</div>}
    </div>
  );
}
