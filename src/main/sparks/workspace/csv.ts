/**
 * Writes and reads CSV text. Writing quotes fields where needed and ends each line alike; reading
 * walks the text once, character by character, and also takes bare CR or LF as a line end.
 */
const lineEnd = '\r\n';

export function escapeCSVField(value: unknown): string {
  // Null and undefined become an empty field, and objects become JSON.
  const text = typeof value === 'object' && value !== null ? JSON.stringify(value) : String(value ?? '');
  // Space at either edge is quoted as well. The text a"b is written as "a""b".
  return /[",\r\n]|^\s|\s$/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

export function buildCSV(headers: readonly string[], rows: readonly (readonly unknown[])[]): string {
  return buildCSVRows(headers.length, [headers, ...rows]);
}

/** Every line has exactly `columnCount` fields. */
export function buildCSVRows(columnCount: number, rows: readonly (readonly unknown[])[]): string {
  // Short rows are filled up with empty fields, and surplus fields are dropped.
  const fieldsOf = (row: readonly unknown[]) => Array.from({ length: columnCount }, (_, at) => escapeCSVField(row[at]));
  return rows.map((row) => fieldsOf(row).join(',') + lineEnd).join('');
}

/** `isComplete` is false when it stopped at the row limit. */
export function parseCSV(text: string, rowLimit: number): { rows: string[][]; isComplete: boolean } {
  const rows: string[][] = [];
  let row: string[] = [];
  let field = '';
  let isQuoted = false;

  for (let at = 0; at < text.length; at++) {
    const character = text.charAt(at);
    // Comes before the single quote check, or a doubled quote would close and reopen the field and
    // be lost.
    if (isQuoted && text.startsWith('""', at)) {
      field += '"';
      at++;
    } else if (character === '"') {
      isQuoted = !isQuoted;
    } else if (isQuoted || !',\r\n'.includes(character)) {
      field += character;
    } else {
      row.push(field);
      field = '';
      if (character === ',') continue;
      // Skips the LF of a CRLF, which would otherwise add an empty row.
      if (text.startsWith(lineEnd, at)) at++;
      rows.push(row);
      row = [];
      if (rows.length >= rowLimit) return { rows, isComplete: false };
    }
  }
  // Keeps a last line that has no line end.
  if (field || row.length > 0) rows.push([...row, field]);
  return { rows, isComplete: true };
}
