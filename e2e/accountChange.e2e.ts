/*
 * Signs one user out and another in while work of the first is still under way, then looks for
 * traces of the first in what the second can see or sends. What belongs to the first user carries
 * one telltale word, so a search for it is enough. `holdNextAnswer` makes the late arrivals
 * certain: the cloud serves a request before the hand-over, and its answer reaches the app after
 * it. The checks are mostly soft, so one run reports every place where the word turns up.
 */
import { draw, waitFor as heldUntil } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import type { Route } from '@dev/cloud/frame/traffic';
import { phone } from '@dev/cloud/phoneRelay';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import type { StandInCloud } from '@dev/cloud/standInCloud';
import { controlCenter } from '@dev/harness/controlCenter';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { waitFor } from '@dev/harness/waitFor';
import { expect, test } from './fixtures';

/** All that is the first user's alone has this word in it. */
const secret = /quokka/i;

test.use({ pavuOptions: { desktop: { isReducedMotion: true, framesPerSecond: 10 } } });
test.beforeEach(({ cloud }) => {
  cloud.stateOf(cloudVoice).charactersPerSecond = 300;
});

/** Lets the route's next request be served, and keeps its answer on the way until `release`. */
function holdNextAnswer(cloud: StandInCloud, route: Route) {
  // `served` tells the test that the cloud has done its part; `released` tells the cloud that it
  // may answer. Just one request is held, and later ones to the route pass.
  const served = Promise.withResolvers<void>();
  const released = Promise.withResolvers<void>();
  cloud.traffic.intercept(
    route,
    async (_, proceed) => {
      const answer = await proceed();
      served.resolve();
      await released.promise;
      return answer;
    },
    { times: 1 },
  );
  return { served: served.promise, release: released.resolve };
}

/**
 * Waits for the signed-out state before signing in, so the two accounts change in separate steps.
 * Voice speed is kept per user and has to be set again for the new one.
 */
async function handOver(pavu: RunningPavu, cloud: StandInCloud) {
  const nextUser = cloud.accounts.addUser('Sam Second');
  cloud.stateOf(cloudVoice, nextUser).charactersPerSecond = 300;
  await pavu.send({ type: 'signOut' });
  await pavu.waitForState(({ account }) => !account.isSignedIn);
  await pavu.signIn(nextUser.id);
  await controlCenter(pavu).waitFor();
  return nextUser;
}

function sentAs(userId: string, cloud: StandInCloud, route?: Route): string[] {
  return cloud.traffic
    .received(route)
    .filter((request) => request.userId === userId)
    .map(({ method, path, query, body }) => {
      // Bytes are decoded first, since `JSON.stringify` would turn them into numbers, in which no
      // word can be found.
      const text = body instanceof Uint8Array ? new TextDecoder().decode(body) : body;
      return `${method} ${path} ${JSON.stringify([query, text])}`;
    });
}

async function expectNothingShown(pavu: RunningPavu): Promise<void> {
  // Sparks and call history stay across accounts, so these two parts may hold the word and are
  // left out of the search.
  const { agents: _keptHere, whisper: _keptHereToo, ...state } = await pavu.state();
  // `match` gives null when the word is absent; otherwise the failure shows up to 40 characters
  // before each hit.
  expect.soft(JSON.stringify(state).match(/.{0,40}quokka/gi)).toBeNull();
  for (const frame of pavu.display().frames()) expect.soft(await frame.getByText(secret).count(), frame.url()).toBe(0);
}

