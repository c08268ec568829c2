/*
 * Runs a copy through the bridge and holds the notice about its outcome, which disappears by
 * itself after four seconds.
 */
import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { AgentCopyResult } from '@common/sparks/agentFiles';
import { useTimeout } from '@renderer/shared/hooks/useTimeout';
import { useState } from 'react';

const noticeMs = 4 * secondMs;

export interface CopyNotice {
  text: string;
  hasFailed: boolean;
}

/** `copyTo` asks the user for a folder, and copies one file there or, given null, the whole workspace. */
export function useCopyFiles(agentId: string): { copyTo(path: string | null): void; copyNotice: CopyNotice | null } {
  const [copyNotice, setCopyNotice] = useState<CopyNotice | null>(null);

  // Depends on the notice, a new object for each outcome, so that a second copy can get its full
  // time.
  useTimeout(copyNotice, noticeMs, () => setCopyNotice(null));

  // Any status other than these two changes nothing, so an earlier notice stays until its time is
  // up.
  function showOutcome({ status, destinationPath, message }: AgentCopyResult) {
    if (status === 'copied') setCopyNotice({ text: `Copied to ${destinationPath}`, hasFailed: false });
    if (status === 'failed') setCopyNotice({ text: message ?? 'Copy failed.', hasFailed: true });
  }

  function copyTo(path: string | null) {
    // Null becomes undefined, which leaves the path out. A rejected call is only logged, while a
    // reported failure reaches the user.
    pavu
      .copyAgentFiles(agentId, path ?? undefined)
      .then(showOutcome, (error) => console.warn('⚠️ Could not copy spark files:', errorMessage(error)));
  }

  return { copyTo, copyNotice };
}
