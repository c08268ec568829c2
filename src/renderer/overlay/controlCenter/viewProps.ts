import type { CompanionState } from '@common/companion/companionState';
import type { ReactNode } from 'react';
import type { DragHandle } from './dragHandle';

/** What every section of the settings page gets. */
export interface SectionProps {
  companionState: CompanionState;
}

/** What every view gets. It fills the box, over a backdrop that the control center draws. */
export interface ControlCenterViewProps {
  companionState: CompanionState;
  /** The tab strip, for the view to place. */
  tabs: ReactNode;
  dragHandle: DragHandle;
  onOpenSettings(): void;
}

interface LiveViewProps extends ControlCenterViewProps {
  /** The user can see the view. */
  isActive: boolean;
}

export interface MapViewProps extends LiveViewProps {
  selectedPlaceId: string | null;
  onSelectPlace(placeId: string | null): void;
}

export type DeskViewProps = LiveViewProps;

export interface AgentsViewProps extends LiveViewProps {
  selectedAgentId: string | null;
  isComposing: boolean;
  /** Null shows the composer. */
  onSelectAgent(agentId: string | null): void;
  onCompose(): void;
}

export interface MeetingsViewProps extends ControlCenterViewProps {
  selectedMeetingId: string | null;
  onSelectMeeting(meetingId: string | null): void;
}

export interface TasksViewProps extends ControlCenterViewProps {
  onOpenMeeting(meetingId: string): void;
}

export interface WhisperViewProps extends ControlCenterViewProps {
  selectedSessionId: string | null;
  onSelectSession(sessionId: string | null): void;
}
