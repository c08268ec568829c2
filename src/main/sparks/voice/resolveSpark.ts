/*
 * Finds the spark that a spoken reference means. Sparks stopped long ago are dropped first, then
 * the reference is tried as an id, and after that as topic words scored against title, role and
 * task. The preference orders the candidates, which settles ties and decides what "the latest" is.
 * With no match, the caller gets a sentence listing some of the sparks.
 */
import { hourMs } from '@common/durations';
import { sum } from '@common/numbers';
import type { AgentStatus } from '@common/sparks/agentsState';
import type { SparkBriefing } from '../manager/agentReader';

const stoppedSparkLifetimeMs = 12 * hourMs;
/**
 * A shorter query could turn up inside an id by chance.
 */
const minimumIdPartLength = 6;
const minimumPrefixLength = 4;
const searchedTaskLength = 400;
const maximumListedSparks = 5;

export type SparkPreference = 'needs-you' | 'live' | 'finished' | 'any';

/** Best first; a status that is not named comes last. */
const preferredStatuses: Record<SparkPreference, AgentStatus[][]> = {
  'needs-you': [['needs_you'], ['working', 'queued']],
  live: [['working', 'queued'], ['needs_you']],
  finished: [['done'], ['stopped', 'failed']],
  any: [['needs_you'], ['working', 'queued']],
};

/**
 * A reference made only of these has no topic and so means the latest: "stop that spark" leaves no
 * words to search for.
 */
const ignoredWords = new Set(
  `spark sparks agent agents the one that this thing things stuff about with for and my your our mine from into some
   never mind please latest last newest recent most background task job stop cancel kill`.split(/\s+/),
);

/** Ways to say "the latest" whose words could be taken for a topic. The others consist of ignored words. */
const latestPhrasePattern = /^(?:it['’]?s|just now|(?:the )?new one)$/i;

/** The spark that a spoken reference means: an id, words from its work, or "the latest". */
export function resolveSpark(
  reference: string | undefined,
  briefings: readonly SparkBriefing[],
  preference: SparkPreference,
  nowMs = Date.now(),
): { spark: SparkBriefing } | { problem: string } {
  const candidates = briefings.filter(
    ({ status, updatedAt }) => status !== 'stopped' || nowMs - updatedAt < stoppedSparkLifetimeMs,
  );
  if (candidates.length === 0) return { problem: 'There are no sparks yet.' };

  // A missing reference becomes an empty query, which matches no id, has no topic words and so
  // ends at the first preferred spark.
  const query = (reference ?? '').trim().replace(/[.!?]+$/, '');
  const preferred = inPreferredOrder(candidates, preference);
  // An id wins over the preference: "abcdef123456" finds a finished spark even when live ones are
  // preferred.
  const spark = candidates.find(({ id }) => isIdOf(id, query)) ?? bestMatch(query, preferred);
  if (spark) return { spark };

  const listed = preferred
    .slice(0, maximumListedSparks)
    .map(({ id, role, title, status }) => `the ${role.toLowerCase()} on "${title}" (${id}, ${status})`);
  return { problem: `No spark matches "${query}". The sparks are: ${listed.join(', ')}.` };
}

function isIdOf(id: string, query: string): boolean {
  return id === query || id === `a_${query}` || (query.length >= minimumIdPartLength && id.includes(query));
}

function inPreferredOrder(sparks: SparkBriefing[], preference: SparkPreference): SparkBriefing[] {
  const groups = preferredStatuses[preference];
  const rankOf = ({ status }: SparkBriefing) => {
    const rank = groups.findIndex((group) => group.includes(status));
    return rank === -1 ? groups.length : rank;
  };
  // Equal ranks are ordered newest first. toSorted returns a copy, so the candidates keep their
  // order.
  return sparks.toSorted((a, b) => rankOf(a) - rankOf(b) || b.updatedAt - a.updatedAt);
}

function bestMatch(query: string, preferred: SparkBriefing[]): SparkBriefing | undefined {
  const queryWords = topicWordsOf(query);
  if (queryWords.length === 0 || latestPhrasePattern.test(query)) return preferred[0];
  // The sort is stable, so sparks with equal scores stay in preferred order. A score of 0 is
  // dropped rather than guessed at, which gives undefined when nothing fits.
  return preferred
    .map((spark) => ({ spark, score: scoreOf(spark, queryWords) }))
    .filter(({ score }) => score > 0)
    .sort((a, b) => b.score - a.score)[0]?.spark;
}

/** A word of the title or the role counts twice as much as one of the task. */
function scoreOf({ title, role, task }: SparkBriefing, queryWords: string[]): number {
  const titleWords = topicWordsOf(`${title} ${role}`);
  const taskWords = topicWordsOf(task.slice(0, searchedTaskLength));
  // Each query word counts once, at its better place: "lisbon prices" scores 2 + 1 = 3 for a title
  // with "Lisbon" and a task with "prices".
  return sum(
    queryWords.map((queryWord) => {
      // Prefixes count both ways, so "pric" finds "pricing" and the run-together "pricingpage"
      // does too.
      const matches = (word: string) => word === queryWord || begins(word, queryWord) || begins(queryWord, word);
      return titleWords.some(matches) ? 2 : Number(taskWords.some(matches));
    }),
  );
}

function begins(word: string, prefix: string): boolean {
  return prefix.length >= minimumPrefixLength && word.startsWith(prefix);
}

/**
 * Runs of at least three letters or digits in any script count as words, so "a" and "to" drop out
 * without being listed.
 */
function topicWordsOf(text: string): string[] {
  return (text.toLowerCase().match(/[\p{L}\p{N}]{3,}/gu) ?? []).filter((word) => !ignoredWords.has(word));
}
