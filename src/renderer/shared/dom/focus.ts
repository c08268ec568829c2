/** A ref for a field that is typed into as soon as it appears. */
export function takeFocus(field: HTMLElement | null): void {
  field?.focus();
}

/** A ref for a control that appears in place of the one that was just pressed, and took the focus with it. */
export function adoptLostFocus(control: HTMLElement | null): void {
  if (document.activeElement === document.body) control?.focus({ preventScroll: true });
}
