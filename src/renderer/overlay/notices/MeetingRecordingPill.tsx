/*
 * Follows a recording through its two visible phases: a running clock with a stop button, then a
 * plain uploading message. isRecordingPillShown is the check to make before rendering, because the
 * pill takes any phase other than 'recording' for uploading. Stop only sends an action; the pill
 * changes when a new recording state arrives as a prop.
 */
import type { MeetingRecordingState } from '@common/meetings/meetingsState';
import { useRunningClock } from '@renderer/shared/hooks/useRunningClock';
import { StopIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { RecordingDot } from '../meetings/parts/RecordingDot';
import { WorkingDot } from '../meetings/parts/WorkingDot';
import { useFrameTransform, useMouseClaim, useOverlayPage } from '../page/overlayHooks';
import { recordingPillTransform } from './placement';

/**
 * As a type guard it also rules out undefined, so a caller that has checked can pass the recording
 * straight on.
 */
export function isRecordingPillShown(recording: MeetingRecordingState | undefined): recording is MeetingRecordingState {
  return recording?.phase === 'recording' || recording?.phase === 'uploading';
}

/** Rides under the orb while a meeting is recorded for notes, and while it is sent off. */
export function MeetingRecordingPill({ recording }: { recording: MeetingRecordingState }) {
  const { orb, display } = useOverlayPage();
  // On a display 900 high with the orb at y 820, 820 + 90 exceeds 900, so the pill's bottom edge
  // goes to 780, above the orb.
  const pillRef = useFrameTransform(() => recordingPillTransform(orb.motion.position, display));
  useMouseClaim(pillRef);

  // Position and entrance sit on separate elements, so an animated transform can't override the
  // one that holds the pill at the orb.
  return (
    <div ref={pillRef} data-covers-orb className="pointer-events-auto absolute top-0 left-0">
      <div className="overlay-glass flex h-7 items-center gap-2 rounded-full px-2.5 text-xs whitespace-nowrap motion-safe:animate-pavu-rise">
        {recording.phase === 'recording' ? <RecordingRow recording={recording} /> : <UploadingRow />}
      </div>
    </div>
  );
}

/**
 * When the computer's audio is missing, an amber dot says so beside the clock, and the tooltip on
 * the clock spells it out.
 */
function RecordingRow({ recording: { startedAt, isSystemAudioCaptured } }: { recording: MeetingRecordingState }) {
  const clock = useRunningClock(startedAt);
  const description = isSystemAudioCaptured
    ? 'Taking meeting notes'
    : "Taking meeting notes. Only your side: the computer's audio isn't being recorded";

  return (
    <>
      <RecordingDot />
      <span role="timer" title={description} className="font-medium tabular-nums">
        {clock}
      </span>
      {!isSystemAudioCaptured && (
        <span title="Only your side is being recorded" className="size-1.5 rounded-full bg-pavu-amber" />
      )}
      <button
        type="button"
        title="Stop & summarize"
        aria-label="Stop meeting notes and summarize"
        className="-mr-1.5 flex h-5 items-center gap-1 rounded-full bg-white/10 px-2 font-medium transition-colors hover:bg-pavu-recording/25 hover:text-pavu-recording-soft"
        onClick={() => sendAction({ type: 'stopMeetingNotes' })}
      >
        <StopIcon size={10} />
        Stop
      </button>
    </>
  );
}

function UploadingRow() {
  return (
    <>
      <WorkingDot />
      <span role="status">Uploading…</span>
    </>
  );
}
