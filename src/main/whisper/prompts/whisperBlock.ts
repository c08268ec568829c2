/*
 * Builds the text that tells the brain about the call: who is listening, the lens, the answer
 * shape, the user's notes and the calendar event. Notes and event leave no trace when they are
 * missing.
 */
import { cutTo } from '@common/text';
import type { WhisperState } from '@common/whisper/whisperState';
import { formatShapes, lensGuidance, shapeRules, specialQuestions } from './guidance';

const prepCharactersInBlock = 6000;

const opening =
  'whisper mode is on: the user is on a call and you are whispering to them in text. they cannot hear you, and nobody ' +
  'else can see what you write.';

type Briefing = Pick<WhisperState, 'lens' | 'format' | 'prep' | 'armedEvent'>;

export function formatWhisperBlock({ lens, format, prep, armedEvent }: Briefing): string {
  // Trimmed before the cut, so blank edges use up none of the 6000 characters, and blank notes
  // drop the whole section.
  const notes = cutTo(prep.trim(), prepCharactersInBlock);
  const company = armedEvent?.attendees.length ? ` with ${armedEvent.attendees.join(', ')}` : '';
  return [
    '<whisper>\n',
    `${opening} ${lensGuidance[lens]}\n`,
    `shape: ${formatShapes[format]} ${shapeRules}\n`,
    specialQuestions,
    notes ? `\nwhat the user prepared for this call (the brief, the job, the people):\n${notes}\n` : '',
    armedEvent ? `\nthe calendar says this call is "${armedEvent.title}"${company}.\n` : '',
    '</whisper>',
  ].join('');
}
