/*
 * Carries out the memory switch and the request to dream now through the companion's managers.
 */
import type { MemoryAction } from '@common/actions/memoryAction';
import type { Handlers } from '@common/handlers';
import type { CompanionManager } from '../companionManager';

export function memoryActions({ memory, dreaming, watching }: CompanionManager): Handlers<MemoryAction> {
  return {
    setMemoryEnabled({ enabled }) {
      // Stopped before the switch goes off, so that neither outlasts the pause.
      if (!enabled) {
        watching.cancelWatching('memory paused');
        dreaming.dropRunningPass();
      }
      memory.setMemoryEnabled(enabled);
    },
    dreamNow: () => dreaming.dreamNow(),
  };
}
