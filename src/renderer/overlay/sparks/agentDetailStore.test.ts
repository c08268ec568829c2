/*
 * Tests the detail store through a stubbed bridge and fake timers, so that events, delays and
 * replies happen in a fixed order. Each test starts a page of its own, watches spark 'a', emits
 * events and then looks at the fetches or at the stored state.
 */
import type { AgentEvent } from '@common/sparks/agentsState';
import { expect, onTestFinished, test, vi } from 'vitest';

async function startPage() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const bridge = {
    onAgentEvent: vi.fn<(listener: (event: AgentEvent) => void) => void>(),
    getAgentDetail: vi.fn(async () => ({ task: 'Find desks', streamingText: 'So far' })),
  };
  vi.stubGlobal('pavu', bridge);
  // The store keeps its watcher counts, timers and event subscription at module level, so without
  // a fresh import they would leak from one test into the next.
  vi.resetModules();
  const { watchAgent, useAgentDetailStore } = await import('./agentDetailStore');
  return {
    watchAgent,
    getAgentDetail: bridge.getAgentDetail,
    emit: (event: AgentEvent) => bridge.onAgentEvent.mock.calls.map(([listener]) => listener(event)),
    shown() {
      const { detailsById, streamingTextById } = useAgentDetailStore.getState();
      return [detailsById.get('a')?.task, streamingTextById.get('a')];
    },
  };
}

test('a stream of changes is fetched every 60 ms, for as long as anybody watches', async () => {
  const { watchAgent, getAgentDetail, emit } = await startPage();
  async function fetchesForSixChanges() {
    getAgentDetail.mockClear();
    for (let change = 0; change < 6; change++) {
      emit({ type: 'changed', agentId: 'a' });
      await vi.advanceTimersByTimeAsync(20);
    }
    // The changes come at 0, 20, 40, 60, 80 and 100 ms. The timer set at 0 fires at 60, the change
    // at 60 sets another that fires at 120, and so there are two fetches.
    return getAgentDetail.mock.calls.length;
  }
  const leaveHeader = watchAgent('a');
  const leaveChat = watchAgent('a');
  expect(await fetchesForSixChanges()).toBe(2);
  leaveHeader();
  expect(await fetchesForSixChanges()).toBe(2);
  leaveChat();
  expect(await fetchesForSixChanges()).toBe(0);
});

test('a detail replaces the words streamed before it, outlasts a failed fetch, and goes with its spark', async () => {
  const { watchAgent, getAgentDetail, emit, shown } = await startPage();
  const leavers = [watchAgent('a'), watchAgent('a')];
  // Had the reply been appended and not put in its place, the text would begin with "farSo far".
  emit({ type: 'textDelta', agentId: 'a', text: 'far' });
  await vi.runAllTimersAsync();
  emit({ type: 'textDelta', agentId: 'a', text: ', so good' });
  await vi.runAllTimersAsync();
  expect(shown()).toEqual(['Find desks', 'So far, so good']);

  getAgentDetail.mockRejectedValueOnce(new Error('gone away'));
  emit({ type: 'changed', agentId: 'a' });
  await vi.runAllTimersAsync();
  expect(shown()).toEqual(['Find desks', 'So far, so good']);

  // Everybody leaves first, to show that a removal is heeded for an unwatched spark too.
  for (const leave of leavers) leave();
  emit({ type: 'removed', agentId: 'a' });
  expect(shown()).toEqual([undefined, undefined]);
});
