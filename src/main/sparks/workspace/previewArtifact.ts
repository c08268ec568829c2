/*
 * Makes a bounded preview of a file, chosen by its extension: a table for csv and tsv, the opening
 * text for known text types, and a reason for the rest. TSV is rewritten as CSV so that one parser
 * serves both.
 */
import { lstatSync } from 'node:fs';
import { extname } from 'node:path';
import type { ArtifactPreview } from '@common/sparks/agentFiles';
import { cutTo } from '@common/text';
import { escapeCSVField, parseCSV } from './csv';
import { readArtifactStart } from './workspaceFiles';

const previewRowCount = 20;
const previewTextBytes = 24_000;
const maximumTableCharacters = 2_000_000;
const maximumCountedRows = 1_000_000;
/**
 * A UTF-16 unit takes at most three bytes in UTF-8, so 6,000,000 bytes are enough for 2,000,000
 * characters.
 */
const maximumBytesPerCharacter = 3;

const markdownExtensions = new Set(['md', 'markdown']);
const textExtensions = new Set(
  'txt md markdown json csv tsv log html htm css js ts tsx jsx py sh yml yaml xml toml ini swift rb go rs java c h cpp sql'.split(
    ' ',
  ),
);

export async function previewArtifact(filePath: string): Promise<ArtifactPreview> {
  // lstat doesn't follow links, so a symbolic link or a folder gets this answer too.
  if (!lstatSync(filePath, { throwIfNoEntry: false })?.isFile()) {
    return { kind: 'unsupported', reason: 'The file is gone.' };
  }
  const extension = extname(filePath).slice(1).toLowerCase();
  if (extension === 'csv' || extension === 'tsv') return previewTable(filePath, extension);
  if (!textExtensions.has(extension)) {
    return { kind: 'unsupported', reason: 'No preview for this kind of file. Open it instead.' };
  }
  const start = await readArtifactStart(filePath, previewTextBytes);
  return { kind: 'text', ...start, isMarkdown: markdownExtensions.has(extension) };
}

async function previewTable(filePath: string, format: 'csv' | 'tsv'): Promise<ArtifactPreview> {
  const start = await readArtifactStart(filePath, maximumTableCharacters * maximumBytesPerCharacter);
  const text = cutTo(start.text, maximumTableCharacters);
  const { rows } = parseCSV(format === 'tsv' ? csvFromTSV(text) : text, maximumCountedRows);
  // Rows with only empty fields aren't counted. The header is taken off afterwards, and an empty
  // file stays at 0.
  const filledRowCount = rows.filter((row) => row.some(Boolean)).length;
  return {
    kind: 'csv',
    header: rows[0] ?? [],
    rows: rows.slice(1, previewRowCount + 1),
    totalRows: Math.max(0, filledRowCount - 1),
  };
}

/**
 * Escaping keeps commas and quotes inside a cell as plain text: the cell a,b becomes "a,b" and is
 * parsed back as one field.
 */
function csvFromTSV(text: string): string {
  return text
    .split(/\r?\n/)
    .map((line) => line.split('\t').map(escapeCSVField).join(','))
    .join('\n');
}
