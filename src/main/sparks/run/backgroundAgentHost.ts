import type { ModelClient } from '@main/brain/modelClient';
import type { MemoryStore } from '@main/memory/memoryStore';
import type { PlacesManager } from '@main/places/placesManager';
import type { AgentStore } from '../store/agentStore';
import type { ServerToolLimits } from '../tools/agentTools';

export type AgentEnding = { status: 'done'; summary: string } | { status: 'stopped' | 'failed'; detail: string };

/** A spark has ended its run, or has come to rest on a question. */
export type AgentSettlement = AgentEnding | { status: 'needs_you'; question: string };

/** What one run needs of the manager. */
export interface BackgroundAgentHost {
  readonly store: AgentStore;
  /** Called for every write; the host coalesces. */
  onAgentChanged(agentId: string): void;
  onAgentSettled(agentId: string, settlement: AgentSettlement): void;
  onTextDelta(agentId: string, text: string): void;
  onUsageRecorded(agentId: string): void;
  /** The brain to think with now. */
  buildModelClient(): ModelClient | null;
  /** Null while memory is paused. */
  getMemoryStore(): MemoryStore | null;
  getServerToolLimits(): ServerToolLimits;
  /** Null while the user is signed out. */
  getPlacesManager(): PlacesManager | null;
}
