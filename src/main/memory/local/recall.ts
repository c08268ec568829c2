import { dayMs } from '@common/durations';
import type { MemoryFact } from '@common/memory/memoryRecords';
import { lerp } from '@common/numbers';
import type { RecalledMemories, RecallOptions } from '../memoryStore';
import type { MemoryTables } from './memoryTables';
import { bestFirst, rankCandidates, type SearchQuery } from './ranking';

const formerFactWindowMs = 180 * dayMs;
const maximumFormerFacts = 5;
/** A time range throws most candidates out, so many more are ranked. */
const rangeCandidatePool = 300;
const candidatesPerResult = 3;
const weightOfUnsalientFact = 0.6;

type FoundMemories = Omit<RecalledMemories, 'profile'>;

interface TimeRange {
  from: number;
  to: number;
}

interface RecallPlan {
  factLimit: number;
  procedureLimit: number;
  episodeLimit: number;
  formerFactLimit: number;
  range: TimeRange | null;
  /** A retired fact is told as history when it held at some time in here. */
  history: TimeRange;
}

export function findMemories(
  tables: MemoryTables,
  query: SearchQuery | null,
  options: RecallOptions,
  now: number,
): FoundMemories {
  const plan = planRecall(options, now);
  return query ? findByQuery(tables, query, plan) : findByTime(tables, plan);
}

function planRecall(options: RecallOptions, now: number): RecallPlan {
  const { factLimit = 6, procedureLimit = 3, episodeLimit = 3, includeHistory = true, from, to } = options;
  const range = from === undefined && to === undefined ? null : { from: from ?? 0, to: to ?? Number.MAX_SAFE_INTEGER };
  return {
    factLimit,
    procedureLimit,
    episodeLimit,
    formerFactLimit: includeHistory ? maximumFormerFacts : 0,
    range,
    history: range ?? { from: now - formerFactWindowMs, to: now },
  };
}

function findByQuery(
  { facts, procedures, episodes }: MemoryTables,
  query: SearchQuery,
  plan: RecallPlan,
): FoundMemories {
  const { factLimit, procedureLimit, episodeLimit, formerFactLimit, range, history } = plan;
  const poolFor = (limit: number) => (range ? rangeCandidatePool : limit * candidatesPerResult);

  const rankedFacts = rankCandidates(facts, query, poolFor(factLimit + maximumFormerFacts))
    .flatMap(({ id, score }) => {
      const fact = facts.find(id);
      return fact ? { fact, score: score * lerp(weightOfUnsalientFact, 1, fact.salience) } : [];
    })
    .sort(bestFirst)
    .map(({ fact }) => fact);

  return {
    facts: rankedFacts.filter((fact) => fact.validTo === null && (!range || heldIn(range, fact))).slice(0, factLimit),
    formerFacts: rankedFacts.filter((fact) => fact.validTo !== null && heldIn(history, fact)).slice(0, formerFactLimit),
    procedures: rankCandidates(procedures, query, procedureLimit * candidatesPerResult)
      .slice(0, procedureLimit)
      .flatMap(({ id }) => procedures.find(id) ?? []),
    episodes: rankCandidates(episodes, query, poolFor(episodeLimit))
      .flatMap(({ id }) => episodes.find(id) ?? [])
      .filter(({ occurredAt }) => !range || (occurredAt >= range.from && occurredAt <= range.to))
      .slice(0, episodeLimit),
  };
}

function findByTime({ facts, episodes }: MemoryTables, plan: RecallPlan): FoundMemories {
  const { factLimit, episodeLimit, formerFactLimit, range, history } = plan;
  return {
    facts: range ? facts.newBetween(range.from, range.to, factLimit) : facts.mostSalient(factLimit),
    formerFacts: facts.retired(formerFactLimit, history.from, history.to),
    procedures: [],
    episodes: range ? episodes.timeline(range.from, range.to, episodeLimit) : episodes.latest(episodeLimit).reverse(),
  };
}

function heldIn({ from, to }: TimeRange, { validFrom, validTo }: MemoryFact): boolean {
  return validFrom <= to && (validTo === null || validTo >= from);
}
