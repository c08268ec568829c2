const settingsDragHandleAttribute = 'data-settings-drag-handle';
const nonDraggableSelector = 'button, input, select, textarea, a, [role="switch"], [role="button"]';

/** Spread on an element, it lets the user drag the box by it. The grab cursor comes with it. */
export const dragHandle = { [settingsDragHandleAttribute]: 'true' } as const;
export type DragHandle = typeof dragHandle;

export function isDragHandle(pressed: EventTarget): boolean {
  if (!(pressed instanceof Element)) return false;
  return pressed.closest(`[${settingsDragHandleAttribute}]`) !== null && !pressed.closest(nonDraggableSelector);
}
