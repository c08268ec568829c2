import type { AgentPermissions } from '@common/sparks/agentSettings';
import {
  type ContentBlock,
  type ConversationMessage,
  replyMessage,
  type ToolUseBlock,
  textBlock,
  textOf,
  toolUsesOf,
} from '@main/brain/messages';
import type { BrainResponse, ModelClient } from '@main/brain/modelClient';
import { toolResultBlock } from '@main/brain/tools/toolResult';
import type { AgentRecord } from '../store/agentRecord';
import { finishTool } from '../tools/controlTools';
import { AgentJournal } from './agentJournal';
import type { AgentEnding, BackgroundAgentHost } from './backgroundAgentHost';
import { openServerCalls, withUserBlocks } from './conversation';
import {
  AgentStoppedError,
  type AgentStopReason,
  endingOnBrokenOff,
  endingOnFailure,
  endingOnRefusal,
  endingOnStepLimit,
  endingOnStop,
  endingOnTimeLimit,
  endingWithoutBrain,
  maximumIterationsPerRun,
} from './endings';
import { type FrozenRequest, freezeRequest } from './frozenRequest';
import { serverToolSteps } from './serverToolSteps';
import { type Finish, ToolUseRunner } from './toolUseRunner';
import { UserChannel } from './userChannel';
import { WorkingClock } from './workingClock';

const maximumTokensPerRequest = 8192;
const outOfRoomNote = '(you ran out of room in that message. continue, in smaller pieces.)';

export interface RunStart {
  record: AgentRecord;
  conversation: ConversationMessage[];
  /** What the user has just answered to the question at which the conversation ends. */
  resumingAnswer?: string;
}

/** One run of one spark: it asks the brain for steps and carries them out, until the spark settles. */
export class BackgroundAgent {
  /** The text of the step that is streaming now. */
  streamingText = '';

  private readonly journal: AgentJournal;
  private readonly clock: WorkingClock;
  private readonly user: UserChannel;
  private readonly tools: ToolUseRunner;
  /** Cancels the brain request or the tool under way, at a stop and when the time is up. */
  private readonly abortController = new AbortController();
  private conversation: ConversationMessage[];
  private frozenRequest: FrozenRequest | null = null;
  private stopReason: AgentStopReason | null = null;
  private isRunning = false;
  /** The brain's service is in the middle of its own tools, and goes on only if the user says nothing between. */
  private isServiceMidTurn = false;
  private lastAssistantText = '';

  constructor(
    private readonly host: BackgroundAgentHost,
    { record, conversation, resumingAnswer }: RunStart,
  ) {
    this.conversation = conversation;
    this.journal = new AgentJournal(host, record);
    this.clock = new WorkingClock(this.journal, () => this.abortController.abort());
    this.user = new UserChannel(resumingAnswer);
    const { journal, clock, user } = this;
    this.tools = new ToolUseRunner({ host, journal, clock, user, signal: this.abortController.signal });
  }

  get id(): string {
    return this.journal.record.id;
  }

  get workingMs(): number {
    return this.clock.workingMs;
  }

  /** A failure becomes the spark's status. This rejects only when the store cannot even write that. */
  async run(): Promise<void> {
    if (this.isRunning) return;
    this.isRunning = true;
    const ending = await this.runLoop().catch((error) => this.handleRunError(error));
    this.streamingText = '';
    this.clock.leaveWorking();
    // What the brain has not read yet is kept for the next run.
    this.takeSteeringIntoConversation();
    if (ending) this.settle(ending);
  }

  /** The first reason wins. */
  stop(reason: AgentStopReason): void {
    if (reason === 'deleted') this.journal.close();
    if (this.stopReason) return;
    this.stopReason = reason;
    const error = new AgentStoppedError(reason);
    this.user.abandonQuestion(error);
    this.abortController.abort();
  }

  /** The answer to the open question, or else steering. False when the run is ending and would never read it. */
  sendUserMessage(text: string): boolean {
    if (this.abortController.signal.aborted) return false;
    if (this.user.isWaitingForAnswer) {
      this.user.answer(text);
    } else {
      this.journal.addTimelineItem({ kind: 'user', text });
      this.user.steer(text);
    }
    return true;
  }

  /** The brain's list of tools stays as it was, but every call checks the permissions of the moment. */
  updatePermissions(permissions: AgentPermissions): void {
    this.journal.updateRecord({ permissions });
  }

  private async runLoop(): Promise<AgentEnding> {
    this.clock.enterWorking();
    for (let step = 0; step < maximumIterationsPerRun; step++) {
      this.throwIfStopped();
      if (this.clock.remainingRuntimeMs <= 0) return endingOnTimeLimit(this.journal.record.maxRuntimeMinutes);
      const ending = await this.takeStep();
      if (ending) return ending;
    }
    this.throwIfStopped();
    return endingOnStepLimit;
  }

  /** One request and what follows from it. Null when the work goes on. */
  private async takeStep(): Promise<AgentEnding | null> {
    if (!this.isServiceMidTurn) this.takeSteeringIntoConversation();
    const client = this.host.buildModelClient();
    if (!client) return endingWithoutBrain;

    const response = await this.askBrain(client);
    const { stopReason } = response;
    const toolUses = toolUsesToRun(response);
    this.takeResponse(response, { wantsTools: toolUses.length > 0 });

    if (stopReason === 'pause_turn') return null;
    if (stopReason === 'refusal') return endingOnRefusal;
    if (stopReason === 'unknown' && toolUses.length === 0) return endingOnBrokenOff;
    if (stopReason === 'max_tokens') {
      this.addUserBlocks([textBlock(outOfRoomNote)]);
      return null;
    }
    const finish =
      toolUses.length > 0 ? await this.runToolUses(toolUses) : { summary: this.lastAssistantText || 'Done.' };
    return finish && this.finishTask(finish);
  }

