/*
 * Recognizes short spoken commands about pacing and adds pauses to text for the slower pace. A
 * transcript is normalized and compared whole with the phrase lists, so a command inside a longer
 * sentence does not count.
 */
import type { SpeechPace } from '@common/shell/settings';
import { collapseWhitespace } from '@common/text';

export type PacingWord = 'repeat' | 'slower' | 'faster' | 'stop' | 'go-on';

/**
 * Phrases have to be in lower case with a straight apostrophe and no other punctuation, or the
 * normalized transcript cannot equal them.
 */
const pacingPatterns: [PacingWord, string[]][] = [
  [
    'repeat',
    [
      'say that again',
      'say it again',
      'repeat',
      'repeat that',
      'repeat it',
      'again',
      'what',
      'what did you say',
      'what was that',
      'come again',
      'sorry',
      'pardon',
      'one more time',
    ],
  ],
  ['slower', ['slower', 'slow down', 'go slower', 'say that slower', 'say it slower', 'too fast', 'slowly']],
  ['faster', ['faster', 'speed up', 'too slow', 'normal speed', 'quicker']],
  [
    'stop',
    [
      'stop',
      'enough',
      'skip',
      'skip it',
      "that's enough",
      'stop talking',
      'be quiet',
      'quiet',
      'hush',
      'never mind',
      'nevermind',
    ],
  ],
  ['go-on', ['go on', 'continue', 'keep going', 'carry on', 'next', 'and then', 'more', 'go ahead']],
];

export const slowerPaceHint = `<pace>
the user asked you to go slower. use shorter sentences, one idea at a time, with a beat between them.
</pace>`;

/** The pacing command that makes up the whole transcript, if it is one. */
export function matchPacingWord(transcript: string): PacingWord | null {
  // In "That’s enough!" the curly apostrophe turns straight and the exclamation mark becomes a
  // space.
  const unpunctuated = transcript.toLowerCase().replace(/[.,!?…'’"]+/g, (marks) => (/['’]/.test(marks) ? "'" : ' '));
  // The pattern ends in a space, so a bare "Pavu" stays as it is and matches no phrase.
  const phrase = collapseWhitespace(unpunctuated).replace(/^pavu /, '');
  return pacingPatterns.find(([, phrases]) => phrases.includes(phrase))?.[0] ?? null;
}

/** At the slower pace, an ellipsis between sentences makes the voice pause. */
export function pacedForSpeech(text: string, pace: SpeechPace): string {
  // Whitespace is required after . ! ? so 3.5 stays whole, but not after 。！？. The lookahead leaves
  // out the end of the text and a closing bracket.
  return pace === 'slower' ? text.replace(/(?:(?<=[.!?।؟])\s+|(?<=[。！？])\s*)(?=[^\s。！？」』）])/g, ' … ') : text;
}
