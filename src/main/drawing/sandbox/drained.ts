/*
 * Turns the JSON text that a beat leaves behind into a bounded `Drained` record. Text that is
 * missing, too long or not a record becomes an empty result with one explaining note. Otherwise
 * the ops pass through unread, while notes and kept handles are filtered and cut.
 */
import { isRecord, listOf, tryParseJson } from '@common/json';
import { cutTo } from '@common/text';
import { z } from 'zod';
import { type KeptHandle, maximumKeptNames, maximumNameLength, maximumNotesPerBeat } from '../protocol';

/** What a beat left behind. The ops are still unread. */
export interface Drained {
  ops: unknown[];
  notes: string[];
  kept: Record<string, KeptHandle>;
}

const maximumDrainCharacters = 2_000_000;
const maximumNoteLength = 240;

const word = z.string().max(40);
/**
 * Only `id` is required, because `extend` comes after `partial`. One field of the wrong type
 * rejects the whole handle.
 */
const keptHandleSchema = z
  .object({
    kind: word,
    scene: word,
    paper: word,
    type: word,
    shape: word,
    x: z.number(),
    y: z.number(),
    w: z.number(),
    h: z.number(),
    pos: z.array(z.number()).max(3),
    subtitle: z.boolean(),
    isRepeated: z.boolean(),
  })
  .partial()
  .extend({ id: word });

export function nothingDrained(...notes: string[]): Drained {
  return { ops: [], notes, kept: {} };
}

export function unreadableDrain(): Drained {
  return nothingDrained('what was drawn could not be read back');
}

/** A program can write this text itself, by giving every object a `toJSON`. */
export function readDrainText(text: string | null): Drained {
  // The length is tested before parsing, so oversized text is never parsed.
  if (text === null || text.length > maximumDrainCharacters) return nothingDrained('the drawing was too big to show');
  const record = tryParseJson(text);
  if (!isRecord(record)) return unreadableDrain();

  const { ops, notes, kept } = record;
  // Notes are taken from the front, kept names from the end, so the last entries survive the
  // limit.
  return {
    ops: listOf(ops),
    notes: listOf(notes)
      .filter((note) => typeof note === 'string')
      .slice(0, maximumNotesPerBeat)
      .map((note) => cutTo(note, maximumNoteLength)),
    kept: Object.fromEntries(
      Object.entries(isRecord(kept) ? kept : {})
        .slice(-maximumKeptNames)
        .flatMap(([name, value]) => {
          const handle = keptHandleSchema.safeParse(value).data;
          return handle ? [[cutTo(name, maximumNameLength), handle]] : [];
        }),
    ),
  };
}
