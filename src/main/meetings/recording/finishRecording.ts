import { readFile, truncate } from 'node:fs/promises';
import { secondMs } from '@common/durations';
import { minimumRecordingSeconds, type UnsentRecording } from './meetingUpload';
import { dropUnsent, markUnsent, unmarkUnsent } from './recordingsFolder';
import { measureWholeSound } from './webmSound';

/**
 * Makes a recording that a quit or a crash cut off ready to be sent, or gives it up (null). It may be cut off itself
 * and done again.
 */
export async function finishRecording(cutOff: UnsentRecording): Promise<UnsentRecording | null> {
  const { filePath, startedAt } = cutOff;
  const webm = await readFile(filePath);
  const { byteLength, durationSeconds } = measureWholeSound(webm);
  if (byteLength === 0 && webm.length > 0) {
    console.warn('⚠️ Meeting recording: no sound could be read in an unfinished one; it stays on disk until cleanup');
    unmarkUnsent(cutOff);
    return null;
  }
  // The first piece comes after just the shortest length, and measures a block less.
  if (Math.round(durationSeconds) < minimumRecordingSeconds) {
    await dropUnsent(cutOff);
    console.log('🎙️ An unfinished meeting recording was too short to take notes on');
    return null;
  }

  await truncate(filePath, byteLength);
  const micActivity = cutOff.micActivity
    .filter(([start]) => start < durationSeconds)
    .map(([start, end]): [number, number] => [start, Math.min(end, durationSeconds)]);
  const endedAt = startedAt + Math.round(durationSeconds * secondMs);
  const finished = { ...cutOff, durationSeconds, endedAt, micActivity, isUnfinished: false };
  markUnsent(finished);
  return finished;
}
