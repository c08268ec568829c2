/*
 * Reduces a text to its distinct lowercase words of at least three characters, without common
 * filler: "Can you open the Sales report now?" leaves open, sales and report.
 */
import { listedWords } from '@common/text';

const minimumWordLength = 3;
const stopWords = new Set(
  listedWords(
    'do my the a an please pavu can you now again run it this that for me and to of one go ahead hey okay ok just',
  ),
);

export function significantWords(text: string): Set<string> {
  const words = text.toLowerCase().split(/[^\p{L}\p{N}\p{M}]+/u);
  return new Set(words.filter((word) => word.length >= minimumWordLength && !stopWords.has(word)));
}
