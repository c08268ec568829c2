/*
 * Carries out one tool call while keeping the chat and the record in step with it. The step is
 * first written with a title guessed from the call alone, then the tool runs, and its outcome
 * replaces the guess. The record's current step, its place and the artifacts are updated along the
 * way.
 */
import { integrationName } from '@common/integrations/integrationCatalog';
import { truncate } from '@common/text';
import type { ToolUseBlock } from '@main/brain/messages';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { findIntegrationTool } from '@main/integrations/integrationTools';
import { type AgentToolContext, inWords } from '../tools/agentTool';
import { runAgentTool } from '../tools/agentTools';
import { commandTitleLength, commandTool } from '../tools/commandTool';
import { memoryTools } from '../tools/memoryTools';
import type { AgentJournal } from './agentJournal';
import type { StepContent } from './serverToolSteps';

/** Runs a tool as a step of the chat, which shows as running at once and is then rewritten with the outcome. */
export async function runToolStep(
  journal: AgentJournal,
  context: AgentToolContext,
  toolUse: ToolUseBlock,
): Promise<ToolResult> {
  const opening = openingOf(toolUse);
  const item = journal.addTimelineItem({ kind: 'step', ...opening, state: 'running', exitCode: null });
  // Other kinds leave currentStep as it is, so a title set by a progress report stays in view
  // while files are read or written.
  if (opening.stepKind === 'command') journal.updateRecord({ currentStep: opening.title });

  const outcome = await runAgentTool(context, toolUse.name, toolUse.input);

  // The first successful step that names a place settles it. Later places don't replace it, and a
  // failed step sets none.
  if (outcome.placeId && !outcome.isError && !journal.record.placeId)
    journal.updateRecord({ placeId: outcome.placeId });
  item.update({
    kind: 'step',
    stepKind: outcome.stepKind,
    title: outcome.stepTitle,
    detail: outcome.stepDetail ?? opening.detail,
    state: outcome.isError ? 'error' : 'ok',
    exitCode: outcome.exitCode ?? null,
  });
  // Awaited so that the refresh is over before the caller gets the result.
  if (outcome.didChangeFiles) await journal.refreshArtifacts();
  return outcome;
}

function openingOf({ name, input }: ToolUseBlock): Pick<StepContent, 'stepKind' | 'title' | 'detail'> {
  const appTool = findIntegrationTool(name);
  if (appTool) {
    return { stepKind: 'integration', title: `Using ${integrationName(appTool.integrationId)}…`, detail: null };
  }
  if (name === commandTool.name) {
    // Nothing here has checked the input yet, so a missing command becomes empty text and a value
    // of another type is turned into text.
    const command = String(input.command ?? '');
    return { stepKind: 'command', title: `Running ${truncate(command, commandTitleLength)}`, detail: `$ ${command}` };
  }
  // 'file' is the fallback for every name that is no integration, command or memory tool. It holds
  // only until the outcome brings its own kind.
  const stepKind = memoryTools.some((tool) => tool.name === name) ? 'memory' : 'file';
  return { stepKind, title: `${inWords(name)}…`, detail: null };
}
