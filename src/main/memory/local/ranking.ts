import { cosineSimilarity } from '../vectors';
import type { ItemTable, Match, MemoryItem } from './itemTable';

const rankFusionConstant = 60;
/** In the vectors' own precision, in which 0.3 is a little more than 0.3. */
const similarityFloor = Math.fround(0.3);
const maximumKeywords = 24;
/** With its combining marks, which in many scripts are the vowels. */
const keyword = /[\p{L}\p{N}][\p{L}\p{N}\p{M}]+/gu;
const faintShareOfBestMatch = 0.5;

export interface SearchQuery {
  text: string;
  vector: Float32Array | null;
}

interface Candidate extends Match {
  /** Its words match far worse than the best one's: mostly it shares only an "is" or a "the" with the query. */
  isFaint: boolean;
}

/** Any of the text's words, each quoted so that none is read as an operator; `null` when it has none. */
export function buildKeywordQuery(text: string): string | null {
  const words = [...new Set(text.toLowerCase().match(keyword))].slice(0, maximumKeywords);
  return words.map((word) => `"${word}"`).join(' OR ') || null;
}

/** The best by words and the best by meaning, fused by reciprocal rank. Among equals the words come first. */
export function rankCandidates<Item extends MemoryItem>(
  table: ItemTable<Item>,
  query: SearchQuery,
  limit: number,
): Candidate[] {
  const keywordQuery = buildKeywordQuery(query.text);
  const byWords = keywordQuery ? table.matchKeywords(keywordQuery, limit) : [];
  const byMeaning = query.vector ? closestInMeaning(table.loadVectors(), query.vector, limit) : [];

  const scores = new Map<string, number>();
  for (const ranking of [byWords, byMeaning]) {
    for (const [position, { id }] of ranking.entries()) {
      scores.set(id, (scores.get(id) ?? 0) + 1 / (rankFusionConstant + position + 1));
    }
  }
  const faintBelow = (byWords[0]?.score ?? 0) * faintShareOfBestMatch;
  const faintIds = new Set(byWords.filter(({ score }) => score < faintBelow).map(({ id }) => id));
  return Array.from(scores, ([id, score]) => ({ id, score, isFaint: faintIds.has(id) })).sort(bestFirst);
}

export function bestFirst(first: { score: number }, second: { score: number }): number {
  return second.score - first.score;
}

/** Keeps only the leaders while it scans, since most of a large memory may lie above the floor. */
function closestInMeaning(
  vectors: ReadonlyMap<string, Float32Array>,
  queryVector: Float32Array,
  limit: number,
): Match[] {
  const leaders: Match[] = [];
  let scoreToBeat = similarityFloor;
  vectors.forEach((vector, id) => {
    const score = cosineSimilarity(queryVector, vector);
    if (!(score > scoreToBeat)) return;
    leaders.splice(leaders.findLastIndex((leader) => leader.score >= score) + 1, 0, { id, score });
    leaders.splice(limit);
    scoreToBeat = leaders[limit - 1]?.score ?? similarityFloor;
  });
  return leaders;
}
