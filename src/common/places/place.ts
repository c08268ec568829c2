import { z } from 'zod';
import { textOrNull, validItems } from '../fieldSchemas';
import { clamp01 } from '../numbers';
import { placeThingSchema, placeThingSummarySchema } from './placeThing';

const anyList = z.array(z.unknown());

/** An item that cannot be read, such as one of a newer kind, is left out. What is no list at all is still a failure. */
function readableItems<Item>(item: z.ZodType<Item>) {
  return anyList.pipe(validItems(item));
}

const placeLoopSchema = z.object({
  id: z.string(),
  /** Something with a date, a condition kept in view, or something that needs the user. */
  kind: z.enum(['due', 'watch', 'waiting']),
  text: z.string(),
  dueAt: textOrNull,
  status: z.enum(['open', 'done', 'ended']),
  createdAt: z.string(),
});
export type PlaceLoop = z.infer<typeof placeLoopSchema>;

const placeTrailEntrySchema = z.object({ id: z.string(), at: z.string(), text: z.string() });
export type PlaceTrailEntry = z.infer<typeof placeTrailEntrySchema>;

/** A topic that the user and Pavu keep coming back to. Times are ISO texts. */
export const placeSchema = z.object({
  id: z.string(),
  name: z.string(),
  createdAt: z.string(),
  /** It rests, until later work or the user lights it again. */
  isDark: z.boolean(),
  brightness: z.number().transform(clamp01),
  weight: z.number().transform((weight) => Math.max(0, weight)),
  /** From 0 to 1: how near its soonest due time is. */
  warmth: z.number().transform(clamp01),
  isWorking: z.boolean(),
  isWaitingOnYou: z.boolean(),
  soonestDueAt: textOrNull,
  lastTouchedAt: z.string(),
  /** One line of where things stand. */
  state: textOrNull,
  stateAt: textOrNull,
  next: textOrNull,
  nextDueAt: textOrNull,
  things: readableItems(placeThingSummarySchema),
  openLoops: readableItems(placeLoopSchema),
});
export type Place = z.infer<typeof placeSchema>;

export const placeDetailSchema = placeSchema.extend({
  things: readableItems(placeThingSchema),
  loops: readableItems(placeLoopSchema),
  /** Most recent first. */
  trail: readableItems(placeTrailEntrySchema),
});
export type PlaceDetail = z.infer<typeof placeDetailSchema>;

export const placeListSchema = z
  .object({
    items: anyList,
    /** The cloud is still gathering the first places. */
    seeding: z.boolean().default(false),
  })
  .transform(({ items, seeding }) => {
    const readable = validItems(placeSchema).parse(items);
    return { items: readable, unreadableCount: items.length - readable.length, seeding };
  });
export type PlaceList = z.infer<typeof placeListSchema>;
