import type { BrainUsage } from '@common/brain/brainUsage';
import { errorMessage } from '@common/errors';
import type { AgentTimelineContent } from '@common/sparks/agentDetail';
import type { ConversationMessage } from '@main/brain/messages';
import { type AgentChanges, type AgentRecord, newTimelineItem } from '../store/agentRecord';
import { scanArtifacts } from '../workspace/workspaceTree';
import type { BackgroundAgentHost } from './backgroundAgentHost';

/** An item that is in the chat, and can still be rewritten in its place. */
interface OpenItem {
  id: string;
  update(content: AgentTimelineContent): void;
}

/** All that a run writes about its spark goes through here: to the store at once, and then to the host's ears. */
export class AgentJournal {
  private isClosed = false;

  constructor(
    private readonly host: BackgroundAgentHost,
    private newestRecord: AgentRecord,
  ) {}

  get record(): AgentRecord {
    return this.newestRecord;
  }

  /** For a deleted spark: a tool that is still ending must not leave rows behind. */
  close(): void {
    this.isClosed = true;
  }

  updateRecord(changes: AgentChanges): void {
    const stamped = { ...changes, updatedAt: Date.now() };
    this.newestRecord = { ...this.record, ...stamped };
    this.write(() => this.host.store.updateAgent(this.record.id, stamped));
  }

  addTimelineItem(content: AgentTimelineContent): OpenItem {
    const item = newTimelineItem(content);
    const { id, createdAt } = item;
    this.write(() => this.host.store.appendTimelineItem(this.record.id, item));
    return {
      id,
      update: (changed) => this.write(() => this.host.store.updateTimelineItem({ ...changed, id, createdAt })),
    };
  }

  saveConversation(conversation: readonly ConversationMessage[]): void {
    this.host.store.saveConversation(this.record.id, conversation);
  }

  recordUsage(usage: BrainUsage): void {
    this.write(() => {
      this.host.store.recordUsage(this.record.id, usage);
      this.host.onUsageRecorded(this.record.id);
    });
  }

  async refreshArtifacts(): Promise<void> {
    try {
      const artifacts = await scanArtifacts(this.record.workspacePath);
      this.write(() => this.host.store.replaceArtifacts(this.record.id, artifacts));
    } catch (error) {
      console.warn('⚠️ Could not scan spark artifacts:', errorMessage(error));
    }
  }

  private write(change: () => void): void {
    if (this.isClosed) return;
    change();
    this.host.onAgentChanged(this.record.id);
  }
}
