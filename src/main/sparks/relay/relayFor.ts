import { accountService } from '@main/shell/cloud/accountService';
import type { AgentManager } from '../agentManager';
import { SparkRelay } from './sparkRelay';

/** The relay of the manager's sparks. A task from the phone becomes a spark when `takePhoneRequest` declines it. */
export function relayFor(manager: AgentManager, takePhoneRequest: (text: string) => Promise<boolean>): SparkRelay {
  const relay = new SparkRelay({
    hasWaitingSparks: () => manager.getState().summaries.some(({ status }) => status === 'needs_you'),
    latestSummary: (agentId) => manager.store.getLatestSummary(agentId),
    answer: (agentId, text) => manager.sendMessage(agentId, text),
    // A task that is fetched while nothing can take it would be lost; in the cloud it waits.
    canStartTask: () => manager.canSpawn,
    async startTask(task) {
      const isSameUser = accountService.noteUser();
      if (await takePhoneRequest(task)) return true;
      return isSameUser() && manager.spawn({ task, useScreenContext: false }) !== null;
    },
  });

  manager.on('stateChange', () => relay.syncPolling());
  manager.on('agentEvent', ({ type, agentId }) => {
    const record = type === 'changed' && manager.store.getAgent(agentId);
    if (record) relay.report(record);
  });
  return relay;
}
