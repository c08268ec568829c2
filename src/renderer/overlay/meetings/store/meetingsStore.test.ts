/*
 * Checks the meetings store and its edits against a mocked bridge. Every test starts with a
 * signed-in user and a fetched list of two tasks. slowFetch lets a test decide when an answer
 * arrives, so that answers can be made to cross each other or a sign-out. The tests then look at
 * the cache entries or at the actions sent.
 */
import { emptyCompanionState } from '@common/companion/companionState';
import { makeTask } from '@dev/cloud/meetings/cloudTasks';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { beforeEach, expect, it, vi } from 'vitest';
import { removeTask, updateTask } from './edits';
import { fetchMeeting, fetchTasks, queryKey, useMeetingsStore } from './meetingsStore';

const bridge = { listTasks: vi.fn(), getMeeting: vi.fn(), sendAction: vi.fn() };
const own = makeTask({ id: 'own', title: 'Pay' });
/**
 * A source of 'brief' is neither 'manual' nor 'voice', so removing this one must dismiss it.
 */
const briefed = makeTask({ id: 'briefed', title: 'Answer', source: 'brief' });
const entry = () => useMeetingsStore.getState().tasksByQuery.get(queryKey({}));

function becomeUser(userId: string | null): void {
  useCompanionStore.setState({
    companionState: { ...emptyCompanionState, account: { ...emptyCompanionState.account, userId } },
  });
}

/** Starts a fetch, and gives the way to answer it. */
function slowFetch() {
  const answer = Promise.withResolvers();
  bridge.listTasks.mockReturnValueOnce(answer.promise);
  const fetched = fetchTasks({});
  return (result: object) => {
    answer.resolve(result);
    // Handing back the fetch lets the caller wait until the store has dealt with the answer.
    return fetched;
  };
}

beforeEach(async () => {
  vi.stubGlobal('pavu', bridge);
  becomeUser('user');
  await slowFetch()({ ok: true, value: [own, briefed] });
});

it('keeps the list through a refetch and its failure, and drops an answer that was overtaken', async () => {
  const answerOlder = slowFetch();
  expect(entry()).toMatchObject({ status: 'ready', value: [own, briefed] });
  await slowFetch()({ ok: false, error: 'Down' });
  // The older request is no longer the wanted one, so its empty list must not replace the two
  // tasks.
  await answerOlder({ ok: true, value: [] });
  expect(entry()).toEqual({ status: 'error', error: 'Down', value: [own, briefed] });
});

it.each([
  [{ ok: true, value: null }, 'This meeting is gone.'],
  [{ ok: false, error: 'Down' }, 'Down'],
])('shows the answer %j about a meeting as "%s"', async (answer, error) => {
  bridge.getMeeting.mockResolvedValueOnce(answer);
  await fetchMeeting('m');
  expect(useMeetingsStore.getState().detailsById.get('m')).toEqual({ status: 'error', value: null, error });
});

it('forgets everything at a sign-out, also what is still on its way', async () => {
  const answer = slowFetch();
  becomeUser(null);
  await answer({ ok: true, value: [own] });
  expect(entry()).toBeUndefined();
});

it('shows edits at once; deletes the user’s own task and dismisses any other', () => {
  updateTask('own', { status: 'done' });
  // A change without a status must leave the completedAt of the first change alone.
  updateTask('own', { title: 'Paid' });
  expect(entry()?.value?.[0]).toMatchObject({ title: 'Paid', completedAt: expect.any(String) });

  // The two updates above sent actions as well, which would otherwise show up in the list below.
  bridge.sendAction.mockClear();
  removeTask(own);
  removeTask(briefed);
  expect(entry()?.value).toEqual([]);
  expect(bridge.sendAction.mock.calls.flat()).toEqual([
    { type: 'deleteTask', taskId: 'own' },
    { type: 'updateTask', taskId: 'briefed', changes: { status: 'dismissed' } },
  ]);
});
