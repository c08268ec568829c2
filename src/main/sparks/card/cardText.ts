import { collapseWhitespace, cutTo } from '@common/text';

const lineLength = 76;
const maximumRows = 9;
const maximumCells = 4;
const maximumSummaryLines = 3;

/** Headings, and the notes on when the facts were looked up. */
const skippedLinePattern = /^(?:#|(?:\*\*)?checked|prices? (?:are|were) )/i;
const tableSeparatorPattern = /^\|[|:\- ]*\|$/;
const bulletPattern = /^(?:[-*•]|\d+[.)])\s+(.*)/;

/** Markdown as the words that a hand would write. */
export function cleanForCard(text: string): string {
  return collapseWhitespace(
    text.replace(/\[([^[\]]*)\]\([^()]*(?:\([^()]*\)[^()]*)?\)/g, '$1').replace(/[*_`#>]+/g, ''),
  );
}

export function shortenForCard(text: string, maximumLength: number): string {
  return text.length > maximumLength ? `${cutTo(text, maximumLength - 1).trimEnd()}…` : text;
}

/** The rows of the report's table, or without one its bullets. */
export function rowsFromReport(fileText: string | null): string[] {
  const lines = (fileText ?? '')
    .split('\n')
    .map((line) => line.trim())
    .filter((line) => !skippedLinePattern.test(line));
  const [, ...tableRows] = lines.map(tableRowOf).filter(Boolean);
  const rows = tableRows.length > 0 ? tableRows : lines.map(bulletRowOf).filter(Boolean);
  return rows.slice(0, maximumRows).map((row) => shortenForCard(row, lineLength));
}

function tableRowOf(line: string): string {
  if (!line.startsWith('|') || tableSeparatorPattern.test(line)) return '';
  return line.split('|').map(cleanForCard).filter(Boolean).slice(0, maximumCells).join(' · ');
}

function bulletRowOf(line: string): string {
  return cleanForCard(bulletPattern.exec(line)?.[1] ?? '');
}

/** What does not fit is left out. */
export function summaryLines(summary: string | null): string[] {
  const lines: string[] = [];
  for (const word of cleanForCard(summary ?? '').match(/\S+/g) ?? []) {
    const longer = `${lines.at(-1)} ${word}`;
    if (lines.length > 0 && longer.length <= lineLength) lines.splice(-1, 1, longer);
    else lines.push(word);
  }
  return lines.slice(0, maximumSummaryLines);
}
