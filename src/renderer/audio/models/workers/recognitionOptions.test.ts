/*
 * Checks the token limit: 8000 samples are half a second, rounded up to 1, plus 1 spare, times 6
 * tokens gives 12.
 */
import { expect, test } from 'vitest';
import { recognitionOptions } from './recognitionOptions';

test('a short clip leaves Moonshine room for its words, and other models keep their own limits', () => {
  const halfSecond = new Float32Array(8000);
  expect(recognitionOptions('moonshine', halfSecond)).toEqual({ max_new_tokens: 12 });
  expect(recognitionOptions('whisper', halfSecond)).toEqual({});
});
