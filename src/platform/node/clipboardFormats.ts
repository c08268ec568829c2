/*
 * Translates between clipboard items, which hand out values by MIME type, and a plain record with
 * one field per format.
 */
import type { ClipboardContent } from '../api/input';

interface Item {
  readonly types: readonly string[];
  getType(type: string): Promise<unknown>;
}

/** Reads the items of a web-style clipboard, which is what both Electron and Chromium have. */
export async function contentOfItems(items: Item[]): Promise<ClipboardContent> {
  const read = async (type: string) => {
    // The first item that offers the type decides: if its value is empty, the format counts as
    // absent and later items are not asked.
    const value = await items.find(({ types }) => types.includes(type))?.getType(type);
    return value instanceof Blob && value.size > 0 ? value : undefined;
  };
  // The names on the left must keep the order of the types.
  const [text, html, rtf, png] = await Promise.all(['text/plain', 'text/html', 'text/rtf', 'image/png'].map(read));
  return {
    text: await text?.text(),
    html: await html?.text(),
    rtf: await rtf?.text(),
    png: png && new Uint8Array(await png.arrayBuffer()),
  };
}

export function blobsOfContent({ text, html, rtf, png }: ClipboardContent): Record<string, Blob> {
  const formats = { 'text/plain': text, 'text/html': html, 'text/rtf': rtf, 'image/png': png?.slice() };
  return Object.fromEntries(
    Object.entries(formats).flatMap(([type, value]) => (value?.length ? [[type, new Blob([value], { type })]] : [])),
  );
}