  private async askBrain(client: ModelClient): Promise<BrainResponse> {
    const { signal } = this.abortController;
    if (client.brainId !== this.journal.record.brainKind) this.journal.updateRecord({ brainKind: client.brainId });
    this.frozenRequest ??= freezeRequest(this.journal.record, this.host);
    this.user.noteRequestSent();
    const response = await client.streamMessage({
      ...this.frozenRequest,
      messages: this.conversation,
      maxTokens: maximumTokensPerRequest,
      tier: 'smart',
      purpose: 'agent',
      turnId: this.id,
      signal,
      onTextDelta: (text) => {
        if (signal.aborted) return;
        this.streamingText += text;
        this.host.onTextDelta(this.id, text);
      },
    });
    if (response.usage) this.journal.recordUsage(response.usage);
    this.throwIfStopped();
    return response;
  }

  private takeResponse({ content, stopReason }: BrainResponse, { wantsTools }: { wantsTools: boolean }): void {
    const openCalls = openServerCalls(content);
    this.isServiceMidTurn = stopReason === 'pause_turn' || (wantsTools && openCalls.length > 0);
    const kept = this.isServiceMidTurn ? content : content.filter((block) => !openCalls.includes(block));
    this.conversation = [...this.conversation, replyMessage(kept, { wantsTools })];
    this.journal.saveConversation(this.conversation);
    this.streamingText = '';

    const text = textOf(kept).trim();
    if (text) {
      this.lastAssistantText = text;
      this.journal.addTimelineItem({ kind: 'assistant', text });
    }
    this.logServerToolSteps(kept);
  }

  private logServerToolSteps(content: ContentBlock[]): void {
    for (const step of serverToolSteps(content, this.conversation)) {
      this.journal.addTimelineItem(step);
      if (step.state === 'ok') this.journal.updateRecord({ currentStep: step.title });
    }
  }

  /** Each result is saved as it comes, so that after an interruption the brain does not repeat what was done. */
  private async runToolUses(toolUses: ToolUseBlock[]): Promise<Finish | null> {
    let finish: Finish | null = null;
    for (const toolUse of toolUses) {
      this.throwIfStopped();
      const outcome = await this.tools.run(toolUse);
      this.addUserBlocks([toolResultBlock(toolUse.id, outcome)]);
      finish = outcome.finish ?? finish;
    }
    return finish;
  }

  /** Null when the user has written meanwhile: the spark is not done until it has read that. */
  private async finishTask({ summary, artifacts = [] }: Finish): Promise<AgentEnding | null> {
    await this.journal.refreshArtifacts();
    this.throwIfStopped();
    if (this.user.hasSteering) return null;
    this.journal.addTimelineItem({ kind: 'summary', text: summary });
    if (artifacts.length > 0) console.log(`📦 Spark ${this.id} artifacts:`, artifacts.join(', '));
    return { status: 'done', summary };
  }

  private takeSteeringIntoConversation(): void {
    if (this.user.hasSteering) this.addUserBlocks(this.user.takeSteering());
  }

  private addUserBlocks(blocks: ContentBlock[]): void {
    this.conversation = withUserBlocks(this.conversation, blocks);
    this.journal.saveConversation(this.conversation);
  }

  private throwIfStopped(): void {
    this.abortController.signal.throwIfAborted();
  }

  private handleRunError(error: unknown): AgentEnding | null {
    if (this.stopReason) return endingOnStop[this.stopReason];
    const isCancelled = error instanceof Error && ['AbortError', 'TimeoutError'].includes(error.name);
    const hasHitTimeLimit = this.abortController.signal.aborted || (isCancelled && this.clock.remainingRuntimeMs <= 0);
    return hasHitTimeLimit ? endingOnTimeLimit(this.journal.record.maxRuntimeMinutes) : endingOnFailure(this.id, error);
  }

  private settle(ending: AgentEnding): void {
    const { status } = ending;
    const detail = ending.status === 'done' ? null : ending.detail;
    this.journal.updateRecord({
      status,
      statusDetail: detail,
      currentStep: null,
      pendingQuestion: null,
      finishedAt: Date.now(),
      hasUnseenUpdate: true,
    });
    if (detail) {
      this.journal.addTimelineItem({ kind: 'notice', text: detail, tone: status === 'failed' ? 'error' : 'warning' });
    }
    console.log(`✨ Spark ${this.id} → ${status}${detail ? ` (${detail})` : ''}`);
    this.host.onAgentSettled(this.id, ending);
  }
}

/** A response that ended for an unknown reason, such as a full context, is whole only if it got as far as `finish`. */
function toolUsesToRun({ content, stopReason }: BrainResponse): ToolUseBlock[] {
  const toolUses = toolUsesOf(content);
  const hasFinished = stopReason === 'unknown' && toolUses.some(({ name }) => name === finishTool.name);
  return stopReason === 'tool_use' || hasFinished ? toolUses : [];
}
