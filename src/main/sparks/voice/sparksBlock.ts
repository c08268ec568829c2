/*
 * Writes the block of text that sums up the sparks for a spoken turn. Briefings are sorted by
 * status into working, waiting and recently ended; each group becomes a section with one line per
 * spark, made of its name and the facts that fit its state. Free text is shortened per field
 * first, then the whole block is cut at a line if it is still too long. The grouping is also used
 * on its own by the text that follows the sending of a spark.
 */
import { liveAgentStatuses } from '@common/sparks/agentsState';
import { shorten } from '@common/text';
import { recentSparkWindowMs, type SparkBriefing } from '../manager/agentReader';
import { isClutter, rankedArtifacts } from './resultFiles';
import { homeRelative, nameOf, spokenDuration, unitsLabel } from './sparkPhrases';

const maximumSparksBlockLength = 1800;
const maximumEntriesPerSection = 5;
const maximumFilesPerSpark = 3;
const lengths = { step: 70, question: 220, detail: 80, summary: 240 };
const closingTag = '</sparks>';

type RelevantSparks = Record<'working' | 'needsYou' | 'recent', SparkBriefing[]>;

/**
 * A spark that is no longer live counts as recent only while its age is below the window. An age
 * equal to the window is already out.
 */
export function relevantSparks(briefings: readonly SparkBriefing[], nowMs = Date.now()): RelevantSparks {
  return {
    working: briefings.filter(({ status }) => status === 'working' || status === 'queued'),
    needsYou: briefings.filter(({ status }) => status === 'needs_you'),
    recent: briefings.filter(
      (spark) => !liveAgentStatuses.includes(spark.status) && nowMs - settledAt(spark) < recentSparkWindowMs,
    ),
  };
}

/** What every spoken turn is told about the sparks; empty when none matters now. */
export function formatSparksBlock(briefings: readonly SparkBriefing[], nowMs = Date.now()): string {
  const { working, needsYou, recent } = relevantSparks(briefings, nowMs);
  const lines = [
    ...section('working on:', working, (spark) => workingFacts(spark, nowMs)),
    ...section('waiting on the user:', needsYou, waitingFacts),
    ...section('finished recently:', recent, (spark) => settledFacts(spark, nowMs)),
  ];
  return lines.length > 0 ? cutAtLine(['<sparks>', ...lines, closingTag].join('\n')) : '';
}

/**
 * Sparks beyond the fifth are dropped without a note, in the order the briefings came. An empty
 * group gives no heading either.
 */
function section(heading: string, sparks: SparkBriefing[], factsOf: (spark: SparkBriefing) => string[]): string[] {
  const entries = sparks
    .slice(0, maximumEntriesPerSection)
    .map((spark) => [`- [${spark.id}] ${nameOf(spark)}`, ...factsOf(spark)].join(' · '));
  return entries.length > 0 ? [heading, ...entries] : [];
}

function workingFacts(spark: SparkBriefing, nowMs: number): string[] {
  const step =
    spark.status === 'queued' ? 'getting started' : shorten(spark.currentStep || 'working', lengths.step).toLowerCase();
  // A spark with no working time yet shows the time since it was created instead.
  return [`now: ${step}`, `${spokenDuration(spark.workingMs || nowMs - spark.createdAt)} in`, unitsLabel(spark)];
}

function waitingFacts({ question }: SparkBriefing): string[] {
  return [`asks: "${shorten(question ?? 'it has a question', lengths.question)}"`];
}

function settledFacts(spark: SparkBriefing, nowMs: number): string[] {
  const { status, statusDetail, summary, heardAt } = spark;
  const when = `${status} ${spokenDuration(nowMs - settledAt(spark))} ago`;
  // Heard state, summary and files are told only of sparks that are done; others give their
  // detail, if there is one.
  if (status !== 'done')
    return [statusDetail ? `${when} (${shorten(statusDetail, lengths.detail).toLowerCase()})` : when];

  // Clutter is removed before the slice, so it doesn't use up one of the three places.
  const files = rankedArtifacts(spark.artifacts)
    .filter((artifact) => !isClutter(artifact))
    .slice(0, maximumFilesPerSpark)
    .map(({ path }) => homeRelative(path));
  return [
    when,
    heardAt === null ? 'user has NOT heard it yet' : 'user has heard it',
    ...(summary ? [`result: ${shorten(summary, lengths.summary)}`] : []),
    ...(files.length > 0 ? [`files: ${files.join(', ')}`] : []),
  ];
}

/**
 * Falls back to the last update for a spark without a finishing time.
 */
function settledAt({ finishedAt, updatedAt }: SparkBriefing): number {
  return finishedAt ?? updatedAt;
}

function cutAtLine(block: string): string {
  if (block.length <= maximumSparksBlockLength) return block;
  const ending = `\n…\n${closingTag}`;
  // Room for the ending is set aside first: it has 12 characters, so 1788 of the block are kept,
  // then shortened to the last line break. The result stays within 1800 and the closing tag
  // survives.
  const start = block.slice(0, maximumSparksBlockLength - ending.length);
  return start.slice(0, start.lastIndexOf('\n')) + ending;
}
