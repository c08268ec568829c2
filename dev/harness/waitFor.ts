import { sleep } from '@main/shell/timing';

const pollIntervalMs = 40;
const defaultTimeoutMs = 30_000;

type Missing = null | undefined | false;

/** The first answer of `read` that is not null, undefined or false. `what` names it when it never comes. */
export async function waitFor<Value>(
  what: string,
  read: () => Value | Missing | Promise<Value | Missing>,
  timeoutMs = defaultTimeoutMs,
): Promise<Value> {
  const deadline = Date.now() + timeoutMs;
  while (Date.now() < deadline) {
    const value = await read();
    if (value !== null && value !== undefined && value !== false) return value;
    await sleep(pollIntervalMs);
  }
  throw new Error(`Waited ${timeoutMs} ms in vain for ${what}.`);
}
