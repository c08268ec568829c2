/*
 * Checks that the first answer fills the store only if no pushed state got there before it.
 */
import { type CompanionState, emptyCompanionState } from '@common/companion/companionState';
import { describe, expect, it, vi } from 'vitest';
import { startCompanionStateSync, useCompanionStore } from './companionStore';

describe('the state mirror', () => {
  it.each([
    { pushed: [], shown: 'answer' },
    { pushed: ['newer'], shown: 'newer' },
  ])('shows "$shown" when $pushed was pushed before the first answer', async ({ pushed, shown }) => {
    // Already resolved, yet its `then` callback runs only after the synchronous code, so the
    // pushes in the loop below still come first.
    const answer = Promise.resolve({ ...emptyCompanionState, captionText: 'answer' });
    const onCompanionState = vi.fn<(push: (state: CompanionState) => void) => void>();
    vi.stubGlobal('pavu', { onCompanionState, getCompanionState: () => answer });
    // The store is shared by the whole module; without this reset the second case would start with
    // the first one's caption.
    useCompanionStore.setState({ companionState: null });

    startCompanionStateSync();
    for (const captionText of pushed) onCompanionState.mock.lastCall?.[0]({ ...emptyCompanionState, captionText });
    await answer;

    expect(useCompanionStore.getState().companionState?.captionText).toBe(shown);
  });
});
