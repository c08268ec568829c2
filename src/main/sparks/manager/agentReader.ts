import { hourMs } from '@common/durations';
import type { AgentsConfig } from '@common/shell/cloudState';
import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentArtifact } from '@common/sparks/agentFiles';
import { type AgentSummary, liveAgentStatuses } from '@common/sparks/agentsState';
import { roleForRecord } from '../naming/sparkRole';
import type { BackgroundAgent } from '../run/backgroundAgent';
import { canBrowse } from '../run/frozenRequest';
import type { ListedAgent } from '../store/agentRecord';
import type { AgentStore } from '../store/agentStore';
import { computeAgentUnits } from './agentUnits';
import { isLeftByAnotherUser } from './ownership';

export const recentSparkWindowMs = 2 * hourMs;
const briefedSparkCount = 40;

/** What the voice side knows of a spark. */
export interface SparkBriefing extends Omit<AgentSummary, 'brainKind' | 'hasUnseenUpdate'> {
  task: string;
  finishedAt: number | null;
  workingMs: number;
  question: string | null;
  /** Only of a done spark that is recent, or that is briefed in full. */
  summary: string | null;
  /** Only of a spark that is live or recent, or that is briefed in full. */
  artifacts: AgentArtifact[];
  workspacePath: string;
  heardAt: number | null;
}

/**
 * The sparks as the views and the voice side see them. A run writes every change to the store at once, so the stored
 * record is always the newest; only the time and the text of the step in progress come from the run.
 */
export class AgentReader {
  private readonly unitsCache = new Map<string, number>();

  constructor(
    private readonly store: AgentStore,
    private readonly liveAgents: ReadonlyMap<string, BackgroundAgent>,
    private readonly getPrices: () => AgentsConfig,
  ) {}

  forgetUnits(agentId: string): void {
    this.unitsCache.delete(agentId);
  }

  summaryFor(record: ListedAgent): AgentSummary {
    const { id, title, status, statusDetail, currentStep, createdAt, updatedAt, brainKind, hasUnseenUpdate } = record;
    const units = this.unitsCache.get(id) ?? computeAgentUnits(this.store.getUsage(id), this.getPrices());
    this.unitsCache.set(id, units);
    return {
      id,
      role: roleForRecord(record),
      title,
      status,
      statusDetail,
      currentStep,
      createdAt,
      updatedAt,
      units,
      isUnitEstimate: brainKind !== 'cloud',
      brainKind,
      hasUnseenUpdate,
    };
  }

  /** The user's newest sparks, newest first. */
  getSparkBriefings(now = Date.now()): SparkBriefing[] {
    return this.store
      .listAgents(briefedSparkCount)
      .filter((record) => !isLeftByAnotherUser(record))
      .map((record) => this.briefingFor(record, now - (record.finishedAt ?? record.updatedAt) < recentSparkWindowMs));
  }

  /** With its summary and files, however old it is. */
  getSparkBriefing(agentId: string): SparkBriefing | null {
    const record = this.store.getAgent(agentId);
    return record && !isLeftByAnotherUser(record) ? this.briefingFor(record, true) : null;
  }

  /** The spark's own last words, newest last. */
  getRecentMessages(agentId: string, count: number): string[] {
    const texts = this.store
      .getTimeline(agentId)
      .flatMap((item) => (item.kind === 'assistant' || item.kind === 'summary' ? item.text : []));
    return texts.slice(Math.max(0, texts.length - count));
  }

  getDetail(agentId: string): AgentDetail | null {
    const record = this.store.getAgent(agentId);
    if (!record) return null;
    return {
      summary: this.summaryFor(record),
      task: record.task,
      context: record.context,
      permissions: record.permissions,
      timeline: this.store.getTimeline(agentId),
      artifacts: this.store.getArtifacts(agentId),
      workspacePath: record.workspacePath,
      usage: this.store.getUsage(agentId),
      maxRuntimeMinutes: record.maxRuntimeMinutes,
      workingMs: this.workingMsOf(record),
      pendingQuestion: record.pendingQuestion?.question ?? null,
      streamingText: this.liveAgents.get(agentId)?.streamingText ?? '',
      isWebUnavailable: !canBrowse(record.brainKind),
    };
  }

  getWorkspacePath(agentId: string): string | null {
    return this.store.getAgent(agentId)?.workspacePath || null;
  }

  /** Exactly the spark's folder or one of its recorded files: the only paths that a page may have opened or copied. */
  isAgentPath(agentId: string, path: string): boolean {
    const workspacePath = this.getWorkspacePath(agentId);
    if (!workspacePath) return false;
    return path === workspacePath || this.store.getArtifacts(agentId).some((artifact) => artifact.path === path);
  }

  private briefingFor(record: ListedAgent, isRecent: boolean): SparkBriefing {
    const { id, status, task, finishedAt, workspacePath, heardAt } = record;
    return {
      ...this.summaryFor(record),
      task,
      finishedAt,
      workingMs: this.workingMsOf(record),
      question: record.pendingQuestion?.question ?? null,
      summary: isRecent && status === 'done' ? this.store.getLatestSummary(id) : null,
      artifacts: isRecent || liveAgentStatuses.includes(status) ? this.store.getArtifacts(id) : [],
      workspacePath,
      heardAt,
    };
  }

  private workingMsOf({ id, workingMs }: ListedAgent): number {
    return this.liveAgents.get(id)?.workingMs ?? workingMs;
  }
}
