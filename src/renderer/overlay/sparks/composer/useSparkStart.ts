/*
 * Sends a task to the bridge and turns the outcome into either a call to onStarted or a message to
 * show.
 */
import { errorMessage } from '@common/errors';
import { useState } from 'react';

const declinedProblem = "Couldn't start it: Pavu needs a brain (sign in, or add an API key in settings).";
const failedProblem = "Couldn't start it: something went wrong. Try again.";

/** Starts one spark at a time, and keeps the reason why the last one did not start. */
export function useSparkStart(hasBrain: boolean, onStarted: (agentId: string) => void) {
  const [isSending, setIsSending] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const canStart = hasBrain && !isSending;

  async function start(text: string, includesScreen: boolean): Promise<void> {
    const task = text.trim();
    // Blank text ends here without a message, and so does a call made while canStart is false.
    if (!task || !canStart) return;
    setIsSending(true);
    setProblem(null);
    try {
      const agentId = await pavu.spawnAgent(task, includesScreen);
      // An empty answer counts as declined, which is told apart from a request that threw.
      if (agentId) onStarted(agentId);
      else setProblem(declinedProblem);
    } catch (error) {
      console.warn('⚠️ Could not start a spark:', errorMessage(error));
      setProblem(failedProblem);
    } finally {
      // Runs after every outcome, so the form can be used again.
      setIsSending(false);
    }
  }

  return { start, canStart, isSending, problem };
}
