/*
 * Describes a simple web page and draws it as a JPEG. One set of measures places the rows and the
 * button, both for the picture and for `rowRect`, which the sign-in form uses to tell what was
 * clicked. A page becomes an SVG text first, and sharp then turns that into the image.
 */
import { deskFrameSize } from '@common/desk/deskLive';
import type { Rect } from '@common/geometry/rect';
import { html } from 'hono/html';

/** A page of the Desk's make-believe browser: a card of rows above one button. */
export interface WebPage {
  url: string;
  heading: string;
  rows: { label: string; value: string; isFocused?: boolean }[];
  button: string;
}

/**
 * In pixels of the frame. The centre is at 340 + 300 = 640, which the drawing below writes out as
 * a number, so moving or widening the card means changing that too.
 */
const card = { x: 340, y: 140, width: 600 };
const margin = 48;
const firstRowY = card.y + 140;
/**
 * Leaves 48 pixels between two boxes, where the label of the lower one goes.
 */
const rowPitch = 108;
const rowHeight = 60;

/** Where a row lies, in pixels of the picture. The button lies where the next row would. */
export function rowRect(index: number): Rect {
  // Row 0 lies at x 388, y 280 and is 504 by 60; row 1 starts at y 388. With two rows the button
  // is index 2, at y 496.
  return { x: card.x + margin, y: firstRowY + index * rowPitch, width: card.width - 2 * margin, height: rowHeight };
}

export async function pageAsJPEG(page: WebPage): Promise<Buffer<ArrayBuffer>> {
  // It takes a while to load, and few runs ever look at the Desk's screen.
  const { default: sharp } = await import('sharp');
  return Buffer.from(
    await sharp(Buffer.from(String(await pageAsSVG(page))))
      .jpeg({ quality: 85 })
      .toBuffer(),
  );
}

/**
 * The `html` tag escapes the values put into it, so a typed "<" or "&" can't break the SVG, while
 * the rows, being `html` results themselves, go in as markup. The bar shows the address's host, or
 * the whole text if it doesn't parse.
 */
function pageAsSVG({ url, heading, rows, button }: WebPage) {
  const { width, height } = deskFrameSize;
  const action = rowRect(rows.length);
  // Grows with the rows: for two, 496 + 60 + 48 - 140 = 464 pixels.
  const cardHeight = action.y + action.height + margin - card.y;
  return html`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" font-family="Inter, Helvetica, Arial, sans-serif" fill="#26221d">
    <rect width="100%" height="100%" fill="#f3eee5"/>
    <rect width="100%" height="88" fill="#23443a"/>
    <text x="640" y="55" font-size="30" font-weight="700" text-anchor="middle" fill="#fff">${URL.parse(url)?.host ?? url}</text>
    <text x="1240" y="53" font-size="20" text-anchor="end" fill="#a9c7bb">A sample page of the demo</text>
    <rect x="${card.x}" y="${card.y}" width="${card.width}" height="${cardHeight}" rx="22" fill="#fff" stroke="#e2dacb" stroke-width="2"/>
    <text x="${action.x}" y="${card.y + 72}" font-size="36" font-weight="700">${heading}</text>
    ${rows.map(rowAsSVG)}
    <rect x="${action.x}" y="${action.y}" width="${action.width}" height="${action.height}" rx="12" fill="#d9702b"/>
    <text x="640" y="${action.y + 39}" font-size="24" font-weight="700" text-anchor="middle" fill="#fff">${button}</text>
  </svg>`;
}

function rowAsSVG({ label, value, isFocused }: WebPage['rows'][number], index: number) {
  const { x, y, width, height } = rowRect(index);
  return html`<text x="${x}" y="${y - 12}" font-size="20" fill="#746c60">${label}</text>
    <rect x="${x}" y="${y}" width="${width}" height="${height}" rx="12" fill="#fbf9f5" stroke="${isFocused ? '#2f7d66' : '#ddd5c6'}" stroke-width="${isFocused ? 4 : 2}"/>
    <text x="${x + 18}" y="${y + 39}" font-size="24">${value}</text>`;
}
