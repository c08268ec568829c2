import { z } from 'zod';
import { textOrNull } from '../fieldSchemas';

const placeThingKinds = ['list', 'doc', 'table', 'timeline', 'watch'] as const;
export type PlaceThingKind = (typeof placeThingKinds)[number];

/** A thing as the list of places names it, without its body. */
export const placeThingSummarySchema = z.object({
  id: z.string(),
  kind: z.enum(placeThingKinds),
  title: z.string(),
  summary: z.string().default(''),
});

const listBody = z.object({ items: z.array(z.object({ id: z.string(), text: z.string(), done: z.boolean() })) });
const docBody = z.object({ text: z.string() });
const tableBody = z.object({ columns: z.array(z.string()), rows: z.array(z.array(z.string())) });
const timelineBody = z.object({
  events: z.array(z.object({ id: z.string(), at: textOrNull, title: z.string(), done: z.boolean() })),
});
const watchBody = z.object({
  /** What is watched: a page, a listing, a flight. */
  target: z.string(),
  /** What to tell the user about. */
  condition: z.string(),
  lastSeen: textOrNull,
  lastCheckedAt: textOrNull,
  every: z.enum(['hour', 'day', 'week']).catch('day'),
  lastHitAt: textOrNull,
  lastNote: textOrNull,
});

export const placeThingSchema = z.discriminatedUnion('kind', [
  placeThingSummarySchema.extend({ kind: z.literal('list'), body: listBody }),
  placeThingSummarySchema.extend({ kind: z.literal('doc'), body: docBody }),
  placeThingSummarySchema.extend({ kind: z.literal('table'), body: tableBody }),
  placeThingSummarySchema.extend({ kind: z.literal('timeline'), body: timelineBody }),
  placeThingSummarySchema.extend({ kind: z.literal('watch'), body: watchBody }),
]);
export type PlaceThing = z.infer<typeof placeThingSchema>;
export type PlaceThingOf<Kind extends PlaceThingKind> = Extract<PlaceThing, { kind: Kind }>;
export type PlaceThingSummary = z.infer<typeof placeThingSummarySchema>;

/** Ids of a list's items. */
export interface PlaceListChanges {
  check?: string[];
  uncheck?: string[];
  remove?: string[];
}
