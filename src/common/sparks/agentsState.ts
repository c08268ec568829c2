import type { BrainId } from '../brain/brainState';
import { type AgentSettings, defaultAgentSettings } from './agentSettings';

export const agentStatuses = ['queued', 'working', 'needs_you', 'done', 'stopped', 'failed'] as const;
export type AgentStatus = (typeof agentStatuses)[number];

export const liveAgentStatuses: readonly AgentStatus[] = ['queued', 'working', 'needs_you'];

/** A spark as lists show it. */
export interface AgentSummary {
  id: string;
  /** A job title of up to three words. */
  role: string;
  title: string;
  status: AgentStatus;
  /** Why it stopped or failed. */
  statusDetail: string | null;
  currentStep: string | null;
  createdAt: number;
  updatedAt: number;
  units: number;
  /** The spark thinks with the user's own key, so its units are not the cloud's count. */
  isUnitEstimate: boolean;
  brainKind: BrainId;
  hasUnseenUpdate: boolean;
}

export interface AgentsState {
  isEnabled: boolean;
  /** Newest first. */
  summaries: AgentSummary[];
  settings: AgentSettings;
  /** "local-only" is a brain that cannot reach the web. */
  brainSupport: 'none' | 'local-only' | 'full';
}

export const emptyAgentsState: AgentsState = {
  isEnabled: false,
  summaries: [],
  settings: defaultAgentSettings,
  brainSupport: 'none',
};

export type AgentEvent =
  | { type: 'changed'; agentId: string }
  | { type: 'textDelta'; agentId: string; text: string }
  | { type: 'removed'; agentId: string };
