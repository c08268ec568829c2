/**
 * Finds and builds the display page's elements. `find` throws when an element is missing or of
 * another class, so callers need no null check. `actionButton` builds on `make`, and its click
 * sends the action's id to the desktop.
 */
export function find<Found extends Element>(selector: string, kind: new () => Found): Found {
  const element = document.querySelector(selector);
  if (element instanceof kind) return element;
  throw new Error(`The display has no ${selector}.`);
}

export function make<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
  ...children: (Node | string)[]
): HTMLElementTagNameMap[Tag] {
  const element = Object.assign(document.createElement(tag), properties);
  element.append(...children);
  return element;
}

export function actionButton(actionId: string, ...children: (Node | string)[]): HTMLButtonElement {
  return make('button', { onclick: () => tellDesktop({ type: 'activate', actionId }) }, ...children);
}
