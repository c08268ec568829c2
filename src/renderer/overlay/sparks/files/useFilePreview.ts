import { errorMessage } from '@common/errors';
import type { AgentArtifact, ArtifactPreview } from '@common/sparks/agentFiles';
import { useEffect, useState } from 'react';
import { isPreviewable } from './artifactKinds';

/** Follows the file as it is rewritten; the old preview stays until the new one is there. */
export function useFilePreview(agentId: string, file: AgentArtifact): ArtifactPreview | null {
  const { path, modifiedAt } = file;
  const canPreview = isPreviewable(file);
  const [received, setReceived] = useState<{ path: string; preview: ArtifactPreview }>();

  useEffect(() => {
    if (!canPreview) return;
    let isCurrent = true;
    pavu.previewAgentFile(agentId, path).then(
      (preview) => isCurrent && setReceived({ path, preview }),
      (error) => console.warn('⚠️ Could not preview a spark file:', errorMessage(error)),
    );
    return () => {
      isCurrent = false;
    };
  }, [agentId, path, modifiedAt, canPreview]);

  return received?.path === path ? received.preview : null;
}
