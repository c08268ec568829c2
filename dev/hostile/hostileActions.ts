import { z } from 'zod';
import { hostileValues, markup } from './hostileValues';

type Fields = Record<string, unknown>;

/** Ids of things that exist, by the name of the field that takes them, so that an action gets past its look-up. */
export type KnownIds = Record<string, string>;

/**
 * For every action of the union: each field in turn with each hostile value, while the others hold values that pass.
 * An action that has no fields is given one that it does not know.
 */
export function hostileActions(schema: z.core.$ZodType, knownIds: KnownIds): Fields[] {
  if (schema instanceof z.ZodUnion) return schema.options.flatMap((option) => hostileActions(option, knownIds));
  const { type, ...shape } = shapeOf(schema) ?? {};
  if (!(type instanceof z.ZodLiteral)) throw new Error('An action is a record with a `type`.');
  const variants = Object.keys(shape).length > 0 ? spoiledRecords(shape, knownIds) : [{ stranger: markup }];
  return variants.map((fields) => ({ ...fields, type: type.value }));
}

function spoiledRecords(shape: z.core.$ZodShape, knownIds: KnownIds): Fields[] {
  const sound = soundRecord(shape, knownIds);
  return Object.entries(shape).flatMap(([name, field]) => {
    const nested = spoiledRecords(shapeOf(field) ?? {}, knownIds);
    return [...hostileValues, ...nested].map((value) => ({ ...sound, [name]: value }));
  });
}

function soundRecord(shape: z.core.$ZodShape, knownIds: KnownIds): Fields {
  const soundValue = (name: string, field: z.core.$ZodType) => {
    const inner = shapeOf(field);
    if (inner) return soundRecord(inner, knownIds);
    if (field instanceof z.ZodEnum) return field.options[0];
    return [knownIds[name], markup, true, 1].find((candidate) => z.safeParse(field, candidate).success);
  };
  return Object.fromEntries(Object.entries(shape).map(([name, field]) => [name, soundValue(name, field)]));
}

/** The fields of a record, seen through whatever wraps it. */
function shapeOf(schema: z.core.$ZodType): z.core.$ZodShape | undefined {
  if (schema instanceof z.ZodObject) return schema.shape;
  if (schema instanceof z.ZodPipe) return shapeOf(schema.in) ?? shapeOf(schema.out);
  return schema instanceof z.ZodPrefault || schema instanceof z.ZodOptional ? shapeOf(schema.unwrap()) : undefined;
}
