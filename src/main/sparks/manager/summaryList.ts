import type { AgentSummary } from '@common/sparks/agentsState';
import type { AgentStore } from '../store/agentStore';
import type { AgentReader } from './agentReader';

/**
 * The summaries of the newest sparks. Working sparks change many times a second, on the loop that also speaks, so a
 * refresh reads only the sparks that changed, and the whole list only when one has come or gone.
 */
export class SummaryList {
  private summaries: AgentSummary[];
  private readonly changedIds = new Set<string>();

  constructor(
    private readonly store: AgentStore,
    private readonly reader: AgentReader,
  ) {
    this.summaries = this.readAll();
  }

  /** As of the last refresh. */
  get cachedSummaries(): AgentSummary[] {
    return this.summaries;
  }

  noteChange(agentId: string): void {
    this.changedIds.add(agentId);
  }

  refreshSummaries(): AgentSummary[] {
    let { summaries } = this;
    for (const agentId of this.changedIds) {
      const index = summaries.findIndex(({ id }) => id === agentId);
      const record = index >= 0 && this.store.getAgent(agentId);
      if (!record) {
        summaries = this.readAll();
        break;
      }
      summaries = summaries.with(index, this.reader.summaryFor(record));
    }
    this.changedIds.clear();
    this.summaries = summaries;
    return summaries;
  }

  private readAll(): AgentSummary[] {
    return this.store.listAgents().map((record) => this.reader.summaryFor(record));
  }
}
