/*
 * Defines what the model may send to the tools that keep the user's places: their trail, lists,
 * documents, watches and loops. Small field schemas come first and are combined into one object
 * schema per tool, and the names and input types are derived from the keys of that object.
 * pavuTools.ts joins each schema with the description of the same name. The fields of write_thing
 * are flat: all that belong to one kind are optional, and the prefix in their description, such as
 * "Table:", tells the model which kind they go with, so the schema itself accepts rows on a doc.
 */
import { z } from 'zod';
import { dateSchema, textSchema } from './sharedFields';

/**
 * Takes a name or an id as plain text. Whether such a place exists cannot be seen here, so an
 * unknown one still passes the schema.
 */
const placeSchema = textSchema(1, 60).describe('The name or the id of the place, from <places>.');

/**
 * The condition for setting this lives in the description alone, since a schema cannot judge
 * whether a place fits. Tools that read, close or change something in an existing place do not
 * take the field.
 */
const newPlaceSchema = z
  .boolean()
  .optional()
  .describe(
    "Set only to start this place when none in <places> fits, and only for something ongoing, named in one or two of the user's words. Never file into an unrelated place instead.",
  );

/**
 * The message is what the model reads after sending a bad date, because runPavuTool returns failed
 * validation as a result; its two samples show the form to retry with. In file_in_place the field
 * also accepts null, which clears the due date, whereas hold_loop and timeline events accept only
 * a date or nothing.
 */
const localDateSchema = dateSchema('must be a local date like 2026-11-14 or date-time like 2026-11-14T09:00');
/**
 * Shared by add, check, uncheck and remove, so one update_list call can do all four, with up to
 * 100 items each. `describe` returns a new schema, so the text given to one field does not show up
 * on the others.
 */
const listItemsSchema = z.array(textSchema(1, 300)).max(100).optional();
/**
 * Serves the three free-text fields of a watch. An empty string passes, as there is a longest
 * length but no shortest.
 */
const watchTextSchema = z.string().max(500).optional();

/**
 * The base of the four tools that write into a place. `extend` returns a new object schema, so
 * fields added for one tool do not reach the others; a field added here reaches all four.
 */
const writablePlace = z.object({ place: placeSchema, new_place: newPlaceSchema });

/**
 * Only the title is required, so an event whose date is not known yet can still be kept.
 */
const timelineEventSchema = z.object({
  at: localDateSchema.optional().describe('When it happens, as a local date or date-time.'),
  title: textSchema(1, 200).describe('What happens.'),
  done: z.boolean().optional().describe('It has happened already.'),
});

