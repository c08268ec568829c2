const { raw } = String;

const quoted = raw`"(?:\\.|[^"\\])*"|'[^']*'`;
/** A pipe at either side of a line break, or a comma before it, joins the lines. */
const statement = new RegExp(raw`(?:${quoted}|\\;|[|,]\s*\n|\n(?=[ \t]*\|)|(?!&&|\|\|)[^;\n])+`, 'gs');
const pipelineStage = new RegExp(`(?:${quoted}|[^|])+`, 'gs');

/** After one of these, a relative path can lead anywhere. */
const changeOfFolder = /(?<![^\s;&|({"'])(?:cd|chdir|pushd|sl|Set-Location|Push-Location|ln)\b/i;
/** One that prints nothing but its files, and is not the end of a group of commands. */
const listing = /^\s*(?:find|ls|dir|gci|Get-ChildItem)\s(?!.*(?:-(?:exec|ok|f?printf)|(?<![\\>])[&)}]))/is;
const listingFilter = /^\s*(?:where|Where-Object|\?)\s/i;
const plainXargs = /^\s*xargs(?:\s+(?:-[0r]+|-n\s*\d+|-I\s*\{\}))*\s+(?!-)/;
const loopOverWrittenNames = /\bfor\s+(\w+)\s+in\s[^;\n$`<(]+[;\n]/g;

const listReaders = [
  /\b(?:g?xargs|zargs|parallel)(?![\w./\\-])/,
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
  const pipelines = (withoutLoopVariables(command).match(statement) ?? []).map(
    (text) => text.match(pipelineStage) ?? [],
  );
  const isFound = pipelines.flat().some((stage) => actions.some((action) => action.test(stage)));
  return (
    isFound && pipelines.every((stages) => [...actions, changeOfFolder].every((action) => isSpelledOut(action, stages)))
  );
}

/** In `for f in ./out/*`, `$f` holds nothing but what is written there, unless something else sets it too. */
function withoutLoopVariables(command: string): string {
  return [...command.matchAll(loopOverWrittenNames)].reduce((text, [loop, name]) => {
    const otherSetting = new RegExp(raw`\b${name}\+?=|\b(?:for|read)\s(?:[^;\n]*\s)?${name}\b`);
    const use = new RegExp(raw`\$${name}\b(?!:)|\$\{${name}(?:%[\w%.*]*)?\}`, 'g');
    return otherSetting.test(command.replace(loop, '')) ? text : text.replace(use, 'name');
  }, command);
}

function isSpelledOut(action: RegExp, stages: string[]): boolean {
  const [first = ''] = stages;
  return stages.every((stage, index) => {
    if (!action.test(stage)) return true;
    if (index === 0) return isLiteral(stage, stage.search(action));
    // Only a listing of files may feed it, for that names its folder.
    const fed = stage.replace(plainXargs, '');
    const isOnlyFiltered = stages.slice(1, index).every((between) => listingFilter.test(between));
    return isOnlyFiltered && listing.test(first) && isLiteral(first, 0) && isLiteral(fed, fed.search(action));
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
