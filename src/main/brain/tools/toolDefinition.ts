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

export function toModelJSONSchema(inputSchema: z.ZodType): Record<string, unknown> {
  return simplifyRecord(z.toJSONSchema(inputSchema));
}

function simplifyRecord(schema: object): Record<string, unknown> {
  return Object.fromEntries(
    Object.entries(schema)
      .filter(([key]) => !validationOnlyKeys.has(key))
      .map(([key, value]) => [key === 'oneOf' ? 'anyOf' : key, simplify(value)]),
  );
}

function simplify(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(simplify);
  return isRecord(value) ? simplifyRecord(value) : value;
}

export function describeInvalidArguments(toolName: string, error: z.ZodError): string {
  const problems = error.issues.map(({ path, message }) => `${path.join('.') || 'input'}: ${message}`);
  return `Invalid arguments for ${toolName}: ${problems.join('; ')}`;
}