/** The inputs of the place tools, which the companion and the sparks share. */
export const placeToolSchemas = {
  file_in_place: writablePlace.extend({
    line: textSchema(2, 120).optional().describe('One line for the trail on what just happened, under 10 words.'),
    state: textSchema(2, 300)
      .optional()
      .describe('The new "where we are": one plain line, under 20 words, on where things stand.'),
    next: z.string().max(200).nullish().describe('The one next thing. Null when nothing is waiting.'),
    next_due: localDateSchema.nullish().describe('When the next thing is due, in local time. Null clears it.'),
  }),
  update_list: writablePlace.extend({
    list: textSchema(1, 120).describe('The title of the list.'),
    add: listItemsSchema.describe('Items to add.'),
    check: listItemsSchema.describe('Items to tick, named by their text.'),
    uncheck: listItemsSchema.describe('Items to untick, named by their text.'),
    remove: listItemsSchema.describe('Items to remove, named by their text.'),
    clear_checked: z.boolean().optional().describe('Drop every ticked item.'),
    move_to: textSchema(1, 60)
      .optional()
      .describe('Move this list to another place (name or id), when it was filed in the wrong one or the user asks.'),
  }),
  write_thing: writablePlace.extend({
    kind: z.enum(['doc', 'table', 'timeline', 'watch']).describe('What to keep. For a list, use update_list.'),
    title: textSchema(1, 120).describe('A thing of the same title in the place is replaced, or added to with append.'),
    text: z.string().max(20_000).optional().describe('Doc: its text. Markdown is fine.'),
    append: z.boolean().optional().describe('Doc: add the text at the end instead of replacing what is there.'),
    columns: z.array(z.string().max(80)).max(20).optional().describe('Table: the names of the columns.'),
    rows: z
      .array(z.array(z.string().max(500)).max(20))
      .max(500)
      .optional()
      .describe('Table: the rows, each with its cells in column order.'),
    events: z.array(timelineEventSchema).max(200).optional().describe('Timeline: the events, dated where known.'),
    target: watchTextSchema.describe('Watch: what is watched, such as a web address, a listing or a flight.'),
    condition: watchTextSchema.describe('Watch: what to tell the user about, such as a price under some amount.'),
    last_seen: watchTextSchema.describe('Watch: what it showed when it was last looked at.'),
    check_every: z
      .enum(['hour', 'day', 'week'])
      .optional()
      .describe(
        'Watch: how often the desk looks on its own. "day" by default; "hour" only when the user wants it that close.',
      ),
  }),
  hold_loop: writablePlace.extend({
    kind: z
      .enum(['due', 'watch', 'waiting'])
      .describe('due: something with a date. watch: a condition you keep an eye on. waiting: it needs the user.'),
    text: textSchema(2, 200).describe('What is held, in one short line.'),
    due_at: localDateSchema.optional().describe('When it is due, as a local date or date-time.'),
  }),
  close_loop: z.object({
    place: placeSchema,
    loop: textSchema(1, 200).describe('The loop: its id from show_place, or its text.'),
    status: z.enum(['done', 'ended']).describe('done: it was seen to. ended: it no longer matters.'),
  }),
  show_place: z.object({ place: placeSchema }),
  change_place: z.object({
    place: placeSchema,
    rename_to: textSchema(1, 40).optional().describe('The new name.'),
    merge_into: textSchema(1, 60)
      .optional()
      .describe('Another place (name or id): everything moves there and this one goes. Only when the user agreed.'),
    go_dark: z
      .boolean()
      .optional()
      .describe('True lets the place rest: dark, kept, and relit by any later work. False relights it.'),
  }),
};

/**
 * Taken from the keys of the schemas, so adding a tool there makes the compiler ask for its
 * description below. To be offered to the companion it also needs a placeTool line in
 * pavuTools.ts.
 */
export type PlaceToolName = keyof typeof placeToolSchemas;

/**
 * The input after parsing, for one tool: PlaceToolInput<'close_loop'>['status'] is 'done' |
 * 'ended'.
 */
export type PlaceToolInput<Name extends PlaceToolName> = z.infer<(typeof placeToolSchemas)[Name]>;

/**
 * The Record type demands one text per schema and rejects a name without one. These texts also
 * carry rules that a schema cannot express, such as filing quietly, or merging places only when
 * the user agrees.
 */
export const placeToolDescriptions: Record<PlaceToolName, string> = {
  file_in_place:
    'File what you and the user just did into the place from <places> that it belongs to, and keep its "where we are" and its next thing current. Do it quietly; never announce it.',
  update_list:
    'Change a list in a place (shopping, packing, questions to come back to): add, tick, untick or remove items by their text. Adding to a list that does not exist creates it.',
  write_thing:
    'Keep a doc, a table, a timeline or a watch in a place: a study plan, a formula sheet, quiz results, a trip itinerary, a price to keep an eye on. Writing the same title again replaces it. The desk looks at a watch on its own, hourly, daily or weekly.',
  hold_loop:
    'Hold something for a place: a date that is coming (due), a condition to keep in view (watch), or something that waits on the user (waiting).',
  close_loop: 'Close a loop of a place, when it is done or no longer matters.',
  show_place:
    'Read one place in full: where we are, what is next, every list and doc, its loops and its recent trail. For questions such as what is on a list, or where the user left off in a subject.',
  change_place:
    'Rename a place, merge it into another, let it go dark (rest) or relight it. Only when the user asks or agrees.',
};
