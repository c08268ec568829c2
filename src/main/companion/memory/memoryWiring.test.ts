/*
 * Tests memory across its two stores, the one in the cloud and the one on this computer, while
 * routes fail and the configuration comes late. Most tests speak to a companion with a scripted
 * brain, let the real tools run, and then read the stores directly. The setup starts without a
 * configuration, so a test that needs the cloud path from the start calls receiveConfig first.
 * After an outage, resync must be awaited before the cloud is judged.
 */
import { toolCall, waitFor } from '@dev/cloud/brain/replyParts';
import { configuration } from '@dev/cloud/configuration';
import { cloudMemory } from '@dev/cloud/memory/cloudMemory';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { describe, expect, it } from 'vitest';

const allergy = 'The user is allergic to penicillin.';
const taughtSteps = 'taught by the user on Mar 5\n1. open the form';

/** A user whose memory has gone up before, and whose configuration has yet to arrive. */
async function setUp() {
  const { companion, cloud, brain, turnsEnded } = await companionUnderTest();
  const { memory } = companion;
  const inCloud = cloud.stateOf(cloudMemory).store;
  // The cloud store is emptied and the user marked as imported already, so that each test starts
  // with nothing but what it tells.
  await inCloud.clearAll();
  setSetting('cloudMemoryImportedUserIds', [cloud.user.id]);
  const onThisComputer = memory.activeMemoryStore;
  let turnCount = 0;

  /** Gives what the tool answered, once the turn's moment is stored. */
  async function say(words: string, tool?: string, input: object = {}): Promise<string | undefined> {
    // Read before the words are heard, so that the poll below can see the revision rise.
    const { memoryRevision } = companion.getState();
    brain.answer(({ userText }) => userText === words, ...(tool ? [toolCall(tool, input)] : []), 'okay.');
    companion.pushToTalk.hearText(words);
    // The count goes up with each call and covers the whole test, so turns must be started through
    // say for it to stay right.
    await turnsEnded(++turnCount);
    // A turn that forgets is not recorded as a moment, so there is no such rise to wait for.
    if (tool !== 'forget') await expect.poll(() => companion.getState().memoryRevision).toBeGreaterThan(memoryRevision);
    return brain.asked.at(-1)?.toolResults[0]?.text;
  }

  return {
    companion,
    memory,
    cloud,
    brain,
    inCloud,
    onThisComputer,
    say,
    async tell(words: string, statement: string): Promise<string> {
      // The fact's id is taken from the tool's answer, and an answer without one fails the test
      // here and not somewhere later.
      return /f_\w+/.exec((await say(words, 'remember', { statement })) ?? '')?.[0] ?? expect.unreachable();
    },
    async receiveConfig(): Promise<void> {
      const { memoryRevision } = companion.getState();
      // Without own keys nothing is embedded, which no audio page would answer here.
      companion.account.setCloudConfig({ ...cloud.stateOf(configuration), byok: {} });
      await expect.poll(() => companion.getState().memoryRevision).toBeGreaterThan(memoryRevision);
    },
    // Each round of the poll refreshes the stats and then looks at the setting, which is null once
    // nothing is left to bring up to date.
    async resync(): Promise<void> {
      await expect.poll(() => memory.refreshMemoryStats().then(() => getSetting('cloudMemoryResyncSince'))).toBeNull();
    },
    momentsInCloud: async () => (await inCloud.exportAll()).episodes.map(({ userText }) => userText),
  };
}

