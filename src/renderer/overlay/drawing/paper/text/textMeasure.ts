import { handFontFamily } from '../style/fonts';

/** The width of a text in the hand font, in the units of its size. */
export type TextMeasure = (text: string, fontSize: number) => number;

const guessedCharacterWidthEm = 0.5;

/** Widths are remembered, so make it only once the font has loaded. */
export function createTextMeasurer(): TextMeasure {
  const context = document.createElement('canvas').getContext('2d');
  const widths = new Map<string, number>();

  return (text, fontSize) => {
    if (!context) return text.length * fontSize * guessedCharacterWidthEm;
    const key = `${fontSize}|${text}`;
    let width = widths.get(key);
    if (width === undefined) {
      context.font = `${fontSize}px ${handFontFamily}`;
      width = context.measureText(text).width;
      widths.set(key, width);
    }
    return width;
  };
}
