/** `start` is where the run begins in the text. */
type InlineRun = { start: number; text: string; href?: string; isBold?: boolean };

const markdownLinkPattern = /\[(?<label>[^\]\r\n]+)\]\((?<target>https?:\/\/[^\s)]+)\)/;
const bareAddressPattern = /(?<address>https?:\/\/[^\s<>()]+[^\s<>().,;:!?'"])/;
const boldPattern = /\*\*(?<bold>[^*\r\n]+)\*\*/;
const tokenPattern = new RegExp(
  [markdownLinkPattern, bareAddressPattern, boldPattern].map(({ source }) => source).join('|'),
  'g',
);

/** Cuts a report into plain runs, links and bold runs. Nothing nests. */
export function inlineRuns(text: string): InlineRun[] {
  const runs: InlineRun[] = [];
  let start = 0;
  for (const { 0: token, index, groups = {} } of text.matchAll(tokenPattern)) {
    const { label, target, address, bold } = groups;
    runs.push(
      { start, text: text.slice(start, index) },
      { start: index, text: label ?? bold ?? token, href: target ?? address, isBold: bold !== undefined },
    );
    start = index + token.length;
  }
  return [...runs, { start, text: text.slice(start) }].filter((run) => run.text !== '');
}
