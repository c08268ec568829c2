/*
 * Routes one spoken request about a spark to the action behind it, and answers with text for the
 * brain to speak from. A request to stop everything is caught first; any other is resolved to one
 * spark, whose briefing then goes to a handler. Replies and steering both end in the same sending
 * step, which gives the prepared outcome only if the manager took the message. The handlers choose
 * their wording, and in part whether they act at all, by the status in that briefing.
 */
import { liveAgentStatuses } from '@common/sparks/agentsState';
import type { SparkRequest } from '@main/brain/tools/sparkTools';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { AgentManager } from '../agentManager';
import type { SparkBriefing } from '../manager/agentReader';
import { resolveSpark, type SparkPreference } from './resolveSpark';
import { describeSpark, mentionOf } from './sparkPhrases';
import { openSparkResult, sparkDetails } from './sparkResults';

/**
 * Anchored at both ends, so "all sparks" matches, while "all the hotels" goes on to be resolved as
 * one spark.
 */
const allPhrasePattern = /^(?:all|every|everything|all of them|all (?:the )?sparks|every spark|all agents)$/i;
const confirmBriefly = 'Confirm that in a few words.';
const acknowledgeBriefly = 'Acknowledge it in a few words.';

/**
 * Goes to resolveSpark along with the spoken name. The Record type makes a request kind without an
 * entry here a compile error.
 */
const preferences: Record<SparkRequest['kind'], SparkPreference> = {
  reply: 'needs-you',
  steer: 'live',
  stop: 'live',
  open: 'finished',
  details: 'any',
};

/** Carries out what the user said about a spark, and tells the brain what came of it. */
export async function runSparkRequest(manager: AgentManager, request: SparkRequest): Promise<ToolResult> {
  const briefings = manager.reader.getSparkBriefings();
  // Comes before resolving, since such a phrase stands for no single spark. A stop that names
  // nothing becomes an empty string, which the pattern doesn't match, so it goes on to be resolved
  // to one spark.
  if (request.kind === 'stop' && allPhrasePattern.test(request.spark?.trim() ?? '')) return stopAll(manager, briefings);

  const resolved = resolveSpark(request.spark, briefings, preferences[request.kind]);
  if ('problem' in resolved) return toolError(resolved.problem);
  const spark = manager.reader.getSparkBriefing(resolved.spark.id) ?? resolved.spark;
  switch (request.kind) {
    case 'reply':
      return reply(manager, spark, request.text);
    case 'steer':
      return passOn(manager, spark, request.instruction, steeringOutcome(spark, request.instruction));
    case 'stop':
      return stop(manager, spark);
    case 'open':
      return openSparkResult(manager, spark, request);
    case 'details':
      return sparkDetails(manager, spark);
  }
}

function reply(manager: AgentManager, spark: SparkBriefing, text: string): ToolResult {
  const named = describeSpark(spark);
  // A spark that has ended is refused here, while steering lets it through to pick the work up
  // again, hence the pointer to steer_spark.
  if (!isLive(spark)) {
    return toolError(
      `${named} isn't waiting on a question (it's ${spark.status}). If the user wants it to do more, use steer_spark.`,
    );
  }
  const outcome =
    spark.status === 'needs_you'
      ? `Answered the question from ${named} ("${spark.question ?? ''}") with "${text}". It's working again. Confirm that casually, in a few words.`
      : `${named} had no open question, so this went in as a note while it works. ${confirmBriefly}`;
  return passOn(manager, spark, text, outcome);
}

function steeringOutcome(spark: SparkBriefing, instruction: string): string {
  const named = describeSpark(spark);
  if (spark.status === 'needs_you') {
    return `${named} was waiting on "${spark.question ?? ''}", so this went in as its answer. It's working again. ${confirmBriefly}`;
  }
  return isLive(spark)
    ? `Passed "${instruction}" on to ${named}; it takes it in at its next step. ${confirmBriefly}`
    : `${named} had finished, so it's picking the work up again with "${instruction}". ${confirmBriefly} The user hears back when it's done.`;
}

function passOn(manager: AgentManager, spark: SparkBriefing, message: string, outcome: string): ToolResult {
  // The outcome was worded before the sending, so it may be told only when sendMessage returns
  // true.
  if (manager.sendMessage(spark.id, message)) return { text: outcome };
  const reason =
    spark.status === 'queued' ? "it's still getting started, so try again in a moment" : "it can't take one now";
  return toolError(`The message did not reach ${describeSpark(spark)}: ${reason}. Tell the user in a few words.`);
}

function stop(manager: AgentManager, spark: SparkBriefing): ToolResult {
  const named = describeSpark(spark);
  // Having nothing to stop is a plain answer and not a tool error, and the manager isn't called.
  if (!isLive(spark)) return { text: `${named} isn't running (it's ${spark.status}). Nothing to stop.` };
  manager.stop(spark.id);
  return { text: `Stopped ${named}. Its files so far stay in its folder. ${acknowledgeBriefly}` };
}

function stopAll(manager: AgentManager, briefings: SparkBriefing[]): ToolResult {
  const live = briefings.filter(isLive);
  // A spark can wait for so long that it is no longer among those briefed.
  const count = manager.stopAll();
  if (count === 0) return { text: 'No sparks are running.' };
  // A count of 1 with a live briefing names that spark with its id; a count of 3 gives "all 3
  // sparks: " and the mentions without ids.
  const stopped =
    count === 1 && live[0] ? describeSpark(live[0]) : `all ${count} sparks: ${live.map(mentionOf).join(', ')}`;
  return { text: `Stopped ${stopped}. ${acknowledgeBriefly}` };
}

function isLive({ status }: SparkBriefing): boolean {
  return liveAgentStatuses.includes(status);
}
