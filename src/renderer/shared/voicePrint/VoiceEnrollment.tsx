/*
 * Lets the user record the passage and shows how the recording stands. The component owns one
 * `Enrollment`, subscribes to its store and draws whatever phase it reports; clicks call `start`,
 * `finish` or `reset`, and the outcome comes back through the store. Once enrolled, the whole form
 * gives way to a short confirmation, from which recording again resets to the form.
 */
import clsx from 'clsx';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { Button } from '../controls/Button';
import { TextButton } from '../controls/TextButton';
import { CheckIcon, MicrophoneIcon, RefreshIcon } from '../icons';
import { Enrollment, type EnrollmentPhase, type EnrollmentView, minimumSeconds } from './enrollment';
import { voiceEnrollmentPassage } from './passage';
import { ReadingMeter } from './ReadingMeter';

interface VoiceEnrollmentProps {
  /** The system's default input when there is none, or no input has it. */
  microphoneLabel?: string | null;
  /**
   * Leaves the form, and without it there is no such button. It is hidden while the voice is being
   * sent; during a recording, another Cancel takes its place and only resets.
   */
  onCancel?(): void;
  cancelLabel?: string;
  /** Offered once the voice print is saved. */
  onContinue?(): void;
  continueLabel?: string;
}

/**
 * `enrolled` has no label because the component returns before the button in that phase, which
 * also narrows `phase` enough to index this record.
 */
const buttonLabels: Record<Exclude<EnrollmentPhase, 'enrolled'>, string> = {
  ready: 'Record',
  starting: 'Opening the mic…',
  recording: 'Done',
  sending: 'Saving your voice…',
  failed: 'Try again',
};

/** The user reads a passage aloud, and the cloud learns to tell their lines from the others' in meetings. */
export function VoiceEnrollment(props: VoiceEnrollmentProps) {
  const { microphoneLabel = null, onCancel, cancelLabel = 'Cancel', onContinue, continueLabel = 'Continue' } = props;
  // The initializer function runs once per mount. Creating the object in the body would give every
  // render a new one, with the recording left behind in the old.
  const [enrollment] = useState(() => new Enrollment());
  const view = useStore(enrollment.view);
  // There is nothing to do on mount, only on unmount: `reset` closes an open microphone and makes
  // a pending start or answer void.
  useEffect(() => () => enrollment.reset(), [enrollment]);

  const { phase } = view;
  // Stands before the form, since the code below relies on this phase being ruled out.
  if (phase === 'enrolled') {
    return <Enrolled onRecordAgain={() => enrollment.reset()} onContinue={onContinue} continueLabel={continueLabel} />;
  }
  const isRecording = phase === 'recording';
  // Done is disabled at 14.9 seconds and enabled at 15. The limit applies only while recording, so
  // it never blocks Record or Try again.
  const isTooEarly = isRecording && view.elapsedSeconds < minimumSeconds;

  return (
    <div className="flex flex-col gap-3.5 text-left">
      <p className="text-[12.5px] text-pavu-text-secondary leading-[19px]">
        Read this out loud, at your normal pace. Only your own voice is saved, as a voice print on your Pavu account.
        Delete it anytime in Settings.
      </p>
      <blockquote
        className={clsx(
          'rounded-2xl border px-4.5 py-3.5 text-[14.5px] leading-6 transition duration-300',
          isRecording
            ? 'border-pavu-indigo/60 bg-pavu-indigo/10 shadow-[0_0_32px_-12px_var(--color-pavu-indigo)]'
            : 'border-pavu-border bg-black/20',
        )}
      >
        {voiceEnrollmentPassage}
      </blockquote>
      <div className="flex items-center gap-4">
        <Button
          className="min-w-28"
          disabled={isTooEarly || phase === 'starting' || phase === 'sending'}
          title={isTooEarly ? `Keep reading: at least ${minimumSeconds} seconds` : undefined}
          onClick={() => void (isRecording ? enrollment.finish() : enrollment.start(microphoneLabel))}
        >
          {phase === 'ready' && <MicrophoneIcon size={14} />}
          {isRecording && <CheckIcon size={14} />}
          {phase === 'failed' && <RefreshIcon size={14} />}
          {buttonLabels[phase]}
        </Button>
        <ReadingMeter view={view} />
      </div>
      <div className="flex items-baseline justify-between gap-4 text-[12px]">
        <p role="status" className={view.message ? 'text-pavu-warning' : 'text-pavu-text-tertiary'}>
          {statusLine(view)}
        </p>
        {isRecording ? (
          <TextButton onClick={() => enrollment.reset()}>Cancel</TextButton>
        ) : (
          onCancel && phase !== 'sending' && <TextButton onClick={onCancel}>{cancelLabel}</TextButton>
        )}
      </div>
    </div>
  );
}

/**
 * While recording, the advice follows the clock: "Keep going…" at 12 seconds, the hint about Done
 * from 15. In other phases a message from the enrollment goes before the standing texts, which is
 * how the reason for a failure gets here.
 */
function statusLine({ phase, message, elapsedSeconds }: EnrollmentView): string {
  if (phase === 'recording')
    return elapsedSeconds < minimumSeconds ? 'Keep going…' : 'Tap Done when you finish reading.';
  return message ?? (phase === 'sending' ? 'Making your voice print…' : 'About 30 seconds.');
}

interface EnrolledProps extends Pick<VoiceEnrollmentProps, 'onContinue' | 'continueLabel'> {
  /**
   * Resets the enrollment, which brings back the form in its ready phase; it doesn't start
   * recording at once.
   */
  onRecordAgain(): void;
}

/**
 * Without `onContinue` there is no continue button, and recording again is the only choice
 * offered.
 */
function Enrolled({ onRecordAgain, onContinue, continueLabel }: EnrolledProps) {
  return (
    <div className="flex items-center gap-3.5 rounded-2xl border border-pavu-success/25 bg-pavu-success/8 px-4 py-3.5 text-left motion-safe:animate-pavu-rise">
      <span className="grid size-8 shrink-0 place-items-center rounded-full bg-pavu-success/15 text-pavu-success">
        <CheckIcon size={16} />
      </span>
      <p role="status" className="min-w-0 flex-1 font-medium text-[13.5px]">
        Got it. Pavu will know it's you in meetings.
      </p>
      <TextButton onClick={onRecordAgain}>Record again</TextButton>
      {onContinue && (
        <Button size="sm" onClick={onContinue}>
          {continueLabel}
        </Button>
      )}
    </div>
  );
}
