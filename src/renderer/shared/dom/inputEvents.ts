import type { KeyboardEvent } from 'react';

const stepByKey: Partial<Record<string, number>> = { ArrowLeft: -1, ArrowRight: 1 };

export function isPrimaryButton({ button }: Pick<MouseEvent, 'button'>): boolean {
  return button === 0;
}

/** Not the Enter that only picks a word of an input method. */
export function isEnter({ key, nativeEvent }: KeyboardEvent): boolean {
  return key === 'Enter' && !nativeEvent.isComposing;
}

/** How far an arrow key moves along a row; 0 for any other key. */
export function arrowStep({ key }: KeyboardEvent): number {
  return stepByKey[key] ?? 0;
}
