import { type Dirent, existsSync, type Stats } from 'node:fs';
import { readdir, stat } from 'node:fs/promises';
import { join, relative } from 'node:path';
import type { AgentArtifact } from '@common/sparks/agentFiles';
import { ensureWorkspace, isWithin, realPathOrSelf, realWorkspacePath, resolveInsideWorkspace } from './workspacePaths';

const maximumArtifacts = 200;
const maximumListedEntries = 300;
const deepestListedLevel = 4;
const deepestScannedLevel = 5;

/** Dependencies and build output: large, and never what a spark was asked for. */
export const skippedFolderNames: ReadonlySet<string> = new Set([
  'node_modules',
  '.git',
  '.venv',
  'venv',
  '__pycache__',
  '.next',
  'dist',
  'build',
  '.cache',
]);

interface WalkOptions {
  deepestLevel: number;
  /** Chooses and orders the entries of one folder. */
  arrange(entries: Dirent[]): Dirent[];
}

/** A folder of the workspace as an indented tree, for the brain. */
export async function listWorkspace(workspacePath: string, requestedPath = '.'): Promise<string> {
  const lines: string[] = [];
  const entries = walk(resolveInsideWorkspace(workspacePath, requestedPath), {
    deepestLevel: deepestListedLevel,
    arrange: (all) => all.sort((a, b) => a.name.localeCompare(b.name)),
  });
  for await (const { entry, path, level } of entries) {
    lines.push('  '.repeat(level) + (await describeEntry(entry, path)));
    if (lines.length === maximumListedEntries) return [...lines, '… (more not shown)'].join('\n');
  }
  return lines.join('\n') || '(empty)';
}

/** The files that a spark made, newest first. */
export async function scanArtifacts(workspacePath: string): Promise<AgentArtifact[]> {
  if (!existsSync(workspacePath)) return [];
  const root = realWorkspacePath(workspacePath);
  const artifacts: AgentArtifact[] = [];
  const entries = walk(root, {
    deepestLevel: deepestScannedLevel,
    arrange: (all) => all.filter(({ name }) => !name.startsWith('.')),
  });
  for await (const { entry, path } of entries) {
    const details = entry.isFile() && (await detailsOf(path));
    if (!details) continue;
    artifacts.push({ path, relativePath: relative(root, path), sizeBytes: details.size, modifiedAt: details.mtimeMs });
    if (artifacts.length === maximumArtifacts) break;
  }
  return artifacts.sort((a, b) => b.modifiedAt - a.modifiedAt);
}

/** The names of the links in a workspace that lead to a folder outside it. */
export async function outwardLinkNames(workspacePath: string): Promise<string[]> {
  const root = ensureWorkspace(workspacePath);
  const names: string[] = [];
  for await (const { entry, path } of walk(root, { deepestLevel: deepestScannedLevel, arrange: (all) => all })) {
    const leadsToFolder = entry.isSymbolicLink() && (await detailsOf(path))?.isDirectory();
    if (leadsToFolder && !isWithin(root, realPathOrSelf(path))) names.push(entry.name);
  }
  return names;
}

/** A folder that cannot be read counts as empty. */
export function entriesOf(folder: string): Promise<Dirent[]> {
  return readdir(folder, { withFileTypes: true }).catch(() => []);
}

/** Null for a file that went away or may not be looked at. */
export function detailsOf(path: string): Promise<Stats | null> {
  return stat(path).catch(() => null);
}

/** Depth first. Links are not followed. */
async function* walk(
  folder: string,
  options: WalkOptions,
  level = 0,
): AsyncGenerator<{ entry: Dirent; path: string; level: number }> {
  for (const entry of options.arrange(await entriesOf(folder))) {
    const path = join(folder, entry.name);
    yield { entry, path, level };
    if (entry.isDirectory() && level < options.deepestLevel && !skippedFolderNames.has(entry.name)) {
      yield* walk(path, options, level + 1);
    }
  }
}

async function describeEntry(entry: Dirent, path: string): Promise<string> {
  if (entry.isDirectory()) return `${entry.name}/`;
  const details = await detailsOf(path);
  return details ? `${entry.name} (${details.size} bytes)` : entry.name;
}
