export type ControlCenterView = 'settings' | 'agents' | 'map' | 'meetings' | 'tasks' | 'whisper' | 'desk';

/** Where the control center opens, and what is selected there. */
export interface ControlCenterRoute {
  view: ControlCenterView;
  /** `null` clears the map's selection. */
  placeId?: string | null;
  meetingId?: string;
  sessionId?: string;
  agentId?: string;
}
