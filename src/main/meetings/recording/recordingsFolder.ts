import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { readdir, readFile, rename, rm, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { dayMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { discardFile, userDataPath, writePrivateJson } from '@main/shell/userData';
import { type MeetingUpload, type UnsentRecording, unsentRecordSchema, uploadRecordSchema } from './meetingUpload';

const staleRecordingAgeMs = 7 * dayMs;
/** The only copy of a meeting has to outlast a long absence of its owner. */
const staleUnsentAgeMs = 90 * dayMs;
/** Added to a recording's file name for the record that stands beside it until the cloud has taken it. */
const unsentSuffix = '.unsent';

export function recordingsDirectory(): string {
  return userDataPath('meeting-recordings');
}

export function recordingPath(id: string): string {
  return pathFor(id, 'webm');
}

/** Keeps an uploaded recording under its meeting's id until the notes are ready. The upload stands even if this fails. */
export async function keepLocalCopy(meetingId: string, upload: MeetingUpload): Promise<void> {
  try {
    await rename(upload.filePath, recordingPath(meetingId));
    writePrivateJson(pathFor(meetingId, 'json'), uploadRecordSchema.parse(upload));
  } catch (error) {
    console.warn(`⚠️ Couldn’t keep the meeting recording: ${errorMessage(error)}`);
  }
}

/** Null unless both the audio and its record are there and readable. */
export async function readLocalCopy(meetingId: string): Promise<MeetingUpload | null> {
  const filePath = recordingPath(meetingId);
  try {
    const record = uploadRecordSchema.parse(JSON.parse(await readFile(pathFor(meetingId, 'json'), 'utf8')));
    return (await stat(filePath)).isFile() ? { ...record, filePath } : null;
  } catch {
    return null;
  }
}

export async function dropLocalCopy(meetingId: string): Promise<void> {
  await Promise.all([removeFile(recordingPath(meetingId)), removeFile(pathFor(meetingId, 'json'))]);
}

/** The upload is tried even if this fails. */
export function markUnsent(recording: UnsentRecording): void {
  try {
    writePrivateJson(recording.filePath + unsentSuffix, unsentRecordSchema.parse(recording));
  } catch (error) {
    console.warn(`⚠️ Couldn’t note the meeting recording for a later upload: ${errorMessage(error)}`);
  }
}

export function unmarkUnsent({ filePath }: { filePath: string }): void {
  discardFile(filePath + unsentSuffix);
}

export function dropUnsent(recording: { filePath: string }): Promise<void> {
  unmarkUnsent(recording);
  return removeFile(recording.filePath);
}

export function listUnsent(): UnsentRecording[] {
  const folder = recordingsDirectory();
  if (!existsSync(folder)) return [];
  return readdirSync(folder)
    .filter((name) => name.endsWith(unsentSuffix))
    .flatMap((name) => readUnsent(join(folder, name.slice(0, -unsentSuffix.length))) ?? []);
}

/** Null unless both the audio and its record are there and readable. */
function readUnsent(filePath: string): UnsentRecording | null {
  try {
    const record = unsentRecordSchema.parse(JSON.parse(readFileSync(filePath + unsentSuffix, 'utf8')));
    return existsSync(filePath) ? { ...record, filePath } : null;
  } catch {
    return null;
  }
}

export async function removeFile(path: string): Promise<void> {
  try {
    await rm(path, { force: true });
  } catch (error) {
    console.warn(`⚠️ Couldn’t delete meeting recording: ${errorMessage(error)}`);
  }
}

/** Deletes what has been lying for a week, except a recording that still waits to be sent. */
export async function cleanupStale(): Promise<void> {
  const folder = recordingsDirectory();
  // The folder comes with the first recording, and a file may be moved while it is looked at.
  const names = await readdir(folder).catch(() => []);
  if (names.length === 0) return;
  const unsentPaths = new Set(listUnsent().flatMap(({ filePath }) => [filePath, filePath + unsentSuffix]));
  await Promise.all(
    names.map(async (name) => {
      const path = join(folder, name);
      const facts = await stat(path).catch(() => null);
      const cutOff = Date.now() - (unsentPaths.has(path) ? staleUnsentAgeMs : staleRecordingAgeMs);
      if (facts?.isFile() && facts.mtimeMs < cutOff) await removeFile(path);
    }),
  );
}

/** Ids come from the cloud and from pages: whatever could mean something to a file system is escaped. */
function pathFor(id: string, extension: string): string {
  const name = id.replace(/[^\w.-]/gu, (character) => `%${Buffer.from(character).toString('hex')}`);
  return join(recordingsDirectory(), `${name}.${extension}`);
}
