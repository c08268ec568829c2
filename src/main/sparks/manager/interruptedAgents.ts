import type { AgentStore } from '../store/agentStore';

const sweptSparkCount = 500;

/** What the last run of the app left at work is stopped. A spark that waits for the user keeps its question. */
export function markInterruptedAgents(store: AgentStore): void {
  for (const { id, status } of store.listAgents(sweptSparkCount)) {
    if (status !== 'working' && status !== 'queued') continue;
    store.updateAgent(id, { status: 'stopped', statusDetail: 'Pavu restarted', currentStep: null });
    for (const item of store.getTimeline(id)) {
      if (item.kind === 'step' && item.state === 'running') store.updateTimelineItem({ ...item, state: 'error' });
    }
    console.log(`✨ Spark ${id} was interrupted by a restart`);
  }
}
