export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

export function listOf(value: unknown): unknown[] {
  return Array.isArray(value) ? value : [];
}

export function oneOf<const Option>(value: unknown, options: readonly Option[], fallback: NoInfer<Option>): Option {
  return options.find((option) => option === value) ?? fallback;
}

/** The value that `text` holds, or `undefined` when it is not JSON. */
export function tryParseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** From the first "{" to the last "}": the object in a model's answer, without the prose or code fence around it. */
export function outermostBraces(text: string): string | null {
  const start = text.indexOf('{');
  const end = text.lastIndexOf('}');
  return start >= 0 && end > start ? text.slice(start, end + 1) : null;
}
