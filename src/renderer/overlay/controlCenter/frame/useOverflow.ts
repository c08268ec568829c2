/*
 * Measures a row on mount, on scrolling and on resizing, and reports which sides hide content.
 */
import { type RefObject, useLayoutEffect, useState } from 'react';

/**
 * Scroll positions can be fractional, so a row within 2px of an end counts as being there.
 */
const overflowSlackPx = 2;

/** On which sides a scrolling row has more than it shows. */
export function useOverflow(rowRef: RefObject<HTMLElement | null>): { left: boolean; right: boolean } {
  const [left, setLeft] = useState(false);
  const [right, setRight] = useState(false);

  useLayoutEffect(() => {
    const row = rowRef.current;
    if (!row) return;
    const measure = () => {
      setLeft(row.scrollLeft > overflowSlackPx);
      setRight(row.scrollLeft + row.clientWidth < row.scrollWidth - overflowSlackPx);
    };
    measure();
    const sizes = new ResizeObserver(measure);
    // The children are watched too, because content can widen while the row keeps its size.
    for (const element of [row, ...row.children]) sizes.observe(element);
    row.addEventListener('scroll', measure);
    return () => {
      sizes.disconnect();
      row.removeEventListener('scroll', measure);
    };
  }, [rowRef]);

  return { left, right };
}
