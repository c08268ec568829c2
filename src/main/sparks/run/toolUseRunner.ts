/*
 * Routes each tool call to what handles it and gives back the result for the brain. Progress
 * reports, questions and finishing are handled here once their input has been validated; any other
 * name goes to runToolStep. All methods work on the same parts of one run: the journal takes the
 * writes to record and timeline, and a question stops the clock, waits on the user channel and
 * starts the clock again.
 */
import type { ToolUseBlock } from '@main/brain/messages';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { z } from 'zod';
import { normalizeSparkRole } from '../naming/sparkRole';
import type { AgentToolContext, AgentToolDefinition } from '../tools/agentTool';
import { parseAgentToolInput } from '../tools/agentTools';
import { askUserTool, finishTool, reportProgressTool } from '../tools/controlTools';
import { logPreviewOfInput } from '../tools/logPreview';
import type { AgentJournal } from './agentJournal';
import type { BackgroundAgentHost } from './backgroundAgentHost';
import { answerResult } from './conversation';
import { runToolStep } from './toolSteps';
import type { UserChannel } from './userChannel';
import type { WorkingClock } from './workingClock';

export type Finish = z.output<typeof finishTool.inputSchema>;

/** A call of `finish` also hands over what the task is to end with. */
type ToolUseOutcome = ToolResult & { finish?: Finish };

interface RunParts {
  host: BackgroundAgentHost;
  journal: AgentJournal;
  clock: WorkingClock;
  user: UserChannel;
  signal: AbortSignal;
}

/** Carries out the brain's tool calls for one run: the control tools itself, the others as steps of the chat. */
export class ToolUseRunner {
  constructor(private readonly parts: RunParts) {}

  async run(toolUse: ToolUseBlock): Promise<ToolUseOutcome> {
    const { journal } = this.parts;
    console.log(`🧰 Spark ${journal.record.id} → ${toolUse.name} ${logPreviewOfInput(toolUse.input)}`);
    switch (toolUse.name) {
      case reportProgressTool.name:
        return withValidInput(reportProgressTool, toolUse, ({ step, role }) => this.reportProgress(step, role));
      case askUserTool.name:
        return withValidInput(askUserTool, toolUse, ({ question }) => this.askUser(question, toolUse.id));
      case finishTool.name:
        // This only hands the parsed input over as finish; neither the record nor the timeline is
        // changed here.
        return withValidInput(finishTool, toolUse, (finish) => ({ text: 'Finished.', finish }));
      default:
        return runToolStep(journal, this.toolContext(), toolUse);
    }
  }

  /**
   * Built anew for each call, so a tool gets the permissions that the record holds at that moment,
   * and the memory store only if one of the two memory permissions is set.
   */
  private toolContext(): AgentToolContext {
    const { host, journal, user, signal } = this.parts;
    const { workspacePath, permissions, onlyReadsPlaces } = journal.record;
    return {
      workspacePath,
      permissions,
      onlyReadsPlaces,
      memoryStore: permissions.memoryRead || permissions.memoryWrite ? host.getMemoryStore() : null,
      places: host.getPlacesManager(),
      // Taking a confirmation uses it up: the channel clears its yes on the first take, so a
      // second take before another answer has been read gives false.
      takeConfirmation: () => user.takeConfirmation(),
      signal,
    };
  }

  private reportProgress(title: string, role: string | undefined): ToolResult {
    const { journal } = this.parts;
    // The first role stays: one that is already in the record wins over whatever a later report
    // sends.
    journal.updateRecord({ currentStep: title, role: journal.record.role ?? normalizeSparkRole(role) });
    journal.addTimelineItem({ kind: 'progress', title });
    return { text: 'Shown to the user.' };
  }

  /**
   * Keeps the tool call open until the user replies, and the reply becomes its result. The same
   * timeline item first shows the question alone and later the question with its answer.
   */
  private async askUser(question: string, toolUseId: string): Promise<ToolResult> {
    const { host, journal, clock, user } = this.parts;
    const item = journal.addTimelineItem({ kind: 'question', question, answer: null });
    // Books the time worked so far and stops the runtime timer, so waiting doesn't count. A spark
    // that works 2 minutes and then waits 10 has used 2 minutes of its limit.
    clock.leaveWorking();
    journal.updateRecord({
      status: 'needs_you',
      pendingQuestion: { toolUseId, question, timelineItemId: item.id },
      currentStep: 'Waiting for you',
      hasUnseenUpdate: true,
    });
    // The waiter has to exist before the host hears of the question. An answer that came in during
    // onAgentSettled would otherwise find nothing to resolve, and the await below would not end.
    const answered = user.waitForAnswer();
    host.onAgentSettled(journal.record.id, { status: 'needs_you', question });

    // Rejects when the question is abandoned. The error then goes to the caller, and the clock is
    // not started again here.
    const answer = await answered;
    item.update({ kind: 'question', question, answer });
    // This also sets the status back to 'working' and clears the pending question, but not
    // currentStep, hence the write that follows.
    clock.enterWorking();
    journal.updateRecord({ currentStep: null });
    return answerResult(answer);
  }
}

/**
 * Parses the input by the tool's schema before run sees it. When it doesn't fit, run is not
 * called, and the brain gets the problems as an error result.
 */
async function withValidInput<Schema extends z.ZodType>(
  tool: AgentToolDefinition<Schema>,
  { input }: ToolUseBlock,
  run: (input: z.output<Schema>) => ToolUseOutcome | Promise<ToolUseOutcome>,
): Promise<ToolUseOutcome> {
  const parsed = parseAgentToolInput(tool, input);
  return parsed.isValid ? run(parsed.input) : toolError(parsed.problems);
}
