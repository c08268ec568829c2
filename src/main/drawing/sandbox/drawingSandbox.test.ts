import { openSandbox } from '@dev/testing/drawingStudio';
import { expect, it } from 'vitest';

it('runs', async () => {
  const s = await openSandbox();
  expect(s.run('const a = range(3); say(a)')).toEqual({
    ops: [{ op: 'say', text: '0,1,2' }],
    notes: [],
    kept: {},
    error: null,
  });
  expect(s.run('say(a.length); throw new Error("x")').error).toBe('x');
});