describe('forgetting a fact', () => {
  // The first route matches no memory call and so stands for the case without an outage. The
  // others cut off all of memory, or only the storing of moments or of facts.
  it.each(['* /nothing', '* /memory/*', 'POST /memory/episodes', 'POST /memory/facts'] as const)(
    'takes along the moment that told it, and leaves none of its own, when %s was down as it was told',
    async (route) => {
      const { cloud, onThisComputer, say, tell, receiveConfig, resync, momentsInCloud } = await setUp();
      await receiveConfig();
      await tell('i keep bees', 'The user keeps bees.');
      // Imports keep failing until after the fact is deleted, so whatever the outage left on this
      // computer can't go up before the forgetting.
      const allowUploads = cloud.traffic.fail('POST /memory/import', 503);
      const endOutage = cloud.traffic.cutOff(route);
      // These words share none with the statement, so the moment can't be found by its wording,
      // only by the fact it is tied to.
      const id = await tell('ich vertrage das nicht', allergy);
      endOutage();
      await tell('i row', 'The user rows.');

      expect(await say('forget my allergy', 'forget', { fact_ids: [id] })).toContain('Permanently deleted');
      await say('thanks');
      allowUploads();
      await resync();

      // Both the moment that told the fact and the request to forget it are missing, while the
      // neighbours on either side stay.
      expect(await momentsInCloud()).toEqual(['i keep bees', 'i row', 'thanks']);
      expect(JSON.stringify(await onThisComputer.exportAll())).not.toMatch(/penicillin|vertrage/);
    },
  );

  it.each([
    ['i am allergic to penicillin', []],
    ['what is the time', ['what is the time']],
  ])('judges "%s", a moment that names no fact, by its words', async (words, momentsLeft) => {
    const { memory, inCloud, say, receiveConfig, momentsInCloud } = await setUp();
    await receiveConfig();
    // The fact is put straight into the cloud, so no turn has told it and no moment carries its
    // id. That leaves only the words to go by, and the fact is retired before it is forgotten.
    const { id } = await inCloud.remember({ statement: allergy });
    await inCloud.retireFacts([id], 'grew out of it');
    await say(words);

    await memory.forgetMemoryItem('fact', id);
    expect(await momentsInCloud()).toEqual(momentsLeft);
  });

  // Two moments touch on the allergy. The one that told it is in the cloud, and the question is
  // asked during the outage, so it waits on this computer. The question names both "allergic" and
  // "penicillin" and would be lost if words decided here.
  it('takes the moment in the cloud that told it, not one on this computer that only asks about it', async () => {
    const { cloud, memory, say, tell, receiveConfig, resync, momentsInCloud } = await setUp();
    await receiveConfig();
    const id = await tell('no penicillin for me', allergy);
    const endOutage = cloud.traffic.cutOff('* /memory/*');
    await say('who else is allergic to penicillin');
    endOutage();

    await memory.forgetMemoryItem('fact', id);
    await resync();
    expect(await momentsInCloud()).toEqual(['who else is allergic to penicillin']);
  });

  // The tool has stored the fact, but the turn is held open by the promise, so its moment is not
  // recorded yet when the fact is forgotten. The end of the turn must not bring the fact back.
  it('leaves no moment of the turn that is still telling it', async () => {
    const { companion, memory, brain, inCloud, receiveConfig, momentsInCloud } = await setUp();
    await receiveConfig();
    const isForgotten = Promise.withResolvers<void>();
    brain.willReply(toolCall('remember', { statement: allergy }), [waitFor(isForgotten.promise), 'okay.']);
    companion.pushToTalk.hearText('no penicillin for me');
    await expect.poll(() => inCloud.getActiveFacts(1)).toHaveLength(1);
    for (const { id } of await inCloud.getActiveFacts(1)) await memory.forgetMemoryItem('fact', id);
    isForgotten.resolve();
    await expect.poll(() => companion.turns.isRunning).toBe(false);

    // Recorded after the turn is over, as a marker: once it has arrived alone, the held turn is
    // seen to have left nothing.
    memory.recordEpisode({ appName: null, userText: 'thanks', pavuText: 'okay.', toolsUsed: [] });
    await expect.poll(momentsInCloud).toEqual(['thanks']);
  });

  it('drops a dream that has read it', async () => {
    const { companion, memory, brain, inCloud, tell, receiveConfig } = await setUp();
    await receiveConfig();
    const id = await tell('no penicillin for me', allergy);
    const isForgotten = Promise.withResolvers<void>();
    // The reply repeats the allergy, as a dream would that read the memory before the fact was
    // forgotten.
    brain.willReply([waitFor(isForgotten.promise), JSON.stringify({ profile: allergy })]);
    const dream = companion.dreaming.dreamNow();
    // Waiting for the background question makes sure that the dream has begun and put its question
    // before the fact goes. Forgetting earlier would not test the race.
    await expect.poll(() => brain.asked.at(-1)?.purpose).toBe('background');

    await memory.forgetMemoryItem('fact', id);
    isForgotten.resolve();
    await dream;
    expect(await inCloud.getProfile()).toBe('');
  });
});

