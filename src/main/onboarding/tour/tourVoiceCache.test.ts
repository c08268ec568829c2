/*
 * These tests drive the clip cache from outside: lines go in through prepare, and clipFor is
 * polled until the background render has written its file. The first test renders through a mock,
 * the other two through the test cloud.
 */
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { strangeAnswers } from '@dev/hostile/hostileAnswers';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { signedInCloud, signIn, testCloud } from '@dev/testing/signedInCloud';
import { expect, it, vi } from 'vitest';
import { TourVoiceCache } from './tourVoiceCache';

const local = { providerId: 'kokoro', voiceId: 'af_heart' } as const;

it('renders each missing line once, one at a time, and goes on after a failure', async () => {
  installFakeDesktop();
  const render = vi.fn(async (text: string) => {
    if (text === 'bad') throw new Error('no voice');
    return new TextEncoder().encode(text);
  });
  const cache = new TourVoiceCache(render);
  cache.prepare(['bad', '[warmly] good', '[warmly] good'], local);
  cache.prepare(['bad', '[warmly] good'], local);
  // The mock is called for 'bad' during prepare itself, while the good line waits for the single
  // local slot. The second prepare finds both paths pending and adds nothing.
  expect(render).toHaveBeenCalledOnce();
  await expect.poll(() => cache.clipFor('[warmly] good', local)).toEqual(new TextEncoder().encode('good'));

  new TourVoiceCache(render).prepare(['[warmly] good'], local);
  // A new instance shares no memory with the first, so the file on disk is what holds the count at
  // two.
  expect(render).toHaveBeenCalledTimes(2);
  expect(cache.clipFor('bad', local)).toBeNull();
  expect(cache.clipFor('[warmly] good', { ...local, voiceId: 'bf_emma' })).toBeNull();
});

it('asks the cloud only when signed in, with voice cues only for a voice that acts them', async () => {
  const cloud = await testCloud();
  const cache = new TourVoiceCache(vi.fn());
  // Without a sign-in the line is dropped, not deferred, so it is missing from the spoken texts
  // below.
  cache.prepare(['too early'], { ...local, providerId: 'fish' });
  await signIn(cloud);
  for (const providerId of ['fish', 'deepgram'] as const) {
    cache.prepare(['[warmly] hey.'], { ...local, providerId });
    await expect.poll(() => cache.clipFor('[warmly] hey.', { ...local, providerId })).not.toBeNull();
  }
  // The same line reaches fish with its cue and deepgram without it.
  expect(cloud.stateOf(cloudVoice).spoken.map(({ text }) => text)).toEqual(['[warmly] hey.', 'hey.']);
});

it("does not keep a proxy's page as a line", async () => {
  const { traffic } = await signedInCloud();
  traffic.intercept('POST /voice/speech', strangeAnswers['a web page']);
  const warn = vi.spyOn(console, 'warn');
  const profile = { ...local, providerId: 'fish' } as const;
  const cache = new TourVoiceCache(vi.fn());
  cache.prepare(['hey.'], profile);
  await expect.poll(() => warn).toHaveBeenCalledWith(expect.stringContaining('Tour clip failed'), expect.anything());
  expect(cache.clipFor('hey.', profile)).toBeNull();
});
