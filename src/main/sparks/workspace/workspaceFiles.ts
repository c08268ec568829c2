import { constants } from 'node:fs';
import { mkdir, open, realpath, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { resolveInsideWorkspace } from './workspacePaths';

const maximumReadBytes = 200_000;
export const maximumWriteBytes = 5_000_000;

export type WriteMode = 'write' | 'append';

// A command can leave a named pipe in the workspace, and opening one would otherwise wait for ever.
const { O_APPEND, O_CREAT, O_NONBLOCK, O_RDONLY, O_TRUNC, O_WRONLY } = constants;
const readFlags = O_RDONLY | O_NONBLOCK;
const writeFlags: Record<WriteMode, number> = {
  write: O_WRONLY | O_CREAT | O_TRUNC | O_NONBLOCK,
  append: O_WRONLY | O_CREAT | O_APPEND | O_NONBLOCK,
};

interface FileStart {
  text: string;
  isTruncated: boolean;
}

/** Gives the absolute path that was written. */
export async function writeWorkspaceFile(
  workspacePath: string,
  requestedPath: string,
  content: string,
  mode: WriteMode,
): Promise<string> {
  if (Buffer.byteLength(content) > maximumWriteBytes) {
    throw new Error('That is too much to write at once (5 MB max). Split it up.');
  }
  const filePath = resolveInsideWorkspace(workspacePath, requestedPath);
  await mkdir(dirname(filePath), { recursive: true });
  await writeFile(filePath, content, { flag: writeFlags[mode] });
  return filePath;
}

export async function readWorkspaceFile(
  workspacePath: string,
  requestedPath: string,
): Promise<FileStart & { filePath: string }> {
  const filePath = resolveInsideWorkspace(workspacePath, requestedPath);
  return { ...(await readFileStart(filePath, maximumReadBytes)), filePath };
}

/**
 * A file is recorded by its real path, and read later with Pavu's own rights. A link put on that path meanwhile could
 * lead to what the sandbox keeps from sparks.
 */
export async function readArtifactStart(artifactPath: string, maximumBytes: number): Promise<FileStart> {
  if ((await realpath(artifactPath)) !== artifactPath) throw new Error('The file was replaced by a link.');
  return readFileStart(artifactPath, maximumBytes);
}

/** Reads no more than `maximumBytes`, however large the file is. */
async function readFileStart(filePath: string, maximumBytes: number): Promise<FileStart> {
  const file = await open(filePath, readFlags);
  try {
    const { size } = await file.stat();
    const { buffer, bytesRead } = await file.read(Buffer.allocUnsafe(maximumBytes), 0, maximumBytes, 0);
    return { text: buffer.toString('utf8', 0, bytesRead), isTruncated: size > maximumBytes };
  } finally {
    await file.close();
  }
}
