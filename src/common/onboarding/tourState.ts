import type { CloudState } from '../shell/cloudState';

export const tourStepOrder = ['ask', 'point', 'portal', 'control-center', 'memory', 'spark'] as const;
export type TourStepId = (typeof tourStepOrder)[number];

type TourStage = 'waiting' | 'portal-open' | 'box-sparks' | 'box-settings' | 'celebrating';

/** What the orb acts out while a line of the tour is spoken. */
export type TourDemo = 'pulse' | 'point' | 'circle';

export const tourCommands = ['start', 'skip-step', 'end'] as const;
export type TourCommand = (typeof tourCommands)[number];

export interface TourState {
  isActive: boolean;
  stepId: TourStepId | null;
  stage: TourStage;
  /** Counted from 1 among the planned steps. */
  stepNumber: number;
  stepCount: number;
  /** "local" when sparks cannot search the web. */
  sparkSuggestion: 'web' | 'local';
  completedStepIds: TourStepId[];
  /** The part of the open control center that the chip glows around. */
  coachAnchor: 'sparks' | 'settings' | null;
  /** The chip shows a step only once its first line has begun to sound. */
  announcedStepId: TourStepId | null;
}

export const inactiveTourState: TourState = {
  isActive: false,
  stepId: null,
  stage: 'waiting',
  stepNumber: 0,
  stepCount: 0,
  sparkSuggestion: 'web',
  completedStepIds: [],
  coachAnchor: null,
  announcedStepId: null,
};

/** Whether the tour may teach the portal. */
export function isPortalAvailable(state: { isPortalGestureEnabled: boolean; cloud: CloudState }): boolean {
  return state.isPortalGestureEnabled && state.cloud.featureFlags.portalSummon;
}

/** What is kept of the tour between runs. */
export interface TourProgress {
  status: 'not-started' | 'active' | 'finished';
  stepId: TourStepId | null;
  completedStepIds: TourStepId[];
}

export const defaultTourProgress: TourProgress = { status: 'not-started', stepId: null, completedStepIds: [] };
