import { sentencesOf } from '@common/voice/sentences';
import { countSpokenWords } from '@common/voice/spokenLength';
import { stripMarkdownForSpeech, stripVoiceCues } from '@common/voice/voiceMarkup';
import { firstLetterOf } from './speechCuts';
import { spokenFormOf } from './spokenForm';

/** English may quote a foreign word, and other languages borrow many more from English. */
const maximumForeignShare = 0.25;

const latinWordPattern = /\p{Script=Latin}[\p{Script=Latin}'’]*/gu;
/** A Greek letter or two are mathematics. */
const foreignWordPattern = /\p{Script=Greek}{3,}|(?:(?![\p{Script=Latin}\p{Script=Greek}µ])\p{L}\p{M}*)+/gu;

interface WordCounts {
  latin: number;
  foreign: number;
}

function looksEnglish({ latin, foreign }: WordCounts): boolean {
  return foreign <= (latin + foreign) * maximumForeignShare;
}

/**
 * Turns the pieces of one reply into what the voice is given. The readings are English, so any other language keeps its
 * digits and signs, which the voice reads in that language.
 */
export class ReplyReader {
  private readonly wordsSoFar: WordCounts = { latin: 0, foreign: 0 };

  constructor(private readonly chosenLanguage: () => string | null) {}

  /** `upcoming` is what has been written after the text so far. */
  read(text: string, upcoming = ''): string {
    const firstLetter = firstLetterOf(text + upcoming);
    const written = stripMarkdownForSpeech(text.replace(/(?<=\d *)\*(?= *\d)/g, '×'));
    return sentencesOf(written)
      .map((sentence) => (this.isEnglish(sentence, firstLetter) ? spokenFormOf(sentence) : sentence))
      .join('');
  }

  private isEnglish(sentence: string, firstLetter: string): boolean {
    // A reply that opens with "1." or "2 + 2 = 4." is in the script of what comes next.
    const isOpening = this.wordsSoFar.latin + this.wordsSoFar.foreign === 0;
    const words = isOpening && firstLetterOf(sentence) === '' ? firstLetter : stripVoiceCues(sentence);
    const latin = words.match(latinWordPattern)?.length ?? 0;
    const foreign = countSpokenWords(words.match(foreignWordPattern)?.join(' ') ?? '');
    this.wordsSoFar.latin += latin;
    this.wordsSoFar.foreign += foreign;
    return (
      (this.chosenLanguage() ?? 'en') === 'en' && looksEnglish({ latin, foreign }) && looksEnglish(this.wordsSoFar)
    );
  }
}
