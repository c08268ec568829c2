import type { CompanionState } from '@common/companion/companionState';
import { create } from 'zustand';

/** The latest state of the app; `null` until the first one has arrived. */
export const useCompanionStore = create<{ companionState: CompanionState | null }>(() => ({ companionState: null }));

/** The slice of the state that a view shows; `undefined` until the first state has arrived. */
export function useCompanionState<Slice>(select: (state: CompanionState) => Slice): Slice | undefined {
  return useCompanionStore(({ companionState }) => (companionState ? select(companionState) : undefined));
}

/** Keeps the store current for the life of the page. */
export function startCompanionStateSync(): void {
  pavu.onCompanionState((companionState) => useCompanionStore.setState({ companionState }));
  void pavu.getCompanionState().then((initialState) => {
    // A push that overtook this answer is at least as new.
    useCompanionStore.setState(({ companionState }) => ({ companionState: companionState ?? initialState }));
  });
}
