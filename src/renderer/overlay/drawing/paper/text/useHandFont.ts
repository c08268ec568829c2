import { useEffect, useState } from 'react';
import { createTextMeasurer, type TextMeasure } from './textMeasure';

/** A character of each face: one that loaded later would have been measured in a fallback font. */
const faceSamples = ['Aa→', 'αβ', 'ł', '∑'];

let measurer: Promise<TextMeasure> | undefined;
let readyMeasure: TextMeasure | null = null;

async function loadMeasure(): Promise<TextMeasure> {
  // A face that fails to load must not hold up the cards: they are then written in the system's handwriting.
  await Promise.allSettled(faceSamples.map((sample) => document.fonts.load('20px Excalifont', sample)));
  readyMeasure = createTextMeasurer();
  return readyMeasure;
}

/** The page's one text measure; null until the hand font is ready. */
export function useHandFont(): TextMeasure | null {
  const [measure, setMeasure] = useState(() => readyMeasure);
  useEffect(() => {
    measurer ??= loadMeasure();
    void measurer.then((loaded) => setMeasure(() => loaded));
  }, []);
  return measure;
}
