/*
 * Sorts files into kinds by their extension alone, to tell which can be previewed and which is
 * most likely the result.
 */
import type { AgentArtifact } from '@common/sparks/agentFiles';

const tableExtensions = ['.csv', '.tsv'];
/** These are more often a by-product than the result. */
const scratchExtensions = ['.txt', '.log'];
const previewableExtensions = [
  ...tableExtensions,
  ...scratchExtensions,
  ...'.md .markdown .json .html .htm .py .js .ts .sh .yaml .yml .xml'.split(' '),
];

export function fileName(relativePath: string): string {
  // The greedy match removes everything up to the last slash of either kind; a bare name is left
  // unchanged.
  return relativePath.replace(/^.*[/\\]/s, '');
}

export function isPreviewable(file: AgentArtifact): boolean {
  return endsInOneOf(previewableExtensions, file);
}

/** The file that is most likely what the user asked for. */
export function pickMainArtifact(files: readonly AgentArtifact[]): AgentArtifact | null {
  // Sorts a copy, as the given list is read-only.
  const newestFirst = files.toSorted((first, second) => second.modifiedAt - first.modifiedAt);
  // Of old.md, REPORT.MD, notes.txt and chart.png, oldest first, REPORT.MD wins: there is no
  // table, chart.png has no preview and notes.txt is scratch.
  return (
    newestFirst.find((file) => endsInOneOf(tableExtensions, file)) ??
    newestFirst.find((file) => isPreviewable(file) && !endsInOneOf(scratchExtensions, file)) ??
    newestFirst[0] ??
    null
  );
}

function endsInOneOf(extensions: readonly string[], { path }: AgentArtifact): boolean {
  return extensions.some((extension) => path.toLowerCase().endsWith(extension));
}
