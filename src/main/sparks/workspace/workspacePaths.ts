import { existsSync, lstatSync, mkdirSync, realpathSync } from 'node:fs';
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from 'node:path';
import { formatLocalISODate } from '@common/dates';
import { redactSecrets } from '@common/redactSecrets';
import { cutTo } from '@common/text';
import { desktop } from '@platform/desktop';

const maximumSlugLength = 48;

function agentsRootDirectory(): string {
  return join(desktop().app.folder('home'), 'Pavu', 'Agents');
}

/** The folder outlasts its spark, so a password told in the task must not be its name. */
export function slugForTitle(title: string): string {
  const words = redactSecrets(title)
    .toLowerCase()
    .normalize('NFKD')
    .replace(/[^\p{L}\p{N}]+/gu, '-')
    .replace(/^-/, '');
  return cutTo(words, maximumSlugLength).replace(/-$/, '') || 'spark';
}

/** Makes the folder as well, so that two sparks of one title, sent together, never share it. */
export function chooseWorkspacePath(title: string, createdAt: number): string {
  const base = join(agentsRootDirectory(), `${formatLocalISODate(createdAt)} ${slugForTitle(title)}`);
  let path = base;
  for (let number = 2; isTaken(path); number++) path = `${base} ${number}`;
  mkdirSync(path, { recursive: true });
  return path;
}

/** Creates the folder when it is missing, and gives its real path. */
export function ensureWorkspace(workspacePath: string): string {
  mkdirSync(workspacePath, { recursive: true });
  return realWorkspacePath(workspacePath);
}

/** Sparks may touch all that is in their workspace, so a command must not be able to swap it for a link to the keys. */
export function realWorkspacePath(workspacePath: string): string {
  if (lstatSync(workspacePath).isSymbolicLink()) throw new Error("This spark's workspace was replaced by a link.");
  return realpathSync.native(workspacePath);
}

/** The absolute path that a tool's path names. Fails when it lies outside the workspace or a link leads it there. */
export function resolveInsideWorkspace(workspacePath: string, requestedPath: string): string {
  const realWorkspace = ensureWorkspace(workspacePath);
  const expanded = requestedPath.trim().replace(/^~\/?/, () => desktop().app.folder('home') + sep);
  if (!expanded) throw new Error('A file path is required.');

  const resolved = resolve(realWorkspace, expanded);
  const root = [realWorkspace, resolve(workspacePath)].find((folder) => isWithin(folder, resolved));
  if (!root) throw new Error(`"${requestedPath}" is outside this spark's workspace. Use a path inside it.`);

  const path = join(realWorkspace, relative(root, resolved));
  let ancestor = path;
  while (ancestor !== realWorkspace && !isTaken(ancestor)) ancestor = dirname(ancestor);
  // A link to nothing has no real path, yet a write through it would create its target, wherever that is.
  if (!existsSync(ancestor) || !isWithin(realWorkspace, realpathSync.native(ancestor))) {
    throw new Error(`"${requestedPath}" leads outside this spark's workspace.`);
  }
  return path;
}

export function workspaceRelative(workspacePath: string, filePath: string): string {
  return relative(realPathOrSelf(workspacePath), filePath) || basename(filePath);
}

export function realPathOrSelf(path: string): string {
  return existsSync(path) ? realpathSync.native(path) : path;
}

/** `path` is the folder itself or lies below it. */
export function isWithin(folder: string, path: string): boolean {
  const way = relative(folder, path);
  return way.split(sep)[0] !== '..' && !isAbsolute(way);
}

/** Unlike `existsSync`, this also sees a link whose target is missing. */
export function isTaken(path: string): boolean {
  return lstatSync(path, { throwIfNoEntry: false }) !== undefined;
}
