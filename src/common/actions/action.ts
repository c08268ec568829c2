import { z } from 'zod';

/** The schema of one kind of action: its `type` and its fields. */
export function action<const Type extends string>(type: Type): z.ZodObject<{ type: z.ZodLiteral<Type> }>;
export function action<const Type extends string, Fields extends z.ZodRawShape>(
  type: Type,
  fields: Fields,
): z.ZodObject<{ type: z.ZodLiteral<Type> } & Fields>;
export function action(type: string, fields: z.ZodRawShape = {}) {
  return z.object({ type: z.literal(type), ...fields });
}
