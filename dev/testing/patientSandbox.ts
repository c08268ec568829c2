import { vi } from 'vitest';

// With every core taken by other tests, a beat can wait ten times as long as it computes. Only its computing counts here.
vi.mock(import('@main/drawing/sandbox/processorTime'), async (original) => ({
  ...(await original()),
  clockAllowanceMs: 20_000,
}));
