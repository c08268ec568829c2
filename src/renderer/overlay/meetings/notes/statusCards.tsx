/*
 * Provides the two cards that stand above a meeting's notes while they are being written or after
 * that has failed. The first is fixed text with progress marks. The second gives the reason and a
 * retry button, whose state is read from the shared companion state. A retry thus travels out as
 * an action and comes back as a changed state.
 */
import type { MeetingDetail } from '@common/meetings/meeting';
import { useCompanionState } from '@renderer/shared/companionStore';
import { Button } from '@renderer/shared/controls/Button';
import { sendAction } from '@renderer/shared/pavuBridge';
import { SweepBar } from '../../controlCenter/blocks/SweepBar';
import { WorkingDot } from '../parts/WorkingDot';

export function ProcessingCard() {
  return (
    <div
      role="status"
      className="relative shrink-0 overflow-clip rounded-2xl border border-pavu-indigo/25 bg-pavu-indigo/10 px-4.5 py-4"
    >
      <p className="flex items-center gap-2.5 font-semibold text-[14px]">
        <WorkingDot />
        Transcribing and summarizing…
      </p>
      <p className="mt-1 text-[12.5px] text-pavu-text-secondary">
        Usually under a minute. You can close this; the notes will be here.
      </p>
      <SweepBar />
    </div>
  );
}

/**
 * A missing or blank reason is replaced by a general sentence, so the card never stands without an
 * explanation.
 */
export function FailureCard({ meeting: { id, failureReason } }: { meeting: MeetingDetail }) {
  return (
    <div className="flex items-center gap-5 rounded-2xl border border-pavu-danger/25 bg-pavu-danger/8 px-4.5 py-4">
      <div className="min-w-0 flex-1">
        <p className="font-semibold text-[14px] text-pavu-danger">Couldn't write up this meeting</p>
        <p className="wrap-anywhere mt-1 text-[12.5px] text-pavu-text-secondary">
          {failureReason || 'Something went wrong while transcribing it.'}
        </p>
      </div>
      <RetryButton meetingId={id} />
    </div>
  );
}

/**
 * The sent state isn't kept locally, so the button is still locked if the user leaves this meeting
 * and returns. Either list is enough to lock it, which leaves no gap when an id moves from
 * retrying to processing.
 */
function RetryButton({ meetingId }: { meetingId: string }) {
  // A retry that the cloud has taken is being written up a moment before this card goes.
  const isSent = useCompanionState(
    ({ meetings }) =>
      meetings.retryingMeetingIds.includes(meetingId) || meetings.processingMeetingIds.includes(meetingId),
  );
  // Sends the request and sets nothing here; the button is disabled once the id turns up in the
  // shared state.
  const retry = () => sendAction({ type: 'retryMeeting', meetingId });
  return (
    <Button variant="secondary" size="sm" disabled={isSent} onClick={retry}>
      {isSent ? 'Trying again…' : 'Try again'}
    </Button>
  );
}
