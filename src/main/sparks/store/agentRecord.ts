import type { BrainId } from '@common/brain/brainState';
import type { AgentScreenContext, AgentTimelineContent, AgentTimelineItem } from '@common/sparks/agentDetail';
import type { AgentPermissions } from '@common/sparks/agentSettings';
import type { AgentStatus } from '@common/sparks/agentsState';
import { newId } from '@main/shell/newId';

export interface PendingQuestion {
  /** The brain's id of the `ask_user` call that waits. */
  toolUseId: string;
  question: string;
  timelineItemId: string;
}

export interface AgentRecord {
  id: string;
  /** Null until the spark is given a role or names itself. */
  role: string | null;
  title: string;
  task: string;
  status: AgentStatus;
  /** Why it stopped or failed, in a sentence for the user. */
  statusDetail: string | null;
  currentStep: string | null;
  createdAt: number;
  updatedAt: number;
  finishedAt: number | null;
  /** Over all runs, without the time spent waiting for the user. */
  workingMs: number;
  workspacePath: string;
  permissions: AgentPermissions;
  /** It may read the user's places, and never change them. */
  onlyReadsPlaces: boolean;
  context: AgentScreenContext | null;
  /** The brain it last worked with. */
  brainKind: BrainId;
  /** For each run. */
  maxRuntimeMinutes: number;
  pendingQuestion: PendingQuestion | null;
  hasUnseenUpdate: boolean;
  /** When Pavu told the user the result aloud, or the user opened it. */
  heardAt: number | null;
  placeId: string | null;
  /** The account that last set it going. Null in files from before this was kept. */
  ownerId: string | null;
}

export type AgentChanges = Partial<Omit<AgentRecord, 'id' | 'createdAt'>>;

/** A record as lists read it: without the screen context, whose thumbnail outweighs all the rest. */
export type ListedAgent = Omit<AgentRecord, 'context'>;

const idLength = 12;

export function newAgentId(): string {
  return newId('a', idLength);
}

function newItemId(): string {
  return newId('i', idLength);
}

export function newTimelineItem(content: AgentTimelineContent): AgentTimelineItem {
  return { ...content, id: newItemId(), createdAt: Date.now() };
}
