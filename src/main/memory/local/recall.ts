/*
 * Finds the memories that go with a query or, without one, those that a time range or their
 * salience and recency bring up. The options first become a plan with all defaults filled in,
 * which both ways then follow. With a query, each table ranks more candidates than are wanted,
 * because the time filters and the split into current and retired facts come only after the
 * ranking. Facts are finally reordered by salience, within limits, and cut to their number.
 */
import { dayMs } from '@common/durations';
import type { MemoryFact } from '@common/memory/memoryRecords';
import { lerp } from '@common/numbers';
import type { RecalledMemories, RecallOptions } from '../memoryStore';
import { initialSalience } from './factTable';
import type { MemoryTables } from './memoryTables';
import { bestFirst, rankCandidates, type SearchQuery } from './ranking';

/**
 * Counts only when the caller gives no time range; otherwise that range is the history too.
 */
const formerFactWindowMs = 180 * dayMs;
const maximumFormerFacts = 5;
/** A time range throws most candidates out, so many more are ranked. */
const rangeCandidatePool = 300;
/**
 * With the default limits, (6 + 5) × 3 = 33 facts are ranked.
 */
const candidatesPerResult = 3;
const weightOfUnsalientFact = 0.6;
const unweightedBestMatches = 3;

type FoundMemories = Omit<RecalledMemories, 'profile'>;

interface FactMatch {
  fact: MemoryFact;
  score: number;
  isFaint: boolean;
}

/**
 * Milliseconds, with both ends included.
 */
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
  // One bound is enough to make a range; the other end is then left practically open.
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

  // Current and retired facts come out of one ranking, so the pool allows for both. An id whose
  // row is no longer found is skipped.
  const matches = rankCandidates(facts, query, poolFor(factLimit + maximumFormerFacts)).flatMap(({ id, ...match }) => {
    const fact = facts.find(id);
    return fact ? { fact, ...match } : [];
  });
  // Without a range, having no end is enough. With one, the fact must also have begun by the
  // range's end.
  const current = matches.filter(({ fact }) => fact.validTo === null && (!range || heldIn(range, fact)));
  const former = matches.filter(({ fact }) => fact.validTo !== null && heldIn(history, fact));

  // Procedures ignore the time range. Episodes are filtered before they are cut, so that those
  // outside the range take no places.
  return {
    facts: weighBySalience(current).slice(0, factLimit),
    formerFacts: weighBySalience(former).slice(0, formerFactLimit),
    procedures: rankCandidates(procedures, query, procedureLimit * candidatesPerResult)
      .slice(0, procedureLimit)
      .flatMap(({ id }) => procedures.find(id) ?? []),
    episodes: rankCandidates(episodes, query, poolFor(episodeLimit))
      .flatMap(({ id }) => episodes.find(id) ?? [])
      .filter(({ occurredAt }) => !range || (occurredAt >= range.from && occurredAt <= range.to))
      .slice(0, episodeLimit),
  };
}

/**
 * Every recall raises the salience of what it gives, so a fact that is pushed out once would never be found again.
 * Salience therefore passes none of the best matches, and does not lift a faint one.
 */
function weighBySalience(matches: FactMatch[]): MemoryFact[] {
  // A salience of 0 weighs 0.6 and one of 1 leaves the score as it is, so 0.5 gives 0.8. Faint
  // matches are capped at the salience that a new fact starts with.
  const weighted = matches.slice(unweightedBestMatches).map(({ fact, score, isFaint }) => ({
    fact,
    score: score * lerp(weightOfUnsalientFact, 1, isFaint ? Math.min(fact.salience, initialSalience) : fact.salience),
  }));
  // Expects `matches` best first. Only the rest is sorted again, so even a higher score there
  // cannot move into the first three.
  return [...matches.slice(0, unweightedBestMatches), ...weighted.sort(bestFirst)].map(({ fact }) => fact);
}

function findByTime({ facts, episodes }: MemoryTables, plan: RecallPlan): FoundMemories {
  const { factLimit, episodeLimit, formerFactLimit, range, history } = plan;
  // `latest` gives the newest first, so it is reversed to run from old to new, as the timeline
  // does. Without a query there is nothing to choose procedures by.
  return {
    facts: range ? facts.newBetween(range.from, range.to, factLimit) : facts.mostSalient(factLimit),
    formerFacts: facts.retired(formerFactLimit, history.from, history.to),
    procedures: [],
    episodes: range ? episodes.timeline(range.from, range.to, episodeLimit) : episodes.latest(episodeLimit).reverse(),
  };
}

function heldIn({ from, to }: TimeRange, { validFrom, validTo }: MemoryFact): boolean {
  // An overlap is enough: a fact that held from 400 to 200 days ago counts for a range from 350 to
  // 250 days ago. Touching one end counts too.
  return validFrom <= to && (validTo === null || validTo >= from);
}
