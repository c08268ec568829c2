import type { Size } from '@common/geometry/rect';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

/** The size of the element that takes the ref, from before its first paint on. `guess` serves the first render. */
export function useElementSize(guess: Size): [RefObject<HTMLDivElement | null>, Size] {
  const elementRef = useRef<HTMLDivElement>(null);
  const [size, setSize] = useState(guess);

  useLayoutEffect(() => {
    const element = elementRef.current;
    if (!element) return;
    const measure = () => setSize({ width: element.offsetWidth, height: element.offsetHeight });
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);

  return [elementRef, size];
}
