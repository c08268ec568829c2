/*
 * Collects what a finished spark's card needs: its title, role and summary, and the opening text
 * of its best readable report. Failing to read the report is not an error for the caller; the card
 * then rests on the summary.
 */
import { errorMessage } from '@common/errors';
import type { AgentArtifact } from '@common/sparks/agentFiles';
import { cutTo } from '@common/text';
import type { SparkBriefing } from '../manager/agentReader';
import { rankedArtifacts } from '../voice/resultFiles';
import { readArtifactStart } from '../workspace/workspaceFiles';

const reportNamePattern = /\.(?:md|markdown|txt)$/i;
const maximumReportBytes = 200_000;
const readLength = 60_000;

export interface SparkCardSource {
  title: string;
  role: string;
  summary: string | null;
  /** The start of the spark's main report. */
  fileText: string | null;
  fileName: string | null;
}

/** Null when there is nothing to put on a card. */
export async function readSparkCardSource(briefing: SparkBriefing): Promise<SparkCardSource | null> {
  const { title, role, summary } = briefing;
  // Takes the first in rank that passes both tests, so an unsuitable file ahead of it is skipped.
  const report = rankedArtifacts(briefing.artifacts).find(
    ({ relativePath, sizeBytes }) => reportNamePattern.test(relativePath) && sizeBytes < maximumReportBytes,
  );
  const fileText = report ? await readReport(report) : null;
  if (!summary && !fileText) return null;
  // The name is given only along with text, since the card offers to open the full report whenever
  // there is a name.
  return { title, role, summary, fileText, fileName: report && fileText ? report.relativePath : null };
}

async function readReport({ path }: AgentArtifact): Promise<string | null> {
  try {
    return cutTo((await readArtifactStart(path, maximumReportBytes)).text, readLength);
  } catch (error) {
    console.warn(`⚠️ Couldn't read the spark's file for its card: ${errorMessage(error)}`);
    return null;
  }
}
