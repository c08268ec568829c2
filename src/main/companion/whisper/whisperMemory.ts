/*
 * Starts memory recalls from the other side's words as they come in and hands the best result at
 * hand to a whisper reply. A prefetch leaves its promise and, once it has found something, its
 * result in two fields that recallFor reads; the age of each decides whether it still counts.
 * Forgetting clears both fields and also cuts off recalls that are still running.
 */
import { secondMs } from '@common/durations';
import { countWords } from '@common/text';
import type { WhisperReply } from '@common/whisper/whisperSession';
import { isTracing } from '@main/shell/environment';
import { Generation } from '@main/shell/generation';
import { within } from '@main/shell/timing';
import { noMemory, type TurnMemory } from '../turn/turnMemory';
import type { MemoryContext } from '../turn/turnRecord';

const minimumPrefetchWords = 6;
/**
 * Within this time of the last start, a longer text needs five more words to start another recall;
 * after it, a different text of at least six words is enough.
 */
const restartGuardMs = 8 * secondMs;
const restartGuardWords = 5;
const whisperPrefetchRecallTimeoutMs = 4 * secondMs;
const whisperRecallTimeoutMs = 900;
const freshnessMs = 20 * secondMs;

interface Prefetch {
  text: string;
  startedAt: number;
  memory: Promise<MemoryContext>;
}

/** Recalls while the other side is still asking, so that a whisper hardly waits for memory. */
export class WhisperMemory {
  /**
   * Stays set after its recall settles, because its text and start time also guard against the
   * next restart.
   */
  private whisperMemoryPrefetch: Prefetch | null = null;
  private whisperMemoryLastResolved: { at: number; memory: MemoryContext } | null = null;
  private readonly recalls = new Generation();

  constructor(private readonly parts: { turnMemory: Pick<TurnMemory, 'recallMemoryContext'> }) {}

  prefetchWhisperMemory(theirWords: string): void {
    const text = theirWords.trim();
    if (!this.isWorthRecalling(text)) return;
    const startedAt = Date.now();
    // Taken before the recall starts, so that forget() aborts this very signal and a late result
    // is not stored for the next account.
    const { signal } = this.recalls;
    const memory = this.parts.turnMemory.recallMemoryContext(text, whisperPrefetchRecallTimeoutMs);
    this.whisperMemoryPrefetch = { text, startedAt, memory };
    void memory.then((found) => {
      // An empty result does not push out an earlier one that found something.
      if (found.text && !signal.aborted) this.whisperMemoryLastResolved = { at: Date.now(), memory: found };
      const outcome = found.text ? `found ${found.text.length} characters` : 'came back empty';
      if (isTracing()) console.log(`🤫 Memory prefetch ${outcome} after ${Date.now() - startedAt}ms`);
    });
  }

  async recallFor({ about }: WhisperReply, prompt: string): Promise<MemoryContext> {
    const prefetch = this.whisperMemoryPrefetch;
    const lastResolved = this.whisperMemoryLastResolved;
    const lastMemory = lastResolved && isFresh(lastResolved.at) ? lastResolved.memory : null;
    // A recall begun 5 seconds ago is waited for, but for 900 ms at most; then the last fresh
    // result or no memory is given.
    if (prefetch && isFresh(prefetch.startedAt)) {
      return within(whisperRecallTimeoutMs, prefetch.memory, lastMemory ?? noMemory);
    }
    const words = `${about ?? ''} ${prompt}`.trim();
    return lastMemory ?? this.parts.turnMemory.recallMemoryContext(words, whisperRecallTimeoutMs);
  }

  /** What was recalled for one account is not for the next. */
  forget(): void {
    this.recalls.advance();
    this.whisperMemoryPrefetch = null;
    this.whisperMemoryLastResolved = null;
  }

  private isWorthRecalling(text: string): boolean {
    const prefetch = this.whisperMemoryPrefetch;
    if (countWords(text) < minimumPrefetchWords || text === prefetch?.text) return false;
    if (!prefetch || Date.now() - prefetch.startedAt >= restartGuardMs) return true;
    return countWords(text) - countWords(prefetch.text) >= restartGuardWords;
  }
}

function isFresh(at: number): boolean {
  return Date.now() - at < freshnessMs;
}
