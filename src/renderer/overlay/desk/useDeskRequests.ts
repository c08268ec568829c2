import type { DeskOverview } from '@common/desk/deskState';
import type { DeskTask } from '@common/desk/deskTask';
import { useState } from 'react';

/** What the user asks of the Desk, and why the last request failed. `justSent` is not in the overview yet. */
export function useDeskRequests(overview: DeskOverview | null) {
  const [followUp, setFollowUp] = useState<DeskTask | null>(null);
  const [justSent, setJustSent] = useState<DeskTask | null>(null);
  const [problem, setProblem] = useState<string | null>(null);
  if (justSent && overview?.tasks.some(({ id }) => id === justSent.id)) setJustSent(null);

  async function send(text: string): Promise<boolean> {
    const result = await pavu.addDeskTask(text, followUp ? { followUpOf: followUp.id } : undefined);
    setProblem(result.ok ? null : result.error);
    if (result.ok) {
      setJustSent(result.value);
      setFollowUp(null);
    }
    return result.ok;
  }

  async function takeOver(site: string, recipeId: string | null = null, page = false): Promise<void> {
    setProblem(null);
    const result = await pavu.startDeskLive(site, recipeId, page);
    if (result.ok) return;
    pavu.endDeskLive(null);
    setProblem(result.error);
  }

  return { followUp, setFollowUp, justSent, problem, send, takeOver };
}
