/** A ref for something that unfolds in a scrolling pane, where it may appear below the edge. */
export function bringIntoView(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
