/*
 * Places a card's title and optional subtitle, each on a single line from the left margin. A
 * header pushes the title down, the subtitle hangs from the title's baseline, and titleBottom is
 * counted from whichever comes last.
 */
import { layOutLine, type WrittenBlock, writeLines } from '../text/handLines';
import type { TextMeasure } from '../text/textMeasure';

export interface CardTexts {
  title: string;
  subtitle?: string;
  header?: string;
}

export interface TitleBlock {
  title: WrittenBlock;
  subtitle: WrittenBlock | null;
  titleBottom: number;
}

export const titleLeft = 40;
export const headerBaseline = 34;
const titleSize = 36;
const subtitleSize = 20;
const titleBaselines = { alone: 62, underHeader: 70 };
const subtitleDrop = 32;
const gapUnderTitles = 14;
const closeButtonRoom = 60;

export function layOutTitles(texts: CardTexts, cardWidth: number, measure: TextMeasure): TitleBlock {
  // Titles are never wrapped, so one that is too long for the card is written smaller.
  const write = (text: string, largestSize: number, firstBaseline: number): WrittenBlock => {
    // A card 400 wide leaves 300 for text, so a title that would be 600 wide gets the share 0.5
    // and is written at 18. An empty text has no width, and its infinite share is capped at 1
    // below.
    const share = (cardWidth - titleLeft - closeButtonRoom) / layOutLine(text, largestSize, measure).width;
    const size = largestSize * Math.min(1, share);
    return { ...writeLines([layOutLine(text, size, measure)], size, titleLeft, firstBaseline, 'left'), firstBaseline };
  };
  const title = write(texts.title, titleSize, texts.header ? titleBaselines.underHeader : titleBaselines.alone);
  const subtitle = texts.subtitle ? write(texts.subtitle, subtitleSize, title.firstBaseline + subtitleDrop) : null;
  return { title, subtitle, titleBottom: (subtitle ?? title).firstBaseline + gapUnderTitles };
}
