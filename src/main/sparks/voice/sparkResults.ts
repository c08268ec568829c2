/*
 * Answers the two requests that look into a spark's work: opening what it made, and telling how it
 * stands. Opening picks one artifact and shows it in its app or in Finder, or falls back to the
 * workspace folder when none is chosen. Telling gathers status, task, messages and files into
 * lines of text for the brain. Both mark a finished spark as heard, and failures to open come back
 * as tool errors instead of exceptions.
 */
import { existsSync } from 'node:fs';
import { errorMessage } from '@common/errors';
import type { AgentArtifact } from '@common/sparks/agentFiles';
import { countOf, cutTo } from '@common/text';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import { desktop } from '@platform/desktop';
import type { AgentManager } from '../agentManager';
import type { SparkBriefing } from '../manager/agentReader';
import { chooseArtifact, previewOf, rankedArtifacts } from './resultFiles';
import { describeSpark, spokenDuration } from './sparkPhrases';

/**
 * The lengths are limits for cutTo, the counts are numbers of messages and files.
 */
const detailLimits = { taskLength: 800, messageCount: 3, messagesLength: 1500, fileCount: 8 };

export async function openSparkResult(
  manager: AgentManager,
  spark: SparkBriefing,
  { file, revealInFinder }: { file?: string; revealInFinder?: boolean },
): Promise<ToolResult> {
  const artifact = chooseArtifact(spark, file);
  // Of a spark that is still at work, the result is yet to be heard.
  if (spark.status === 'done') manager.markHeard([spark.id]);
  // Unlike being heard, being seen is marked whatever the status.
  manager.markSeen(spark.id);
  if (!artifact) return openFolder(spark);
  // The chosen artifact is taken off the count, so a spark with four files reports three others.
  return revealInFinder ? revealFile(artifact) : openFile(artifact, spark.artifacts.length - 1);
}

async function openFolder(spark: SparkBriefing): Promise<ToolResult> {
  const named = describeSpark(spark);
  // Without a workspace path there is nothing to hand to the desktop, so this ends before the
  // attempt.
  if (!spark.workspacePath) return toolError(`${named} has no files yet.`);
  try {
    await desktop().links.openPath(spark.workspacePath);
    return { text: `Opened the folder of ${named} in Finder (it has no result files).` };
  } catch (error) {
    return toolError(`${named} has no files yet (${errorMessage(error)}).`);
  }
}

function revealFile({ path, relativePath }: AgentArtifact): ToolResult {
  // The file manager would do nothing, and not say so.
  if (!existsSync(path)) return toolError(`Couldn't open ${relativePath}: it is no longer there.`);
  desktop().links.showInFileManager(path);
  return { text: `Showed ${relativePath} in Finder.` };
}

async function openFile({ path, relativePath }: AgentArtifact, otherCount: number): Promise<ToolResult> {
  try {
    // Awaited inside the try, so that a rejected opening becomes an error the brain can tell of.
    await desktop().links.openPath(path);
  } catch (error) {
    return toolError(`Couldn't open ${relativePath}: ${errorMessage(error)}`);
  }
  const others = otherCount > 0 ? ` (it made ${countOf(otherCount, 'other file')} too)` : '';
  return { text: `Opened ${relativePath} in its default app${others}. Say so in a few words.` };
}

export async function sparkDetails(manager: AgentManager, spark: SparkBriefing): Promise<ToolResult> {
  const { id, status, statusDetail, currentStep, question, summary } = spark;
  if (status === 'done') manager.markHeard([id]);
  // Entries may be null or empty, and the filter before the join drops them, so a missing step or
  // question leaves no blank line.
  const lines = [
    `spark: ${describeSpark(spark)}: ${status}${statusDetail ? ` (${statusDetail})` : ''}, ${spokenDuration(spark.workingMs)} of work.`,
    `task: ${cutTo(spark.task, detailLimits.taskLength)}`,
    currentStep && `now: ${currentStep}`,
    question && `waiting on: ${question}`,
    summary ? `result: ${summary}` : latestMessages(manager, id),
    ...(await fileLines(spark)),
    'Tell the user what matters in a sentence or two, said aloud and not as a list.',
  ];
  return { text: lines.filter(Boolean).join('\n') };
}

/**
 * With no messages the join gives an empty string, which is returned as it is, so the heading
 * doesn't stand alone.
 */
function latestMessages({ reader }: AgentManager, agentId: string): string {
  const messages = reader.getRecentMessages(agentId, detailLimits.messageCount).join('\n');
  return messages && `latest messages:\n${cutTo(messages, detailLimits.messagesLength)}`;
}

async function fileLines({ artifacts }: SparkBriefing): Promise<string[]> {
  const files = rankedArtifacts(artifacts).slice(0, detailLimits.fileCount);
  // The list is ranked, so its first file is the one previewed. An empty list ends here with a
  // line that says so.
  const [main] = files;
  if (!main) return ['no files yet.'];
  const preview = await previewOf(main.path);
  const listing = `files: ${files.map(({ relativePath }) => relativePath).join(', ')}`;
  // An empty preview leaves out its heading too, and only the listing remains.
  return preview ? [listing, `start of ${main.relativePath}:`, preview] : [listing];
}
