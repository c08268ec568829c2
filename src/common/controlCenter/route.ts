/** In the order in which they stand. */
export const controlCenterTabs = ['map', 'desk', 'agents', 'meetings', 'tasks', 'whisper'] as const;

export type ControlCenterView = 'settings' | (typeof controlCenterTabs)[number];

/** Where the control center opens, and what is selected there. */
export interface ControlCenterRoute {
  view: ControlCenterView;
  /** `null` clears the map's selection. */
  placeId?: string | null;
  meetingId?: string;
  sessionId?: string;
  agentId?: string;
}
