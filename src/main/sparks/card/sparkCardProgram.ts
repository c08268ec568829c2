import { clamp } from '@common/numbers';
import { cleanForCard, rowsFromReport, shortenForCard, summaryLines } from './cardText';
import type { SparkCardSource } from './sparkCardSource';

const cardWidth = 1000;
const cardHeights = { head: 150, foot: 70, least: 300, most: 1500 };
const titleLength = 60;
const subtitleLength = 80;

const textSize = 23;
const firstLineTop = 18;
const summaryLineHeight = textSize * 1.4;
const gapAboveRows = 26;

// A list is placed by its centre, so these repeat how the paper estimates its size.
const rowHeight = textSize * 1.45;
const characterWidth = textSize * 0.5;
const listMarkerWidth = 30;
const shortestListCharacters = 4;

/** What a spark wrote reaches the program only in this form. */
const literal = (value: unknown) => JSON.stringify(value);

/** The drawing program of one paper card: the spark's summary, the rows of its report and follow-up pills. */
export function buildSparkCardProgram(source: SparkCardSource): string {
  const lines = summaryLines(source.summary);
  const rows = rowsFromReport(source.fileText);
  const gap = lines.length > 0 && rows.length > 0 ? gapAboveRows : 0;
  const topOfLine = (index: number) => firstLineTop + index * Math.round(summaryLineHeight);
  // Without a width of its own, a text wraps at about half the card.
  const textStyle = `{ size: ${textSize}, align: 'left', width: p.area.w }`;
  return [
    paperCall(source, lines.length * summaryLineHeight + gap + rows.length * rowHeight),
    ...lines.map((line, index) => `p.text(p.area.x, p.area.y + ${topOfLine(index)}, ${literal(line)}, ${textStyle});`),
    ...(rows.length > 0 ? [listCall(rows, topOfLine(lines.length) + gap)] : []),
    `followups(${literal(followUpsFor(source, rows))});`,
  ].join('\n');
}

function paperCall({ title, role }: SparkCardSource, contentHeight: number): string {
  const { head, foot, least, most } = cardHeights;
  const options = {
    title: shortenForCard(cleanForCard(title) || 'what the spark found', titleLength),
    subtitle: shortenForCard(`${cleanForCard(role) || 'spark'} · done`, subtitleLength),
    size: [cardWidth, Math.round(clamp(head + contentHeight + foot, least, most))],
  };
  return `const p = paper(${literal(options)});`;
}

function listCall(rows: string[], top: number): string {
  const longest = Math.max(shortestListCharacters, ...rows.map(({ length }) => length));
  const x = Math.round((longest * characterWidth + listMarkerWidth) / 2);
  const y = Math.round(top + (rows.length * rowHeight) / 2);
  return `p.list(p.area.x + ${x}, p.area.y + ${y}, ${literal(rows)}, ${literal({ size: textSize, numbered: true })});`;
}

function followUpsFor({ fileName }: SparkCardSource, rows: string[]): string[] {
  return [
    ...(fileName ? ['open the full report'] : []),
    ...(rows.length >= 2 ? ['compare the top two'] : []),
    rows.length > 0 ? 'which one would you pick?' : 'tell me more about it',
  ];
}
