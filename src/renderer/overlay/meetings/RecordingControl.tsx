/*
 * Shows the recording controls that fit the current phase: a start button, a card for the running
 * recording or a card for the upload. The phase comes from the shared meetings state and is never
 * changed here. Each button sends an action, and the display moves on when a state with another
 * phase comes back. Error and unsent-recording messages stand apart from the phase and can appear
 * under any of them.
 */
import type { MeetingRecordingState, MeetingsState } from '@common/meetings/meetingsState';
import { Button } from '@renderer/shared/controls/Button';
import { useRunningClock } from '@renderer/shared/hooks/useRunningClock';
import { MicrophoneIcon, StopIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { SweepBar } from '../controlCenter/blocks/SweepBar';
import { ConfirmButton } from './parts/ConfirmButton';
import { RecordingDot } from './parts/RecordingDot';

export function RecordingControl({ meetings: { recording, hasUnsentRecording } }: { meetings: MeetingsState }) {
  const { phase, error } = recording;
  // Idle and starting share one button, which is disabled during starting so that a second click
  // can't send another start. A phase other than the four tested here would leave just the
  // messages.
  return (
    <div className="flex shrink-0 flex-col gap-2 px-3 pt-1 pb-3.5">
      {(phase === 'idle' || phase === 'starting') && (
        <Button disabled={phase === 'starting'} onClick={() => sendAction({ type: 'startMeetingNotes' })}>
          <MicrophoneIcon size={14} />
          {phase === 'starting' ? 'Starting…' : 'Start meeting notes'}
        </Button>
      )}
      {phase === 'recording' && <RecordingCard recording={recording} />}
      {phase === 'uploading' && <UploadingCard />}
      {error && (
        <p role="alert" className="wrap-anywhere px-3 text-[11.5px] text-pavu-danger leading-4">
          {error}
        </p>
      )}
      {hasUnsentRecording && (
        <p className="px-3 text-[11.5px] text-pavu-text-secondary leading-4">
          The unsent recording is kept on this computer. Pavu will try again by herself.
        </p>
      )}
    </div>
  );
}

/**
 * Takes over while recording, and shows "Taking notes" until there is a title. If system audio
 * isn't captured, it warns during the meeting, while the user can still do something about it.
 */
function RecordingCard({
  recording: { title, startedAt, isSystemAudioCaptured },
}: {
  recording: MeetingRecordingState;
}) {
  // The start time comes from the shared state and not from when this card appeared, so closing
  // and reopening the view doesn't lose it.
  const clock = useRunningClock(startedAt);
  // Stopping sends its action on a plain click, since the notes are kept. Discarding goes through
  // ConfirmButton, which has a second label for its armed state. The card stays up after either
  // one until the phase changes.
  return (
    <div className="flex flex-col gap-2.5 rounded-2xl border border-pavu-danger/30 bg-pavu-danger/10 px-3 pt-3 pb-1.5">
      <p className="flex items-center gap-2.5 px-0.5 font-semibold text-[13px]">
        <RecordingDot />
        <span className="min-w-0 flex-1 truncate">{title ?? 'Taking notes'}</span>
        <span role="timer" className="font-medium text-pavu-text-secondary tabular-nums">
          {clock}
        </span>
      </p>
      {!isSystemAudioCaptured && (
        <p className="px-0.5 text-[11.5px] text-pavu-warning leading-4">
          Only your side is being recorded. Pavu can't hear the computer's audio, so the others will be missing.
        </p>
      )}
      <div className="flex flex-col gap-1">
        <Button variant="danger" size="sm" onClick={() => sendAction({ type: 'stopMeetingNotes' })}>
          <StopIcon size={11} />
          Stop & summarize
        </Button>
        <ConfirmButton
          label="Discard"
          armedLabel="Throw it away?"
          onConfirm={() => sendAction({ type: 'discardMeetingNotes' })}
        />
      </div>
    </div>
  );
}

/**
 * Offers no button, so an upload can't be stopped from here. The status role lets screen readers
 * announce it without interrupting.
 */
function UploadingCard() {
  return (
    <div role="status" className="relative overflow-clip rounded-2xl border border-pavu-border bg-white/5 px-3.5 py-3">
      <p className="font-semibold text-[13px]">Uploading…</p>
      <p className="text-[11.5px] text-pavu-text-secondary">Then Pavu writes up the notes.</p>
      <SweepBar />
    </div>
  );
}
