import { cosineSimilarity } from '../vectors';
import type { ItemTable, MemoryItem } from './itemTable';

const rankFusionConstant = 60;
/** In the vectors' own precision, in which 0.3 is a little more than 0.3. */
const similarityFloor = Math.fround(0.3);
const maximumKeywords = 24;

export interface SearchQuery {
  text: string;
  vector: Float32Array | null;
}

export interface Candidate {
  id: string;
  score: number;
}

/** Any of the text's words, each quoted so that none is read as an operator; `null` when it has none. */
export function buildKeywordQuery(text: string): string | null {
  const words = [...new Set(text.toLowerCase().match(/[\p{L}\p{N}]{2,}/gu))].slice(0, maximumKeywords);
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
    for (const [position, id] of ranking.entries()) {
      scores.set(id, (scores.get(id) ?? 0) + 1 / (rankFusionConstant + position + 1));
    }
  }
  return Array.from(scores, ([id, score]) => ({ id, score })).sort(bestFirst);
}

export function bestFirst(first: { score: number }, second: { score: number }): number {
  return second.score - first.score;
}

/** Keeps only the leaders while it scans, since most of a large memory may lie above the floor. */
function closestInMeaning(
  vectors: ReadonlyMap<string, Float32Array>,
  queryVector: Float32Array,
  limit: number,
): string[] {
  const leaders: Candidate[] = [];
  let scoreToBeat = similarityFloor;
  vectors.forEach((vector, id) => {
    const score = cosineSimilarity(queryVector, vector);
    if (!(score > scoreToBeat)) return;
    leaders.splice(leaders.findLastIndex((leader) => leader.score >= score) + 1, 0, { id, score });
    leaders.splice(limit);
    scoreToBeat = leaders[limit - 1]?.score ?? similarityFloor;
  });
  return leaders.map(({ id }) => id);
}
