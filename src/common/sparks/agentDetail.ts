import { type BrainUsage, emptyUsage } from '../brain/brainUsage';
import type { BrowserTab } from '../screen/browserTab';
import type { AgentArtifact } from './agentFiles';
import type { AgentPermissions } from './agentSettings';
import type { AgentSummary } from './agentsState';

export type AgentStepKind = 'file' | 'command' | 'memory' | 'integration' | 'web_search' | 'web_fetch' | 'other';

export type AgentTimelineContent =
  | { kind: 'task'; text: string }
  | { kind: 'user'; text: string }
  | { kind: 'assistant'; text: string }
  | { kind: 'question'; question: string; answer: string | null }
  | { kind: 'summary'; text: string }
  | { kind: 'notice'; text: string; tone: 'error' | 'warning' }
  | { kind: 'progress'; title: string }
  | {
      kind: 'step';
      stepKind: AgentStepKind;
      title: string;
      detail: string | null;
      state: 'running' | 'ok' | 'error';
      exitCode: number | null;
    };

/** One entry of a spark's chat. */
export type AgentTimelineItem = { id: string; createdAt: number } & AgentTimelineContent;

/** What the user was looking at when the spark started. */
export interface AgentScreenContext {
  capturedAt: number;
  appName: string | null;
  windowTitle: string | null;
  browserTab: BrowserTab | null;
  /** An image data URL. */
  screenshotThumbnail: string | null;
}

export interface AgentUsage extends BrainUsage {
  requestCount: number;
}

export const emptyAgentUsage: AgentUsage = { ...emptyUsage(), requestCount: 0 };

export interface AgentDetail {
  summary: AgentSummary;
  task: string;
  context: AgentScreenContext | null;
  permissions: AgentPermissions;
  timeline: AgentTimelineItem[];
  artifacts: AgentArtifact[];
  workspacePath: string;
  usage: AgentUsage;
  maxRuntimeMinutes: number;
  /** Time spent working, not waiting for the user. */
  workingMs: number;
  pendingQuestion: string | null;
  /** The text of the round that is streaming now. */
  streamingText: string;
  isWebUnavailable: boolean;
}
