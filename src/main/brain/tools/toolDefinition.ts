import { isRecord } from '@common/json';
import { z } from 'zod';

export type ToolDefinition<Name extends string = string, Schema extends z.ZodType = z.ZodType> = {
  name: Name;
  /** What the brain reads about when and how to use the tool. */
  description: string;
  inputSchema: Schema;
  /** Acts on the computer, and so needs computer use. */
  isActing?: boolean;
  isSparkTool?: boolean;
  isMeetingsTool?: boolean;
  isWhisperTool?: boolean;
  isDeskTool?: boolean;
};

/** Keeps the name and the schema as exact types, from which the union of tool calls is derived. */
export function defineTool<const Name extends string, Schema extends z.ZodType>(
  definition: ToolDefinition<Name, Schema>,
): ToolDefinition<Name, Schema> {
  return definition;
}

/** Enforced when a call runs. In the brain's schema they would only cost tokens on every request. */
const validationOnlyKeys = new Set([
  '$schema',
  'maxLength',
  'minLength',
  'maxItems',
  'minItems',
  'additionalProperties',
]);

/** A spark writes long inputs on its own, so its brain is told the limits (`keepsLimits`). */
export function toModelJSONSchema(inputSchema: z.ZodType, { keepsLimits = false } = {}): Record<string, unknown> {
  return simplifyRecord(z.toJSONSchema(inputSchema), keepsLimits ? new Set(['$schema']) : validationOnlyKeys);
}

function simplifyRecord(schema: object, droppedKeys: ReadonlySet<string>): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(schema)
      .filter(([key]) => !droppedKeys.has(key))
      .map(([key, value]) => [key === 'oneOf' ? 'anyOf' : key, simplify(value, droppedKeys)]),
  );
}

function simplify(value: unknown, droppedKeys: ReadonlySet<string>): unknown {
  if (Array.isArray(value)) return value.map((item) => simplify(item, droppedKeys));
  return isRecord(value) ? simplifyRecord(value, droppedKeys) : value;
}

export function describeInvalidArguments(toolName: string, error: z.ZodError): string {
  const problems = error.issues.map(({ path, message }) => `${path.join('.') || 'input'}: ${message}`);
  return `Invalid arguments for ${toolName}: ${problems.join('; ')}`;
}
