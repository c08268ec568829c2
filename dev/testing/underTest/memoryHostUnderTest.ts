/*
 * Builds a memory host over a companion state with memory turned on, and leaves the moment of the
 * switch to the cloud to the test. `inCloud` is the cloud's own store, so both sides can be
 * compared.
 */
import { emptyCompanionState } from '@common/companion/companionState';
import { CompanionStateStore } from '@main/companion/companionStateStore';
import { MemoryHost } from '@main/memory/memoryHost';
import { accountService } from '@main/shell/cloud/accountService';
import { onTestFinished } from 'vitest';
import { cloudMemory } from '../../cloud/memory/cloudMemory';
import { signedInCloud } from '../signedInCloud';

/** A memory host on this computer's store, beside an empty cloud memory to which `moveToCloud` switches it. */
export async function memoryHostUnderTest() {
  const cloud = await signedInCloud();
  const inCloud = cloud.stateOf(cloudMemory).store;
  await inCloud.clearAll();
  const state = new CompanionStateStore({ ...emptyCompanionState, isMemoryEnabled: true });
  const memory = new MemoryHost(state);
  onTestFinished(() => memory.stop());

  function moveToCloud(): void {
    // The state must change first: `followAccountAndConfig` is given no arguments. The rest of
    // `cloud` is kept.
    state.updateState({ account: accountService.currentState, cloud: { ...state.getState().cloud, hasConfig: true } });
    memory.followAccountAndConfig();
  }
  return { cloud, inCloud, state, memory, moveToCloud };
}