test("a turn, a spark and late answers of one account don't reach the next", async ({ pavu, cloud }) => {
  const brain = cloud.stateOf(standInBrain);
  const restOfAnswer = Promise.withResolvers<void>();
  const card = draw("const p = paper({ title: 'quokka' }); say('your quokka is well.'); p.flow(['a', 'b']);");
  // The answer has a drawing, a wait and a last sentence, so the turn is still open when the user
  // changes.
  brain.answer(/how is my/, [card, heldUntil(restOfAnswer.promise), 'the quokka sleeps.']);

  await pavu.ask('remember that my pet is called Quokka');
  await pavu.waitForLog(/Vocabulary: .*Quokka/);
  await pavu.send({ type: 'openMemoryWindow' });
  await pavu.window('memory').getByText(secret).waitFor();
  const agentId = (await pavu.bridge('spawnAgent', 'Compare standing desks', false)) ?? '';
  await pavu.waitForState(({ agents }) => agents.summaries[0]?.status === 'needs_you');
  await pavu.hear('how is my quokka');
  await pavu.overlay.getByRole('figure', { name: 'quokka' }).waitFor();

  // Both holds are in place before the resume event and the due task that set off these requests.
  const phoneTasks = holdNextAnswer(cloud, 'GET /me/tasks/pending');
  const reminder = holdNextAnswer(cloud, 'PATCH /tasks/*');
  cloud.stateOf(phone).tasks.push({ id: 'pt_1', text: 'find a vet for the quokka' });
  await pavu.process.control('emitPowerEvent', 'resume');
  await pavu.send({ type: 'addTask', title: 'Feed the quokka', remindAt: new Date().toISOString() });
  // From here on both answers exist, made for the first user, and are only waiting to be
  // delivered.
  await Promise.all([phoneTasks.served, reminder.served]);
  // The memory window gets nothing new to show in the place of the old.
  cloud.traffic.hold('GET /memory/overview');
  cloud.traffic.hold('GET /memory/stats');

  const nextUser = await handOver(pavu, cloud);
  // The next user is signed in by now, so the rest of the turn and both answers arrive under the
  // wrong account.
  restOfAnswer.resolve();
  phoneTasks.release();
  reminder.release();
  // Touches the first user's spark as the next user; the check on `/me/sparks/events` below
  // expects that nothing is sent for it.
  await pavu.send({ type: 'markAgentSeen', agentId });
  await pavu.send({ type: 'closeSettingsBox' });
  await expectNothingShown(pavu);

  const { received } = cloud.stateOf(recognizer, nextUser);
  // Waits for a list that is not empty, or the check of its words below could pass with nothing to
  // look at.
  await pavu.holdShortcut(() =>
    waitFor('the recognizer to be told what to expect', () => received[0]?.keyterms.length),
  );
  await pavu.ask('what did I ask before?');
  expect.soft(received[0]?.keyterms.join()).not.toMatch(secret);
  expect.soft(sentAs(nextUser.id, cloud).filter((request) => secret.test(request))).toEqual([]);
  expect.soft(sentAs(nextUser.id, cloud, 'POST /me/sparks/events')).toEqual([]);
  expect.soft(JSON.stringify((await pavu.process.control('record')).notifications)).not.toMatch(secret);
  // The spark is kept in the list, but stopped.
  expect((await pavu.state()).agents.summaries).toMatchObject([{ id: agentId, status: 'stopped' }]);
});

test("a call and a recording of one account don't reach the next, and the calls stay in the history", async ({
  pavu,
  cloud,
}) => {
  const brain = cloud.stateOf(standInBrain);
  const writeUp = { title: 'The first call', summary: 'About a pet.', tasks: ['Feed the quokka'] };
  brain.answer(({ userText }) => userText.includes('what pavu whispered'), JSON.stringify(writeUp));
  // Waits for the finished reply, so that the next `/brain/messages` request to be held is the
  // write-up and not this answer.
  async function beginCall(): Promise<void> {
    await pavu.send({ type: 'startWhisper' });
    await pavu.waitForState(({ whisper }) => whisper.phase === 'on');
    await pavu.send({ type: 'whisperAsk', text: 'what does a quokka eat' });
    await pavu.waitForState(({ whisper }) => whisper.replies[0]?.text && !whisper.isThinking);
  }
  async function beginRecording(): Promise<number> {
    await pavu.send({ type: 'startMeetingNotes', title: 'Quokka care' });
    const { meetings } = await pavu.waitForState(({ meetings }) => meetings.recording.phase === 'recording');
    return meetings.recording.startedAt ?? 0;
  }

  // One call is being written up, and one recording sent, while another of each is under way.
  const longEnoughAt = (await beginRecording()) + 6000;
  await beginCall();
  // The limit is the recording's start plus 6000 ms: one begun at 10,000 is stopped after 16,000.
  await expect.poll(Date.now).toBeGreaterThan(longEnoughAt);
  // Set up before the two stops, which bring about the requests.
  const lateAnswers = [holdNextAnswer(cloud, 'POST /brain/messages'), holdNextAnswer(cloud, 'POST /meetings')];
  await pavu.send({ type: 'stopWhisper' });
  await pavu.send({ type: 'stopMeetingNotes' });
  await Promise.all(lateAnswers.map(({ served }) => served));
  // The first recording and call are stopped but unanswered; these second ones are still running
  // at the hand-over.
  await beginRecording();
  await beginCall();

  const nextUser = await handOver(pavu, cloud);
  for (const { release } of lateAnswers) release();
  // The upload's log line shows that its late answer was dealt with, so the checks below do not
  // run too early.
  await pavu.waitForLog(/Meeting upload/);
  const { whisper, meetings } = await pavu.waitForState(({ whisper }) =>
    whisper.history.some(({ title }) => title === writeUp.title),
  );
  // One call was stopped by hand, the other was still on when the user signed out; both are kept.
  expect(whisper.history).toHaveLength(2);
  expect.soft(whisper).toMatchObject({ phase: 'off', replies: [], lastSession: null });
  expect.soft(meetings).toMatchObject({ recording: { phase: 'idle', error: null }, processingMeetingIds: [] });
  await expectNothingShown(pavu);
  expect.soft(sentAs(nextUser.id, cloud).filter((request) => secret.test(request))).toEqual([]);
});
