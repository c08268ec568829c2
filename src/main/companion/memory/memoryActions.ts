import type { MemoryAction } from '@common/actions/memoryAction';
import { errorMessage } from '@common/errors';
import type { Handlers } from '@common/handlers';
import type { CompanionManager } from '../companionManager';

export function memoryActions({ memory, dreaming, watching }: CompanionManager): Handlers<MemoryAction> {
  return {
    setMemoryEnabled({ enabled }) {
      if (!enabled) {
        watching.cancelWatching('memory paused');
        dreaming.dropRunningPass();
      }
      memory.setMemoryEnabled(enabled);
    },
    forgetMemoryItem: ({ kind, itemId }) => memory.forgetMemoryItem(kind, itemId).catch(warnOfFailedEdit),
    updateMemoryProfile: ({ markdown }) => memory.updateMemoryProfile(markdown).catch(warnOfFailedEdit),
    dreamNow: () => dreaming.dreamNow(),
  };
}

function warnOfFailedEdit(error: unknown): void {
  console.warn('⚠️ Could not change memory:', errorMessage(error));
}
