import type { CompanionState } from '@common/companion/companionState';
import type { ControlCenterRoute, ControlCenterView } from '@common/controlCenter/route';
import { type ControlCenterTab, gateFor } from './availability';

export type SectionId =
  | 'account'
  | 'brain'
  | 'agents'
  | 'meetings'
  | 'integrations'
  | 'voice'
  | 'microphone'
  | 'memory'
  | 'orb'
  | 'general'
  | 'about';

/** Where the user is in the control center, and what is selected in each view. It outlasts a closing of the box. */
export interface Navigation {
  /** The view last asked for, which shows again as soon as it is available. */
  view: ControlCenterView;
  lastControlCenterTab: ControlCenterTab;
  selectedSectionId: SectionId;
  selectedPlaceId: string | null;
  selectedAgentId: string | null;
  isComposing: boolean;
  selectedMeetingId: string | null;
  selectedWhisperSessionId: string | null;
}

export type Navigate = (changes: Partial<Navigation>) => void;

export const firstNavigation: Navigation = {
  view: 'map',
  lastControlCenterTab: 'map',
  selectedSectionId: 'account',
  selectedPlaceId: null,
  selectedAgentId: null,
  isComposing: false,
  selectedMeetingId: null,
  selectedWhisperSessionId: null,
};

export function navigated(navigation: Navigation, changes: Partial<Navigation>): Navigation {
  const next = { ...navigation, ...changes };
  return next.view === 'settings' ? next : { ...next, lastControlCenterTab: next.view };
}

export function applyRoute(
  navigation: Navigation,
  route: ControlCenterRoute | undefined,
  state: CompanionState,
): Navigation {
  // About is the one section that covers a gate, and a box that opens to ask for a sign-in has to show it.
  const isGateCovered = gateFor(state) !== null && navigation.selectedSectionId === 'about';
  return navigated(navigation, {
    view: route?.view ?? 'map',
    ...(route && selectionOf(route, state)),
    ...(isGateCovered && { selectedSectionId: firstNavigation.selectedSectionId }),
  });
}

function selectionOf(route: ControlCenterRoute, { agents }: CompanionState): Partial<Navigation> {
  switch (route.view) {
    case 'map':
      return route.placeId === undefined ? {} : { selectedPlaceId: route.placeId };
    case 'meetings':
      return route.meetingId ? { selectedMeetingId: route.meetingId } : {};
    case 'whisper':
      return route.sessionId ? { selectedWhisperSessionId: route.sessionId } : {};
    case 'agents': {
      const agentId = route.agentId ?? agents.summaries.find(({ status }) => status === 'needs_you')?.id;
      return agentId ? { selectedAgentId: agentId, isComposing: false } : {};
    }
    default:
      return {};
  }
}

/** What the control center hands to the page that it shows. */
export interface PageProps {
  companionState: CompanionState;
  navigation: Navigation;
  navigate: Navigate;
  isContentVisible: boolean;
}
