import type { CompanionManager } from '@main/companion/companionManager';
import type { MemoryWindowManager } from '@main/shell/windows/memoryWindowManager';
import type { OnboardingWindowManager } from '@main/shell/windows/onboardingWindowManager';
import type { AppUpdater } from './lifecycle/appUpdater';

/** What start-up builds, once, and hands to everything that answers the pages. */
export interface AppWindows {
  companionManager: CompanionManager;
  onboardingWindowManager: OnboardingWindowManager;
  memoryWindowManager: MemoryWindowManager;
  appUpdater: AppUpdater;
}
