import type { CompanionManager } from '@main/companion/companionManager';
import type { AppUpdater } from './lifecycle/appUpdater';
import type { MemoryWindowManager } from './windows/memoryWindowManager';
import type { OnboardingWindowManager } from './windows/onboardingWindowManager';

/** What start-up builds, once, and hands to everything that answers the pages. */
export interface AppWindows {
  companionManager: CompanionManager;
  onboardingWindowManager: OnboardingWindowManager;
  memoryWindowManager: MemoryWindowManager;
  appUpdater: AppUpdater;
}
