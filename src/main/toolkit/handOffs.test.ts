/*
 * Runs tools through a toolkit with a mocked host and checks what is recorded, what reaches the
 * owner and when a consent card appears. The integration cases depend on whether an allowance is
 * used up or kept between calls.
 */
import { toolkitUnderTest } from '@dev/testing/underTest/toolkitUnderTest';
import { pinnedSpokenLanguage } from '@main/voice/recognition/spokenLanguages';
import { expect, it, vi } from 'vitest';

// Each row gives the tool, its input, the recorded summary, the host method and its argument. The
// blank title must arrive as null, and the desk job keeps both lines although only the first is
// recorded.
it.each([
  ['get_tasks', { range: 'today' }, 'get_tasks', 'runMeetingsTool', { type: 'get_tasks', input: { range: 'today' } }],
  ['start_watching', { title: '  ' }, 'start_watching', 'startWatching', null],
  [
    'give_to_desk',
    { task: 'Find it\nthen stop' },
    'gave the desk a job: Find it',
    'giveToDesk',
    { task: 'Find it\nthen stop', place: null },
  ],
  [
    'start_background_agent',
    { role: 'Trip Scout', title: 'hotels', task: 'Find hotels' },
    'sent a spark (trip scout): hotels',
    'startBackgroundAgent',
    { role: 'Trip Scout', title: 'hotels', task: 'Find hotels', useScreenContext: true },
  ],
  [
    'open_spark_result',
    { reveal_in_finder: true },
    'spark: open',
    'handleSparkRequest',
    { kind: 'open', revealInFinder: true },
  ],
] as const)('hands %s to its owner', async (name, input, recorded, owner, handedOver) => {
  const { host, run } = toolkitUnderTest();
  expect(await run(name, input)).toEqual({ text: 'Handed over.' });
  expect(host.recordToolUse.mock.calls).toEqual([[recorded]]);
  // `toEqual` ignores undefined properties, so the missing `spark` and `file` of the open request
  // do not matter.
  expect(host[owner].mock.calls).toEqual([[handedOver]]);
});

it('asks before each message through a connected app, also when their summaries read the same', async () => {
  const { host, run, allow, decline } = toolkitUnderTest();
  const send = vi.fn(async () => ({ text: 'Sent.' }));
  // Both calls share this summary and differ only in their body, so a yes that was matched by
  // summary alone would let the second one through.
  host.prepareIntegrationCall.mockReturnValue({ isOutward: true, actionSummary: 'Mail · Send to Sam', run: send });
  expect(await run('MAIL_SEND', { body: 'yes' }, allow)).toEqual({ text: 'Sent.' });
  expect(await run('MAIL_SEND', { body: 'no' }, decline)).toMatchObject({ isError: true });
  expect(send).toHaveBeenCalledOnce();

  // A refused call is not recorded. The count below stays at two, which includes the declined
  // call, since recording comes before the card.
  host.prepareIntegrationCall.mockReturnValue({ refusal: 'Which account?' });
  expect(await run('MAIL_SEND', {})).toEqual({ text: 'Which account?', isError: true });
  expect(host.recordToolUse).toHaveBeenCalledTimes(2);
});

// A success spends the yes, and so does an unknown outcome, because the call may have been carried
// out; three calls then need three cards. A plain failure keeps the yes, so one card covers all
// three.
it.each([
  [{ text: 'Deleted.' }, 3],
  [{ text: 'Timed out.', isError: true, isOutcomeUnknown: true }, 3],
  [{ text: 'Too many requests.', isError: true }, 1],
])('asks about three equal calls that answer %j %i times', async (answer, cardCount) => {
  const { host, cards, run, allow } = toolkitUnderTest();
  host.prepareIntegrationCall.mockReturnValue({ isOutward: true, actionSummary: 'Delete', run: async () => answer });
  for (let call = 0; call < 3; call++) await run('MAIL_DELETE', { which: 'newest' }, allow);
  expect(cards).toHaveLength(cardCount);
});

// The pin is held outside the toolkit, so it is read back through the recognition module.
it('pins a language', async () => {
  const { text } = await toolkitUnderTest().run('set_language', { language: 'te' });
  expect(text).toBe('Now listening for and replying in Telugu.');
  expect(pinnedSpokenLanguage()).toBe('te');
});