describe('before the configuration arrives', () => {
  it('what is told goes up afterwards, without the profile that this computer once had', async () => {
    const { inCloud, onThisComputer, cloud, tell, receiveConfig, momentsInCloud } = await setUp();
    // The two profiles differ, so the last checks show which one won: the cloud's stays, and the
    // import sends an empty one in place of the stale text.
    await onThisComputer.setProfile('Stale.');
    await inCloud.setProfile('Robin keeps bees.');
    await tell('no penicillin for me', allergy);

    await receiveConfig();
    await expect.poll(momentsInCloud).toEqual(['no penicillin for me']);
    expect(await inCloud.getOverview()).toMatchObject({
      profile: 'Robin keeps bees.',
      facts: [{ statement: allergy }],
    });
    expect(cloud.traffic.received('POST /memory/import')).toMatchObject([{ body: { profile: '' } }]);
  });

  // The configuration never arrives in this test, and the fact exists only in the cloud. Deleting
  // it there must work all the same.
  it('what is forgotten is forgotten in the cloud', async () => {
    const { inCloud, say } = await setUp();
    const { id } = await inCloud.remember({ statement: allergy });
    await say('forget my allergy', 'forget', { fact_ids: [id] });
    expect(await inCloud.getActiveFacts(1)).toEqual([]);
  });
});

describe('during an outage', () => {
  it('a fact is said to be retired only if it will be', async () => {
    const { cloud, inCloud, say, tell, receiveConfig, resync } = await setUp();
    await receiveConfig();
    // One fact is in the cloud and the other is told during the outage, so only the second can be
    // retired while the cloud is out of reach.
    const porto = await tell('i live in porto', 'Lives in Porto.');
    const endOutage = cloud.traffic.cutOff('* /memory/*');
    const bike = await tell('i cycle', 'Cycles.');

    // The answer has to tell the two apart, since the brain passes on what the tool says.
    expect(await say('i moved', 'remember', { statement: 'In Oslo.', replaces_fact_ids: [porto, bike] })).toMatch(
      new RegExp(`In Oslo. \\(${bike} kept as history, .*${porto} could not be marked as outdated`),
    );
    expect(await say('i left', 'mark_outdated', { fact_ids: [porto], reason: 'moved' })).toContain("Couldn't reach");
    endOutage();
    await resync();
    // Only the fact that was said to be kept as history is retired in the end; the other was
    // reported as failed and is not caught up on.
    expect(await inCloud.getRetiredFacts(5)).toMatchObject([{ id: bike }]);
  });

  it('no dream rewrites a profile that it could not read', async () => {
    const { companion, cloud, brain, inCloud, say, receiveConfig } = await setUp();
    await receiveConfig();
    await inCloud.setProfile('Robin keeps bees.');
    await say('i row');
    // Only reading the profile fails. A dream that took the failure for an empty profile would
    // replace the bees with "Rows."
    cloud.traffic.fail('GET /memory/profile', 503);
    brain.willReply(JSON.stringify({ profile: 'Rows.' }));

    await companion.dreaming.dreamNow();
    expect(await inCloud.getProfile()).toBe('Robin keeps bees.');
  });
});

// With the cloud in reach, the tool can see the taught procedure and refuses. During the two
// outages it answers that it saved, and the clash has to be settled when the stores are brought
// together.
it.each([
  ['* /nothing', 'Not saved'],
  ['* /memory/*', 'Saved'],
  ['GET /memory/procedures', 'Saved'],
] as const)('save_procedure spares a taught procedure, also with %s down', async (route, answer) => {
  const { cloud, inCloud, say, receiveConfig, resync } = await setUp();
  await receiveConfig();
  // The title differs from the later one in capitals and a leading space, and must count as the
  // same.
  await inCloud.saveProcedure({ title: 'File Expenses', steps: taughtSteps, appName: null });
  const endOutage = cloud.traffic.cutOff(route);
  expect(await say('file them', 'save_procedure', { title: ' file expenses', steps: '1. guess' })).toContain(answer);
  expect(await say('print it', 'save_procedure', { title: 'print', steps: '1. press it' })).toContain('Saved');
  endOutage();
  await resync();

  // The taught steps have survived the guess in all three cases, and "print", which clashes with
  // nothing, is saved beside them.
  expect(await inCloud.getProcedures(5)).toMatchObject([{ title: 'print' }, { steps: taughtSteps }]);
});
