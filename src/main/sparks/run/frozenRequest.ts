/*
 * Puts together the parts of a brain request that hold for a whole run: the system text, the tool
 * schemas and the server tools. They are read from the spark's record, the host and the connected
 * integrations as these stand at the moment of the call.
 */
import type { BrainId } from '@common/brain/brainState';
import type { BrainRequest } from '@main/brain/modelClient';
import { connectedIntegrationNames } from '@main/integrations/integrationTools';
import { buildAgentSystemText } from '../prompt/systemText';
import type { AgentRecord } from '../store/agentRecord';
import { buildAgentServerTools, buildAgentToolSchemas } from '../tools/agentTools';
import type { BackgroundAgentHost } from './backgroundAgentHost';

/** Built on a run's first step and sent with every step, whatever changes meanwhile, so that the brain's cache holds. */
export type FrozenRequest = Pick<BrainRequest, 'system' | 'tools' | 'serverTools'>;

export function canBrowse(brainKind: BrainId): boolean {
  return brainKind !== 'openai-key';
}

export function freezeRequest(record: AgentRecord, host: BackgroundAgentHost): FrozenRequest {
  const { permissions, onlyReadsPlaces, workspacePath, maxRuntimeMinutes } = record;
  // One flag feeds both the system text and the server tools, so the two can't disagree. With an
  // 'openai-key' brain it is false even when permissions.web is true, and serverTools is then
  // empty.
  const isWebAvailable = permissions.web && canBrowse(record.brainKind);
  const connectedApps = connectedIntegrationNames();
  return {
    system: buildAgentSystemText({
      workspacePath,
      permissions,
      onlyReadsPlaces,
      isWebAvailable,
      maxRuntimeMinutes,
      connectedApps,
    }),
    tools: buildAgentToolSchemas({ permissions, onlyReadsPlaces, memoryStore: host.getMemoryStore() }),
    serverTools: isWebAvailable ? buildAgentServerTools(host.getServerToolLimits()) : [],
  };
}
