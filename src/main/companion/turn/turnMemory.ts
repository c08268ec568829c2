/*
 * Gathers what a turn takes from memory, the recalled facts and the nickname, and starts both
 * reads before the question is complete. Words heard so far go to prefetchMemory, which keeps one
 * recall at a time; recallMemoryContext takes that recall over if its text covers the final
 * question, or else starts its own, and gives up after a time limit. The nickname goes through a
 * cache tied to the user id. A recall that fails or comes late ends as noMemory, so it cannot fail
 * the turn.
 */
import { minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { nicknameIn } from '@main/brain/narration/nicknameIn';
import { formatMemoryContext, inApp } from '@main/memory/memoryBlock';
import type { MemoryStore, RecalledMemories } from '@main/memory/memoryStore';
import { isRequestForTaughtProcedure, isTaught } from '@main/memory/watching/taughtProcedures';
import { within } from '@main/shell/timing';
import type { CompanionParts } from '../companionParts';
import { recallCoversQuery, wordsOf } from '../hearing/words';
import type { MemoryContext } from './turnRecord';

const memoryRecallTimeoutMs = 700;
const minimumMemoryPrefetchWords = 3;
const memoryPrefetchThrottleMs = 900;
const prefetchLifetimeMs = minuteMs;
const nicknameLifetimeMs = minuteMs;
const nicknameFactCount = 500;
const nicknameWaitMs = 1500;

export const noMemory: MemoryContext = { text: '', isTaughtProcedureRequest: false };

interface MemoryPrefetch {
  text: string;
  startedAt: number;
  promise: Promise<RecalledMemories | null>;
}

/** What a turn reads from memory. Recall starts on the words so far, and a turn goes on without it rather than wait. */
export class TurnMemory {
  private memoryPrefetch: MemoryPrefetch | null = null;
  private wordsSoFar = '';
  private nicknameAhead: Promise<string | null> | null = null;
  /** Kept with its user, so that neither the name nor a read that ends late passes to the next account. */
  private nicknameCache: { userId: string | null; value: Promise<string | null>; readAt: number } | null = null;

  constructor(private readonly parts: CompanionParts<'store' | 'memoryStore'>) {}

  /**
   * A recall that already covers the words is kept even when forced, since isForced lifts only the
   * throttle. Fewer than three words start nothing.
   */
  prefetchMemory(text: string, { isForced = false } = {}): void {
    const { memoryStore } = this.parts;
    // Stored before any of the returns below, so that prefetchLastWords can still recall on words
    // that the throttle passed over.
    this.wordsSoFar = text;
    if (!memoryStore || wordsOf(text).length < minimumMemoryPrefetchWords) return;
    const running = this.memoryPrefetch;
    if (running && recallCoversQuery(running.text, text)) return;
    // With a recall begun at 0 ms, new words at 500 ms are passed over and words at 900 ms start
    // another, which takes its place.
    if (running && !isForced && Date.now() - running.startedAt < memoryPrefetchThrottleMs) return;
    // The catch is attached at once, so a prefetch that no turn ever awaits cannot end as an
    // unhandled rejection.
    const promise = memoryStore.recall(text).catch(warnOfFailedRecall);
    this.memoryPrefetch = { text, startedAt: Date.now(), promise };
  }

  /** The throttle may have passed over the last words, whose recall can run while the transcript is finished. */
  prefetchLastWords(): void {
    this.prefetchMemory(this.wordsSoFar, { isForced: true });
  }

  /** Asked as the user starts to speak and kept for their turn, so that the cache cannot run out in between. */
  prefetchNickname(): void {
    this.nicknameAhead = this.nicknameFromMemory();
  }

  /**
   * The nickname cache stays, because its entry names the user it belongs to.
   */
  forgetPrefetch(): void {
    this.memoryPrefetch = null;
    this.wordsSoFar = '';
    this.nicknameAhead = null;
  }

  nicknameForTurn(): Promise<string | null> {
    const nickname = this.nicknameAhead ?? this.nicknameFromMemory();
    // Handed out once. A later turn without its own prefetch goes back to the cache.
    this.nicknameAhead = null;
    return nickname;
  }

  async recallMemoryContext(userText: string, timeoutMs = memoryRecallTimeoutMs): Promise<MemoryContext> {
    const { memoryStore } = this.parts;
    if (!memoryStore) return noMemory;
    const startedAt = Date.now();
    const prefetch = this.prefetchCovering(userText);
    const recall = prefetch?.promise ?? memoryStore.recall(userText).catch(warnOfFailedRecall);
    // The limit counts from here and not from the start of the prefetch: a recall begun 500 ms
    // earlier gets up to 1200 ms in all. A failed recall is null too and takes the same way out.
    const memories = await within(timeoutMs, recall, null);
    if (!memories) {
      const headStart = prefetch ? ` (prefetch started ${Date.now() - prefetch.startedAt}ms ago)` : '';
      console.log(`🧠 Memory recall missed its ${timeoutMs}ms window${headStart}`);
      return noMemory;
    }
    console.log(`🧠 Memory recall ready ${Date.now() - startedAt}ms into the turn`);
    return memoryContextOf(memories, userText);
  }

  async nicknameFromMemory(): Promise<string | null> {
    const { store, memoryStore } = this.parts;
    const { userId } = store.getState().account;
    const cached = this.nicknameCache?.userId === userId ? this.nicknameCache : null;
    if (cached && Date.now() - cached.readAt < nicknameLifetimeMs) return cached.value;
    if (!memoryStore) return null;

    const value: Promise<string | null> = readNickname(memoryStore).catch((error) => {
      console.warn('⚠️ Could not read the nickname from memory:', errorMessage(error));
      // Puts the older entry back only if no newer read has replaced this one. That entry is null
      // or past its minute, so the next call reads again, while this caller gets the last known
      // name.
      if (this.nicknameCache?.value === value) this.nicknameCache = cached;
      return cached?.value ?? null;
    });
    // The promise itself is cached, so calls made while the read is still running share it.
    this.nicknameCache = { userId, value, readAt: Date.now() };
    return value;
  }

  private prefetchCovering(userText: string): MemoryPrefetch | null {
    const prefetch = this.memoryPrefetch;
    const isFresh = prefetch && Date.now() - prefetch.startedAt < prefetchLifetimeMs;
    return isFresh && recallCoversQuery(prefetch.text, userText) ? prefetch : null;
  }
}

/** From all facts, since what the user likes to be called is hardly ever among those that a question recalls. */
async function readNickname(memoryStore: MemoryStore): Promise<string | null> {
  // Facts that take longer than 1500 ms count as none.
  const facts = await within(nicknameWaitMs, memoryStore.getActiveFacts(nicknameFactCount), []);
  const nickname = nicknameIn(facts.map(({ statement }) => statement).join('\n'));
  if (nickname) console.log(`🧠 Nickname from memory: ${nickname}`);
  return nickname;
}

function memoryContextOf(memories: RecalledMemories, userText: string): MemoryContext {
  const isTaughtProcedureRequest = isRequestForTaughtProcedure(userText, memories.procedures);
  for (const { title, appName, steps } of isTaughtProcedureRequest ? memories.procedures.filter(isTaught) : []) {
    console.log(`🧠 Taught procedure "${title}"${inApp(appName)}: ${steps}`);
  }
  return { text: formatMemoryContext(memories), isTaughtProcedureRequest };
}

function warnOfFailedRecall(error: unknown): null {
  console.warn('⚠️ Memory recall failed:', errorMessage(error));
  return null;
}
