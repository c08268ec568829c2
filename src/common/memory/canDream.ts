/*
 * True only when no dream is running and memory, cloud flag and brain allow one.
 */
import type { CompanionState } from '../companion/companionState';

export function canDream({ isDreaming, isMemoryEnabled, cloud, brain }: CompanionState): boolean {
  return !isDreaming && isMemoryEnabled && cloud.featureFlags.dreaming && brain.activeBrainId !== null;
}
