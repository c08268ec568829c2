const token = /"[^"]*"|'[^']*'|\S+/g;

/** What stands before a path is anything that cannot be part of a name. */
const pathStart = String.raw`(?<![\w.-])`;
const homeVariable = /\$\{?(?:HOME|USERPROFILE|env:)/i;
const parentFolder = new RegExp(String.raw`${pathStart}\.\.(?![\w.-])`);
const pathLike = /[/\\]|^~|^[a-z]:/i;

const waysOut = [
  // An absolute path, or the root.
  new RegExp(String.raw`${pathStart}/(?:[^\s/]|$)`),
  // The home folder, the user's own or `~name`.
  new RegExp(String.raw`${pathStart}~\w*(?:[/\\\s;&|)}"'\x60]|$)`),
  // A drive.
  new RegExp(String.raw`${pathStart}[a-z]:[/\\]`, 'i'),
  // The root of the current drive.
  /^\\\w+\\/,
  // A path that begins with a variable, which can hold anything.
  /^(?:\$(?!PAVU_SPARK_WORKSPACE\/)\w+|%\w+%)[^/\\]*[/\\]/,
  // A network path.
  new RegExp(String.raw`${pathStart}\\\\[^\\]`),
  homeVariable,
  parentFolder,
];

/** With no folder named, `cd` goes home or back, where every relative path after it then points. */
const bareChangeOfFolder = /(?<![^\s;&|(])(?:cd|pushd)(?:[ \t]+-+\w?)?[ \t]*(?:[;&|\n]|$)/;

/** A pattern in the place of a folder's name, or a search that follows links. */
const wayIntoAnyLink = /[*?\]}][^\s/\\]*[/\\]|\s-(?:[HL]|follow|[Rr]ecurse)\b/;

/** The command names at least one path, and none of them leaves the workspace, as it is written or through a link. */
export function staysInsideWorkspace(command: string, outwardLinks: readonly string[]): boolean {
  const paths = pathTokens(command);
  return (
    paths.length > 0 &&
    !paths.some(leavesWorkspace) &&
    !bareChangeOfFolder.test(command) &&
    !outwardLinks.some((link) => mayPassThrough(link, command))
  );
}

function mayPassThrough(link: string, command: string): boolean {
  const unquoted = (text: string) => text.replace(/["'\\]/g, '').toLowerCase();
  return wayIntoAnyLink.test(command) || unquoted(command).includes(unquoted(link));
}

function pathTokens(command: string): string[] {
  return (command.match(token) ?? [])
    .map((text) => text.replace(/^["']|["']$/g, ''))
    .filter((text) => [pathLike, homeVariable, parentFolder].some((pattern) => pattern.test(text)));
}

function leavesWorkspace(pathToken: string): boolean {
  return waysOut.some((pattern) => pattern.test(pathToken));
}
