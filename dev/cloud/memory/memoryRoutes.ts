/*
 * Exposes a user's memory over HTTP. Each request that carries input is checked against a schema,
 * and most are handled by a store made for that request around the vector it brings, if any. route
 * wraps every handler so that its result becomes the reply and a refused secret becomes a 422.
 * Memories used here are collected and closed together when the closing signal fires.
 */
import { nonBlankText } from '@common/fieldSchemas';
import { memoryItemKinds } from '@common/memory/memoryRecords';
import { SecretRefusedError } from '@main/memory/memoryInput';
import { episodeSchema, factSchema, procedureSchema } from '@main/memory/recordSchemas';
import { z } from 'zod';
import { Refusal, readBody, readQuery, reply, validate } from '../frame/replies';
import type { CloudContext, RouteGroup } from '../frame/routeGroup';
import { cloudMemory } from './cloudMemory';

/**
 * Either exactly 256 numbers or nothing; without a vector the request's store has none to embed
 * with.
 */
const embedding = z.array(z.number()).length(256).optional();
/**
 * Compared with the clock at each check, not at start-up. The present millisecond itself is
 * allowed.
 */
const pastTime = z.int().refine((time) => time <= Date.now(), 'Must not lie in the future');
const appName = z.string().nullable();
const count = z.int().nonnegative();

const newFact = z.strictObject({
  statement: nonBlankText,
  category: z.string().optional(),
  replacesFactIds: z.array(z.string()).optional(),
  validFrom: pastTime.optional(),
  embedding,
});
const retirement = z.strictObject({ factIds: z.array(z.string()), reason: z.string(), validTo: pastTime.optional() });
const newProcedure = z.strictObject({ title: nonBlankText, steps: nonBlankText, appName, embedding });
const newEpisode = z.strictObject({
  appName,
  userText: z.string().max(800),
  pavuText: z.string().max(1200),
  toolsUsed: z.array(z.string().max(100)).max(100),
  embedding,
});
const profile = z.string().max(4000);
/**
 * Every field may be left out, the query too. Limits may be 0 here, unlike the limit of the GET
 * routes, which must be at least 1.
 */
const recall = z
  .strictObject({
    query: nonBlankText,
    queryEmbedding: embedding,
    factLimit: count,
    procedureLimit: count,
    episodeLimit: count,
    includeHistory: z.boolean(),
    from: z.int(),
    to: z.int(),
  })
  .partial();
const importBatch = z.strictObject({
  profile,
  facts: z.array(factSchema.extend({ embedding }).strict()),
  procedures: z.array(procedureSchema.extend({ embedding }).strict()),
  episodes: z.array(episodeSchema.extend({ embedding }).strict()),
});

/**
 * Query values arrive as text, so '20' becomes 20, while 'abc' becomes NaN and is refused.
 */
const wholeNumber = z.coerce.number().int();
const limited = z.strictObject({ limit: wholeNumber.positive() });

export const memoryRoutes: RouteGroup = ({ api, store, closing }) => {
  // A set, so that a memory used by many requests is closed only once.
  const inUse = new Set<{ close(): void }>();
  closing.addEventListener('abort', () => {
    for (const memory of inUse) memory.close();
  });
  const memoryOf = (context: CloudContext) => {
    const memory = store.of(cloudMemory, context.var.user.id);
    inUse.add(memory);
    return memory;
  };
  const storeOf = (context: CloudContext, vector?: number[]) => memoryOf(context).storeWith(vector);
  // refuseSecrets is the second argument of then, so it sees only failures of the work itself, not
  // of reply. Input errors thrown before a promise exists skip it, which changes nothing because
  // it passes other errors on as they are.
  const route = (method: string, path: string, work: (context: CloudContext) => Promise<unknown>) =>
    api.on(method, `/memory${path}`, (context) => work(context).then(reply, refuseSecrets));

  route('POST', '/facts', async (context) => {
    const fact = await readBody(context, newFact);
    // The store answers with this one vector whatever text it has to embed.
    return factSchema.parse(await storeOf(context, fact.embedding).remember(fact));
  });
  route('POST', '/facts/retire', async (context) => {
    const { factIds, reason, validTo } = await readBody(context, retirement);
    return { count: await storeOf(context).retireFacts(factIds, reason, validTo) };
  });
  route('POST', '/procedures', async (context) => {
    const procedure = await readBody(context, newProcedure);
    return storeOf(context, procedure.embedding).saveProcedure(procedure);
  });
  route('POST', '/episodes', async (context) => {
    const episode = await readBody(context, newEpisode);
    return storeOf(context, episode.embedding).recordEpisode(episode);
  });
  route('PUT', '/profile', async (context) => {
    const { markdown } = await readBody(context, z.strictObject({ markdown: profile }));
    return storeOf(context).setProfile(markdown);
  });
  route('POST', '/dreams', async (context) => {
    const { dreamedAt } = await readBody(context, z.strictObject({ dreamedAt: pastTime }));
    await storeOf(context).markDreamed(dreamedAt);
    return { lastDreamAt: dreamedAt };
  });
  // Goes to the memory itself, since each item brings its own vector. The count is of items
  // received, including ones already held: two facts and one procedure give 3 even on a repeat.
  route('POST', '/import', async (context) => ({
    imported: memoryOf(context).import(await readBody(context, importBatch)),
  }));

  route('POST', '/recall', async (context) => {
    const { query, queryEmbedding, ...options } = await readBody(context, recall);
    return storeOf(context, queryEmbedding).recall(query, options);
  });
  route('GET', '/profile', async (context) => ({ markdown: await storeOf(context).getProfile() }));
  route('GET', '/overview', (context) => storeOf(context).getOverview());
  route('GET', '/stats', (context) => storeOf(context).getStats());
  route('GET', '/export', (context) => storeOf(context).exportAll());
  route('GET', '/facts', (context) => storeOf(context).getActiveFacts(readQuery(context, limited).limit));
  route('GET', '/procedures', (context) => storeOf(context).getProcedures(readQuery(context, limited).limit));
  route('GET', '/episodes', (context) => {
    const { since, limit } = readQuery(context, limited.extend({ since: wholeNumber }));
    return storeOf(context).getEpisodesSince(since, limit);
  });
  route('GET', '/timeline', (context) => {
    const { from, to, limit } = readQuery(context, limited.extend({ from: wholeNumber, to: wholeNumber }));
    return storeOf(context).getTimeline(from, to, limit);
  });

  // Only kinds in memoryItemKinds pass; any other first segment fails validation before the store
  // is touched.
  route('DELETE', '/:kind/:id', (context) => {
    const { kind, id } = validate(z.object({ kind: z.enum(memoryItemKinds), id: z.string() }), context.req.param());
    return storeOf(context).forget(kind, id);
  });
  // The empty path is /memory itself.
  route('DELETE', '', (context) => storeOf(context).clearAll());
};

function refuseSecrets(error: unknown): never {
  throw error instanceof SecretRefusedError ? new Refusal(422, 'SECRET_REFUSED', 'Secrets are not stored') : error;
}
