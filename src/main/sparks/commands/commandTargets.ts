const { raw } = String;

const quoted = raw`"(?:\\.|[^"\\])*"|'[^']*'`;
/** A pipe at either side of a line break, or a comma before it, joins the lines. */
const statement = new RegExp(raw`(?:${quoted}|\\;|[|,]\s*\n|\n(?=[ \t]*\|)|(?!&&|\|\|)[^;\n])+`, 'gs');
const pipelineStage = new RegExp(`(?:${quoted}|[^|])+`, 'gs');

const changeOfFolder = /(?<![^\s;&|({"'])(?:cd|chdir|pushd|sl|Set-Location|Push-Location)\b/i;
/** One that prints nothing but its files, and is not the end of a group of commands. */
const listing = /^\s*(?:find|ls|dir|gci|Get-ChildItem)\s(?!.*(?:-(?:exec|ok|f?printf)|(?<![\\>])[&)}]))/is;
const plainXargs = /^\s*xargs(?:\s+-[0r]+)*\s+(?!-)/;

const listReaders = [
  /\b(?:g?xargs|zargs|parallel)\b/,
  /\s--?[\w-]+-from\b/,
  /\btar\s+(?:.*\s-|-)?\w*T/,
  // Within one stage, a pipe lies in a text for another shell.
  /\|/,
];
const knownValue = /\$(?:PAVU_SPARK_WORKSPACE|null|true|false)\b/g;
/** A variable, a substitution, PowerShell's splatting, or input from a file. */
const expansion = /\$(?!["']?(?:\s|$))|`|\s@\w|</;
const quotedText = /"[^"]*"|'[^']*'/g;
/** PowerShell runs what stands in brackets. Those of a call, of `find` and of a zsh pattern are something else. */
const subexpression = /(?<![\w\\*])\((?!'')/;

/**
 * Whether the command spells out all that `actions` act on, and the folder in which they do it. It does not when they
 * get their targets from a list, a variable or another command, which can name anything.
 */
export function spellsOutTargets(command: string, actions: readonly RegExp[]): boolean {
  const pipelines = (command.match(statement) ?? []).map((text) => text.match(pipelineStage) ?? []);
  const isFound = pipelines.flat().some((stage) => actions.some((action) => action.test(stage)));
  return (
    isFound && pipelines.every((stages) => [...actions, changeOfFolder].every((action) => isSpelledOut(action, stages)))
  );
}

function isSpelledOut(action: RegExp, stages: string[]): boolean {
  const [first = ''] = stages;
  return stages.every((stage, index) => {
    if (!action.test(stage)) return true;
    if (index === 0) return isLiteral(stage, stage.search(action));
    // Only a listing of files may feed it, for that names its folder.
    const fed = stage.replace(plainXargs, '');
    return index === 1 && listing.test(first) && isLiteral(first, 0) && isLiteral(fed, fed.search(action));
  });
}

function isLiteral(stage: string, commandIndex: number): boolean {
  const operands = stage.slice(commandIndex).replace(/^\s*[\w-]+/, '');
  return (
    !listReaders.some((pattern) => pattern.test(stage)) &&
    !expansion.test(operands.replace(knownValue, '')) &&
    !subexpression.test(operands.replace(quotedText, "''"))
  );
}
