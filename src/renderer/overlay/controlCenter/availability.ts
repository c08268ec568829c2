/*
 * Decides which control center views the companion state allows and what to show in place of the
 * others. Gates come first and send every request to settings; after them a table answers for each
 * view. Settings has no condition, so each fallback ends somewhere.
 */
import type { CompanionState } from '@common/companion/companionState';
import { type ControlCenterView, controlCenterTabs } from '@common/controlCenter/route';

export type ControlCenterTab = Exclude<ControlCenterView, 'settings'>;

/** What stands in front of every view until it is dealt with. */
export type Gate = 'setup' | 'sign-in' | 'permissions';

/**
 * The `Record` type demands an entry for each view. Meetings and tasks read the same flag, so they
 * come and go together.
 */
const isAvailable: Record<ControlCenterView, (state: CompanionState) => boolean> = {
  map: ({ places }) => places.isAvailable,
  desk: ({ desk }) => desk.isAvailable,
  agents: ({ agents }) => agents.isEnabled,
  meetings: ({ meetings }) => meetings.isAvailable,
  tasks: ({ meetings }) => meetings.isAvailable,
  whisper: ({ whisper }) => whisper.isAvailable,
  settings: () => true,
};

export function availableTabs(state: CompanionState): ControlCenterTab[] {
  return controlCenterTabs.filter((tab) => isAvailable[tab](state));
}

/**
 * Reports only the first unmet condition: signed out and lacking permissions gives 'sign-in'.
 */
export function gateFor(state: CompanionState): Gate | null {
  if (!state.hasCompletedOnboarding) return 'setup';
  if (!state.account.isSignedIn) return 'sign-in';
  return state.allPermissionsGranted ? null : 'permissions';
}

/** The view that was asked for, or the next best while it is not available. */
export function shownViewFor(view: ControlCenterView, state: CompanionState): ControlCenterView {
  if (gateFor(state)) return 'settings';
  if (isAvailable[view](state)) return view;
  // Only agents tries meetings before the map. An unavailable desk, with no map but agents
  // enabled, gives 'agents'.
  return view === 'agents' && isAvailable.meetings(state) ? 'meetings' : fallbackView(state);
}

function fallbackView(state: CompanionState): ControlCenterView {
  if (isAvailable.map(state)) return 'map';
  return isAvailable.agents(state) ? 'agents' : 'settings';
}

/** Where the settings page's back button leads. */
export function backTabFor(lastTab: ControlCenterTab, state: CompanionState): ControlCenterTab | null {
  if (gateFor(state)) return null;
  // The substitute is the first available tab in the order of `controlCenterTabs`, or null if
  // there is none.
  return isAvailable[lastTab](state) ? lastTab : (availableTabs(state)[0] ?? null);
}
