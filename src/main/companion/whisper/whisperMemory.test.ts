/*
 * Drives the memory prefetch with a recall stub and fake timers, so that its time limits pass
 * without real waiting. The stub gives back the text it was asked about, which lets a test tell
 * from a result which recall produced it.
 */
import { LiveSession } from '@main/whisper/liveSession';
import { beforeEach, expect, test, vi } from 'vitest';
import { WhisperMemory } from './whisperMemory';

const reply = new LiveSession().addReply({ prompt: '', nudge: 'answer', source: 'pill', about: 'their line' });
const words = (count: number) => Array(count).fill('word').join(' ');

// The function returned here runs after each test and puts the real timers back.
beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

function memoryUnderTest() {
  const recallMemoryContext = vi.fn(async (text: string) => ({ text, isTaughtProcedureRequest: false }));
  return { memory: new WhisperMemory({ turnMemory: { recallMemoryContext } }), recallMemoryContext };
}

test('a recall starts at six words, and again only for five more', () => {
  const { memory, recallMemoryContext } = memoryUnderTest();
  // The clock stands still, so only word counts decide: 5 is too short, 6 starts the first recall,
  // 7 adds one word to it and is refused, 11 adds five and passes.
  for (const count of [5, 6, 7, 11]) memory.prefetchWhisperMemory(words(count));
  expect(recallMemoryContext.mock.calls.map(([text]) => text)).toEqual([words(6), words(11)]);
});

test('a whisper takes the last result rather than wait for a slow one, and recalls anew when both are stale', async () => {
  const { memory, recallMemoryContext } = memoryUnderTest();
  memory.prefetchWhisperMemory(words(6));
  await vi.advanceTimersByTimeAsync(0);
  // This recall never settles, so only the 900 ms limit can end the wait, and the earlier six-word
  // result has to step in.
  recallMemoryContext.mockReturnValueOnce(new Promise(() => {}));
  memory.prefetchWhisperMemory(words(12));
  const recalled = memory.recallFor(reply, 'answer');
  await vi.advanceTimersByTimeAsync(900);
  expect((await recalled).text).toBe(words(6));

  // Both the pending prefetch and the last result are now older than 20 seconds, so the reply's
  // own words are recalled.
  await vi.advanceTimersByTimeAsync(30_000);
  expect((await memory.recallFor(reply, 'answer')).text).toBe('their line answer');
});

test('a recall that was begun for one account does not serve the next', async () => {
  const { memory, recallMemoryContext } = memoryUnderTest();
  memory.prefetchWhisperMemory(words(6));
  memory.forget();
  recallMemoryContext.mockReturnValueOnce(new Promise(() => {}));
  memory.prefetchWhisperMemory(words(7));
  await vi.advanceTimersByTimeAsync(0);
  const recalled = memory.recallFor(reply, 'answer');
  await vi.advanceTimersByTimeAsync(900);
  expect((await recalled).text).toBe('');
});
