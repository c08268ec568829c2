import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

export interface ScratchFile {
  folderPrefix: `pavu-${string}-`;
  fileName: string;
}

/** Lends a path in a fresh folder of its own, so that overlapping captures never share a file. */
export async function withScratchFile<Result>(
  { folderPrefix, fileName }: ScratchFile,
  use: (path: string) => Promise<Result>,
): Promise<Result> {
  const folder = await mkdtemp(join(tmpdir(), folderPrefix));
  try {
    return await use(join(folder, fileName));
  } finally {
    // The caller has no use for the outcome: what cannot be removed now is the system's to clear.
    rm(folder, { recursive: true, force: true }).catch(() => {});
  }
}
