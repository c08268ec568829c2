import type { AgentArtifact } from '@common/sparks/agentFiles';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useState } from 'react';
import { useCopyFiles } from './useCopyFiles';

export type FileActions = ReturnType<typeof useFileActions>;

/** All that the user can do with one spark's files, and what has come of it. */
export function useFileActions(agentId: string) {
  const { copyTo, copyNotice } = useCopyFiles(agentId);
  // By path, so that an open preview follows a file that the spark is still writing.
  const [previewedPath, setPreviewedPath] = useState<string | null>(null);
  return {
    agentId,
    copyNotice,
    previewedPath,
    open: ({ path }: AgentArtifact) => sendAction({ type: 'openAgentFile', agentId, path }),
    reveal: ({ path }: AgentArtifact) => sendAction({ type: 'revealAgentFile', agentId, path }),
    copy: ({ path }: AgentArtifact) => copyTo(path),
    preview: ({ path }: AgentArtifact) => setPreviewedPath(path),
    closePreview: () => setPreviewedPath(null),
  };
}
