/*
 * Turns a whisper session that has ended into a notice whose route leads to that session. A status
 * other than 'failed' is announced as ready.
 */
import { upToFirstPeriod } from '@common/text';
import type { WhisperSession } from '@common/whisper/whisperSession';
import type { Notice } from '../announcements/announcer';

type WrittenUp = Pick<WhisperSession, 'id' | 'title' | 'status' | 'summary'>;

export function writeUpNotice({ id: sessionId, title, status, summary }: WrittenUp): Notice {
  const route = { view: 'whisper', sessionId } as const;
  if (status === 'failed') {
    return { title: `${title}: write-up failed`, body: 'The whispers are kept. Open Whisper to see them.', route };
  }
  // An empty summary counts as none, so the body is not left blank.
  const body = summary ? upToFirstPeriod(summary) : 'Open Whisper to see it.';
  return { title: `${title}: write-up ready`, body, route };
}
