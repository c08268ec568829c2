/*
 * Defines the shapes that requests about places must have. Some schemas also fill in defaults and
 * row ids, so the editing code receives complete values.
 */
import { z } from 'zod';
import { shortId } from '../frame/shortId';

const text = z.string().min(1);
const time = z.iso.datetime();
/**
 * Left out, it becomes an empty list, so changeList can loop over it without a check.
 */
const texts = z.array(text).max(100).default([]);

/** A row of a list or a timeline gets its id here. */
const rowId = z.string().default(() => shortId('row'));

/**
 * Trimming comes before the length checks, so a name of spaces is refused and outer spaces do not
 * count towards the 60.
 */
export const placeCreation = z.strictObject({ name: z.string().trim().min(1).max(60) });

export const placeChanges = z
  .strictObject({
    name: placeCreation.shape.name,
    state: text,
    next: z.string().nullable(),
    nextDueAt: time.nullable(),
    dark: z.boolean(),
  })
  .partial();

export const trailLine = z.strictObject({ text });
export const merge = z.strictObject({ intoId: text });
export const loopCreation = z.strictObject({ kind: z.enum(['due', 'watch', 'waiting']), text, dueAt: time.optional() });
export const loopClosing = z.strictObject({ status: z.enum(['done', 'ended']) });

/**
 * The const type parameters keep each kind as a literal, which lets the union below pick the body
 * type by kind.
 */
function thingOf<const Kind extends string, Body extends z.ZodRawShape>(kind: Kind, body: Body) {
  return z.strictObject({ kind: z.literal(kind), title: text, body: z.strictObject(body) });
}

export const thingContent = z.discriminatedUnion('kind', [
  thingOf('list', { items: z.array(z.strictObject({ id: rowId, text, done: z.boolean() })) }),
  thingOf('doc', { text: z.string() }),
  thingOf('table', { columns: z.array(z.string()), rows: z.array(z.array(z.string())) }),
  thingOf('timeline', {
    events: z.array(z.strictObject({ id: rowId, at: time.nullable(), title: text, done: z.boolean() })),
  }),
  thingOf('watch', {
    target: z.string(),
    condition: z.string(),
    every: z.enum(['hour', 'day', 'week']),
    lastSeen: z.string().nullable(),
    lastCheckedAt: time.nullable(),
    lastHitAt: time.nullable(),
    lastNote: z.string().nullable(),
  }),
]);

/**
 * Takes a placeId or a body, never both, because each shape is strict. The body's own fields are
 * not checked here.
 */
export const thingChange = z.union([z.strictObject({ placeId: text }), z.strictObject({ body: z.looseObject({}) })]);

export const listChanges = z.strictObject({
  add: texts,
  check: texts,
  uncheck: texts,
  remove: texts,
  clearChecked: z.boolean().default(false),
});
export type ListChanges = z.infer<typeof listChanges>;
