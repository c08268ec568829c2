import { errorMessage } from '@common/errors';
import type { Meeting } from '@common/meetings/meeting';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import { deleteMeeting, retryMeeting, uploadMeeting } from './meetingsApi';
import { dropLocalCopy, keepLocalCopy, readLocalCopy } from './recording/recordingsFolder';

type RetryOutcome = { meeting: Meeting } | { problem: string };

/** Has a failed meeting written up again: from the cloud's recording, or else from the copy that was kept here. */
export async function retryWriteUp(meetingId: string): Promise<RetryOutcome> {
  try {
    const meeting = await retryMeeting(meetingId);
    if (!meeting) return await sendAgain(meetingId);
    console.log(`🎙️ Meeting retried on Pavu Cloud: ${meeting.id}`);
    return { meeting };
  } catch (error) {
    console.warn(`⚠️ Meeting retry failed: ${errorMessage(error)}`);
    return { problem: `Couldn't try again: ${placeErrorText(error)}` };
  }
}

/** The upload makes a new meeting, which takes the failed one's place. */
async function sendAgain(failedId: string): Promise<RetryOutcome> {
  const copy = await readLocalCopy(failedId);
  if (!copy) return { problem: "The recording is gone from Pavu Cloud and from this Mac, so it can't be written up." };
  try {
    const meeting = await uploadMeeting(copy);
    const minutes = Math.round(copy.durationSeconds / 60);
    console.log(`🎙️ Meeting sent again from this Mac (${minutes} min): ${failedId} → ${meeting.id}`);
    // If the failed meeting stays in the list, the user can delete it there.
    await deleteMeeting(failedId).catch(() => {});
    await keepLocalCopy(meeting.id, copy);
    await dropLocalCopy(failedId);
    return { meeting };
  } catch (error) {
    console.warn(`⚠️ Meeting re-upload failed: ${errorMessage(error)}`);
    return { problem: `Couldn't send the recording again: ${placeErrorText(error)}` };
  }
}
