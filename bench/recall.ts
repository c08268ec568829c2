import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { durationMsOf, median, percentile, reportFigures } from '@dev/harness/figures';
import { LocalMemoryStore } from '@main/memory/local/localMemoryStore';
import { MemoryTables } from '@main/memory/local/memoryTables';
import { buildKeywordQuery } from '@main/memory/local/ranking';

const itemCounts = [1000, 10_000, 100_000];
const warmUpQueries = 10;
const timedQueries = 200;
const dimensions = 256;
const vocabularySize = 20_000;
/** As many as a recall ranks of the facts. */
const bareResultLimit = 33;

let seed = 1;
function random(): number {
  seed = (seed * 48_271) % 2_147_483_647;
  return seed / 2_147_483_647;
}

/** As in real speech, a few words are very common and most are rare. */
function sentence(wordCount: number): string {
  return Array.from({ length: wordCount }, () => `w${Math.floor(vocabularySize ** random()).toString(36)}`).join(' ');
}

/** All lean the same way, as a model's do, which puts about half of them above the similarity floor. */
function unitVector(): Float32Array {
  const vector = Float32Array.from({ length: dimensions }, () => random() - 0.31);
  const length = Math.hypot(...vector);
  return vector.map((component) => component / length);
}

/** Half are facts and half are moments, with a procedure for every five hundred. Gives their vectors end to end. */
function fill(tables: MemoryTables, itemCount: number): Float32Array {
  const { facts, procedures, episodes } = tables;
  const allVectors = new Float32Array(itemCount * dimensions);
  tables.transaction(() => {
    for (let index = 0; index < itemCount; index++) {
      const vector = unitVector();
      const item = { id: `i_${index}`, appName: null };
      allVectors.set(vector, index * dimensions);
      if (index % 500 === 0) {
        const procedure = { ...item, title: sentence(3), steps: sentence(40), updatedAt: index };
        procedures.save(procedure);
        procedures.storeVector(procedure, vector);
      } else if (index % 2 === 0) {
        const times = { validFrom: index, validTo: null, createdAt: index };
        const fact = {
          ...item,
          ...times,
          statement: sentence(10),
          category: 'general',
          retiredReason: null,
          salience: 0.6,
        };
        facts.insert(fact);
        facts.storeVector(fact, vector);
      } else {
        const episode = { ...item, occurredAt: index, userText: sentence(10), pavuText: sentence(20), toolsUsed: [] };
        episodes.insert(episode);
        episodes.storeVector(episode, vector);
      }
    }
  });
  return allVectors;
}

/** The least that any hybrid recall has to do: the full-text query, and one pass over the vectors. */
function bareSearch(database: DatabaseSync, allVectors: Float32Array) {
  const statements = ['facts_fts', 'procedures_fts', 'episodes_fts'].map((index) =>
    database.prepare(`SELECT id FROM ${index} WHERE ${index} MATCH ? ORDER BY bm25(${index}) LIMIT ${bareResultLimit}`),
  );
  return (text: string, vector: Float32Array): number => {
    for (const statement of statements) statement.all(buildKeywordQuery(text));
    let best = -1;
    for (let start = 0; start < allVectors.length; start += dimensions) {
      let product = 0;
      for (let index = 0; index < dimensions; index++)
        product += (vector[index] ?? 0) * (allVectors[start + index] ?? 0);
      best = Math.max(best, product);
    }
    return best;
  };
}

/** Reports the times at one size, and gives the p95 of a recall over that of a bare search. */
async function measure(path: string, itemCount: number): Promise<number> {
  const tables = new MemoryTables(path);
  const database = new DatabaseSync(path);
  const searchBare = bareSearch(database, fill(tables, itemCount));
  let queryVector = unitVector();
  const store = new LocalMemoryStore(tables, async () => [queryVector]);
  store.stop();

  // In turns, so that whatever else the machine does weighs on both alike.
  const recall: number[] = [];
  const bare: number[] = [];
  for (let run = 0; run < warmUpQueries + timedQueries; run++) {
    const text = sentence(7);
    queryVector = unitVector();
    recall.push(await durationMsOf(() => store.recall(text)));
    bare.push(await durationMsOf(() => searchBare(text, queryVector)));
  }
  database.close();
  tables.close();

  const timed = recall.slice(warmUpQueries);
  const p95Ms = percentile(timed, 0.95);
  const bareP95Ms = percentile(bare.slice(warmUpQueries), 0.95);
  reportFigures({
    [`recall.${itemCount}.firstMs`]: recall[0] ?? Number.NaN,
    [`recall.${itemCount}.medianMs`]: median(timed),
    [`recall.${itemCount}.p95Ms`]: p95Ms,
    [`recall.${itemCount}.bareP95Ms`]: bareP95Ms,
  });
  return p95Ms / bareP95Ms;
}

const folder = mkdtempSync(join(tmpdir(), 'pavu-bench-'));
try {
  const ratios: number[] = [];
  for (const itemCount of itemCounts) ratios.push(await measure(join(folder, `${itemCount}.db`), itemCount));
  reportFigures({ 'recall.ratio': { measured: ratios.at(-1) ?? Number.NaN, atMost: 1.5 } });
} finally {
  rmSync(folder, { recursive: true, force: true });
}
