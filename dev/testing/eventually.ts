import { vi } from 'vitest';

/** Long enough for a busy machine; a wait ends as soon as what it waits for holds. */
const patience = { timeout: 20_000, interval: 10 };

/** What `check` gives once it no longer throws. */
export const eventually = <Value>(check: () => Value | Promise<Value>) => vi.waitFor(check, patience);

/** The first truthy answer of `read`. */
export const until = <Value>(read: () => Value | Promise<Value>) => vi.waitUntil(read, patience);
