const token = /"[^"]*"|'[^']*'|\S+/g;

/** What stands before a path is anything that cannot be part of a name. */
const pathStart = String.raw`(?<![\w.-])`;
const homeVariable = /\$\{?(?:HOME|USERPROFILE|env:)/i;
const parentFolder = new RegExp(String.raw`${pathStart}\.\.(?![\w.-])`);
const pathLike = /[/\\]|^~|^[a-z]:/i;

const waysOut = [
  // An absolute path, or the root.
  new RegExp(String.raw`${pathStart}/(?:[^\s/]|$)`),
  // The home folder.
  new RegExp(String.raw`${pathStart}~(?:[/\\\s;&|)}"'\x60]|$)`),
  // A drive.
  new RegExp(String.raw`${pathStart}[a-z]:[/\\]`, 'i'),
  // A network path.
  new RegExp(String.raw`${pathStart}\\\\[^\\]`),
  homeVariable,
  parentFolder,
];

/** `cd` with no argument goes to the home folder, where every relative path after it then points. */
const bareChangeOfFolder = /(?<![^\s;&|(])cd[ \t]*(?:[;&|\n]|$)/;

/** The command names at least one path, and none of them leaves the workspace. */
export function staysInsideWorkspace(command: string): boolean {
  const paths = pathTokens(command);
  return paths.length > 0 && !paths.some(leavesWorkspace) && !bareChangeOfFolder.test(command);
}

function pathTokens(command: string): string[] {
  return (command.match(token) ?? [])
    .map((text) => text.replace(/^["']|["']$/g, ''))
    .filter((text) => [pathLike, homeVariable, parentFolder].some((pattern) => pattern.test(text)));
}

function leavesWorkspace(pathToken: string): boolean {
  return waysOut.some((pattern) => pattern.test(pathToken));
}
