import { tryParseJson } from '@common/json';
import type { z } from 'zod';
import type { CloudContext } from './routeGroup';

interface FieldProblem {
  path: string;
  message: string;
}

/** Thrown by a route to answer with the cloud's error body. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    message: string,
    readonly details?: FieldProblem[],
  ) {
    super(message);
  }

  toResponse(): Response {
    const { status, code, message, details } = this;
    return Response.json({ statusCode: status, code, message, details }, { status });
  }
}

export function notFound(what: string): Refusal {
  return new Refusal(404, 'NOT_FOUND', `${what} not found`);
}

/** A successful answer in its envelope. */
export function reply(data: unknown = null): Response {
  return Response.json({ data });
}

export function validate<Value>(schema: z.ZodType<Value>, input: unknown): Value {
  const parsed = schema.safeParse(input);
  if (parsed.success) return parsed.data;
  const details = parsed.error.issues.map(({ path, message }) => ({ path: path.join('.'), message }));
  throw new Refusal(400, 'VALIDATION_FAILED', 'Validation failed', details);
}

/** Pass a `z.strictObject`, so that a misspelt field fails here as it would with the real service. */
export async function readBody<Body>(context: CloudContext, schema: z.ZodType<Body>): Promise<Body> {
  if (!context.req.header('content-type')?.startsWith('application/json')) {
    throw new Refusal(415, 'UNSUPPORTED_MEDIA_TYPE', 'The body must be JSON');
  }
  return validate(schema, tryParseJson(await context.req.text()));
}

export function readQuery<Query>(context: CloudContext, schema: z.ZodType<Query>): Query {
  return validate(schema, context.req.query());
}
