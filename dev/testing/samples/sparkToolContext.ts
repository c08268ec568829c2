import { defaultAgentPermissions } from '@common/sparks/agentSettings';
import type { AgentToolContext } from '@main/sparks/tools/agentTool';
import { chooseWorkspacePath } from '@main/sparks/workspace/workspacePaths';

/** For running a spark's tools on their own, in a new workspace under the installed desktop's home folder. */
export function sparkToolContext(overrides: Partial<AgentToolContext> = {}): AgentToolContext {
  return {
    workspacePath: chooseWorkspacePath('test', Date.now()),
    permissions: defaultAgentPermissions,
    onlyReadsPlaces: false,
    memoryStore: null,
    places: null,
    takeConfirmation: () => false,
    signal: new AbortController().signal,
    ...overrides,
  };
}
