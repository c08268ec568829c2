import { type DeskFrame, type DeskLiveState, idleDeskLiveState } from '@common/desk/deskLive';
import { create } from 'zustand';

/**
 * The take-over as the main process last told it. It outlives the panel: the box folds away when the user goes to
 * fetch a code, and the relay sends a picture only when the page changes, so one that is missed never comes again.
 */
export const useTakeOverStore = create<{ live: DeskLiveState; frame: DeskFrame | null }>(() => ({
  live: idleDeskLiveState,
  frame: null,
}));

let hasStartedSync = false;

export function startTakeOverSync(): void {
  if (hasStartedSync) return;
  hasStartedSync = true;
  pavu.onDeskLiveState(setLive);
  pavu.onDeskLiveFrame((frame) => useTakeOverStore.setState({ frame }));
  void pavu.getDeskLiveState().then(setLive);
}

function setLive(live: DeskLiveState): void {
  useTakeOverStore.setState(live.status === 'idle' ? { live, frame: null } : { live });
}
