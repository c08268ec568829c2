import type { ControlCenterRoute } from '@common/controlCenter/route';
import type { CloudState } from '@common/shell/cloudState';
import type { ModelClient } from '@main/brain/modelClient';
import type { MemoryStore } from '@main/memory/memoryStore';
import type { PlacesManager } from '@main/places/placesManager';
import type { ScreenContextSource } from './screenContextSource';

/** What the sparks need of the companion. */
export interface AgentManagerHost {
  readonly screenContext: ScreenContextSource;
  /** The brain to think with now. */
  buildAgentBrain(): ModelClient | null;
  /** Null while memory is paused. */
  getMemoryStore(): MemoryStore | null;
  /** Null while the user is signed out. */
  getPlacesManager(): PlacesManager | null;
  getCloudState(): CloudState;
  /** Has Pavu tell the user aloud, at the next natural pause. */
  announceSpark(agentId: string, kind: 'done' | 'question'): void;
  openControlCenter(route: ControlCenterRoute): void;
}
