import { stat } from 'node:fs/promises';
import type { AgentArtifact } from '@common/sparks/agentFiles';
import { cutTo } from '@common/text';
import type { SparkBriefing } from '../manager/agentReader';
import { readArtifactStart } from '../workspace/workspaceFiles';

const clutterPattern = /(?:^|[\\/])\.|\.log$|node_modules[\\/]/;
/** The likeliest to be the result come first; what fits none ranks after them. */
const resultPatterns = [/\.csv$/, /\.(?:md|html|pdf|xlsx|docx|pptx|key|numbers|pages)$/, /\.(?:txt|json)$/];
const clutterRank = 9;

const previewablePattern = /\.(?:csv|md|txt|json|html|tsv)$/i;
const maximumPreviewedBytes = 1_500_000;
const previewLength = 1400;
const maximumBytesPerCharacter = 4;

function artifactRank({ relativePath }: AgentArtifact): number {
  const path = relativePath.toLowerCase();
  if (clutterPattern.test(path)) return clutterRank;
  const rank = resultPatterns.findIndex((pattern) => pattern.test(path));
  return rank === -1 ? resultPatterns.length : rank;
}

/** Hidden files, logs and dependencies. */
export function isClutter(artifact: AgentArtifact): boolean {
  return artifactRank(artifact) === clutterRank;
}

/** By how likely each is to be the spark's result, then newest first. */
export function rankedArtifacts(artifacts: readonly AgentArtifact[]): AgentArtifact[] {
  return artifacts.toSorted((a, b) => artifactRank(a) - artifactRank(b) || b.modifiedAt - a.modifiedAt);
}

/** The file whose path holds most of the words, or else the likeliest result. */
export function chooseArtifact({ artifacts }: SparkBriefing, fileQuery = ''): AgentArtifact | null {
  const words = fileQuery.toLowerCase().match(/[\p{L}\p{N}]{2,}/gu) ?? [];
  const score = ({ relativePath }: AgentArtifact) =>
    words.filter((word) => relativePath.toLowerCase().includes(word)).length;
  return rankedArtifacts(artifacts).sort((a, b) => score(b) - score(a))[0] ?? null;
}

/** The start of a text file. Null for any other file, a large one, or one that cannot be read. */
export async function previewOf(path: string): Promise<string | null> {
  if (!previewablePattern.test(path)) return null;
  try {
    if ((await stat(path)).size > maximumPreviewedBytes) return null;
    const { text } = await readArtifactStart(path, (previewLength + 1) * maximumBytesPerCharacter);
    return text.length > previewLength ? `${cutTo(text, previewLength)}\n…` : text;
  } catch {
    // The user may have moved it, and the rest of the details stand without it.
    return null;
  }
}
