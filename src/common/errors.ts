export function errorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

/** A caller's own cancellation, which is passed on unchanged and never reported as a failure. */
export function isAbortError(error: unknown): boolean {
  return error instanceof Error && error.name === 'AbortError';
}
