/*
 * Answers questions about the sample app from the live page: its window, focused element, controls
 * and visible text. Elements are turned into plain descriptions and ranges into plain rectangles,
 * since the answers leave the page and DOM objects could not. Visibility is judged by one shared
 * test, for controls as well as for lines of text.
 */
import { containsPoint, type Rect, rectArea, rectCenter, unionOfRects } from '@common/geometry/rect';
import type { InspectedElement } from '../../api/displays';
import type { DisplayHost } from '../pageProtocol';
import { find } from './dom';
import { sampleApp, sampleAppFocus } from './sampleApp';

const controlSelector = 'button, input, textarea, a';
const roleByTag: Record<string, string> = {
  BUTTON: 'Button',
  INPUT: 'Edit',
  TEXTAREA: 'Edit',
  A: 'Hyperlink',
  MAIN: 'Window',
};

function frameOf(shape: Element | Range): Rect {
  const { x, y, width, height } = shape.getBoundingClientRect();
  return { x, y, width, height };
}

/** False for what is hidden, or scrolled out of the letter. */
function isOnScreen(element: Element, frame: Rect): boolean {
  // Inside an article the article is the viewport, elsewhere the whole screen. The centre decides:
  // a line that is cut off by less than half still counts.
  const viewport = element.closest('article') ?? find('#screen', HTMLElement);
  return element.checkVisibility() && rectArea(frame) > 0 && containsPoint(frameOf(viewport), rectCenter(frame));
}

function describe(element: Element): InspectedElement {
  const field = element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement ? element : null;
  // A password field is still reported as editable, but its value is withheld as null.
  const isSecure = field?.type === 'password';
  const role = roleByTag[element.tagName] ?? 'Text';
  return {
    role,
    label: role === 'Window' ? '' : (element.ariaLabel ?? element.textContent.replace(/\s+/g, ' ').trim()),
    frame: frameOf(element),
    value: field && !isSecure ? field.value : null,
    isEditable: field !== null,
    isSecure,
  };
}

/** The text as it is laid out: one entry for each line that it wraps into. */
function linesOf(node: Node): { text: string; frame: Rect }[] {
  const words = [...(node.textContent ?? '').matchAll(/\S+/g)].map(({ 0: text, index }) => {
    const range = new Range();
    range.setStart(node, index);
    range.setEnd(node, index + text.length);
    return { text, frame: frameOf(range) };
  });
  return [...Map.groupBy(words, ({ frame }) => Math.round(frame.y)).values()].map((line) => ({
    text: line.map(({ text }) => text).join(' '),
    frame: unionOfRects(line.map(({ frame }) => frame)),
  }));
}

function textLines() {
  const walker = document.createTreeWalker(find('#screen', HTMLElement), NodeFilter.SHOW_TEXT);
  const lines: ReturnType<typeof linesOf> = [];
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    const holder = node.parentElement;
    // The holder is tested with the frame of each line, not its own, so a paragraph scrolled
    // halfway out yields only its visible lines.
    if (holder) lines.push(...linesOf(node).filter(({ frame }) => isOnScreen(holder, frame)));
  }
  return lines;
}

export const inspection = {
  // With `data-app` a journey makes the sample app pass for another.
  frontWindow: () => ({
    appName: sampleApp.dataset.app ?? 'Letters',
    title: find('h1', HTMLElement).textContent,
    bounds: frameOf(sampleApp),
  }),
  focusedElement: () => (sampleAppFocus() === sampleApp ? null : describe(sampleAppFocus())),
  elementAt({ x, y }) {
    // The list runs from the topmost element down, and window frames are not part of the sample
    // app, so what lies beneath a window is still found.
    const hit = document.elementsFromPoint(x, y).find((element) => sampleApp.contains(element));
    // A hit on a part inside a button counts as the button; other hits widen to their text block,
    // or else to the whole app.
    return hit ? describe(hit.closest(controlSelector) ?? hit.closest('p, h1, h2, td, th') ?? sampleApp) : null;
  },
  controls: () =>
    [...sampleApp.querySelectorAll(controlSelector)]
      .filter((control) => isOnScreen(control, frameOf(control)))
      .map(describe),
  textLines,
} satisfies Partial<DisplayHost>;
