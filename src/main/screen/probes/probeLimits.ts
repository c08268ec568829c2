import { secondMs } from '@common/durations';

// The probes lie on the path of a spoken turn, so each gives up early.
export const frontAppTimeoutMs = 1500;
export const focusTimeoutMs = 1200;
export const hitTimeoutMs = 2500;
export const controlsTimeoutMs = 2500;
export const readTimeoutMs = 4 * secondMs;

/** The longest text that is read from a focused field. */
export const maximumValueLength = 2000;
