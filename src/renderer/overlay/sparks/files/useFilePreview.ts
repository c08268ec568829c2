/*
 * Fetches a file's preview through the bridge and keeps the latest one together with the path it
 * belongs to.
 */
import { errorMessage } from '@common/errors';
import type { AgentArtifact, ArtifactPreview } from '@common/sparks/agentFiles';
import { whileWanted } from '@renderer/shared/whileWanted';
import { useEffect, useState } from 'react';
import { isPreviewable } from './artifactKinds';

/** Follows the file as it is rewritten; the old preview stays until the new one is there. */
export function useFilePreview(agentId: string, file: AgentArtifact): ArtifactPreview | null {
  const { path, modifiedAt } = file;
  const canPreview = isPreviewable(file);
  const [received, setReceived] = useState<{ path: string; preview: ArtifactPreview }>();

  // The modification time is a dependency only to fetch again after each rewrite.
  useEffect(() => {
    if (!canPreview) return;
    const request = pavu
      .previewAgentFile(agentId, path)
      .catch((error) => console.warn('⚠️ Could not preview a spark file:', errorMessage(error)));
    // A failed request was logged above and resolves to undefined, so the earlier preview is kept.
    return whileWanted(request, (preview) => {
      if (preview) setReceived({ path, preview });
    });
  }, [agentId, path, modifiedAt, canPreview]);

  // Keeps one file's content from showing under another's name after a switch.
  return received?.path === path ? received.preview : null;
}
