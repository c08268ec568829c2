/*
 * Checks that a bad id, or an error without a message, comes back as a result with text.
 */
import { expect, it } from 'vitest';
import { cloudId, placeCall, requireArgument } from './pageCalls';

const readPlace = (id: unknown) => placeCall(async () => requireArgument(cloudId, id, 'No place.'));

it('refuses an id that would name another route', async () => {
  // A slash passes, since `pathSegment` encodes it as %2F; dots would survive encoding.
  expect(await readPlace('a/b')).toEqual({ ok: true, value: 'a/b' });
  // The 7 fails for not being a string.
  for (const id of ['', '.', '..', 7]) expect(await readPlace(id)).toEqual({ ok: false, error: 'No place.' });
});

it('has words for a failure that has none', async () => {
  expect(await placeCall(() => Promise.reject(new Error()))).toEqual({
    ok: false,
    error: "Couldn't reach Pavu Cloud.",
  });
});
