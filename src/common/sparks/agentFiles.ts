/** A file that a spark made. */
export interface AgentArtifact {
  path: string;
  relativePath: string;
  sizeBytes: number;
  modifiedAt: number;
}

export type ArtifactPreview =
  | { kind: 'csv'; header: string[]; rows: string[][]; totalRows: number }
  | { kind: 'text'; text: string; isTruncated: boolean; isMarkdown: boolean }
  | { kind: 'unsupported'; reason: string };

/**
 * The type ties neither nullable member to a status, so check `destinationPath` for null even when
 * the status is "copied".
 */
export interface AgentCopyResult {
  status: 'copied' | 'cancelled' | 'failed';
  destinationPath: string | null;
  message: string | null;
}
