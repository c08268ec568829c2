/*
 * Connects React components to the page object handed down by context. A component either selects
 * a slice of the view store and renders again when it changes, or hooks into the frame loop and
 * mouse claims, which work through refs without rendering.
 */
import { createContext, type RefObject, use, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { useStore } from 'zustand';
import { isPointOverElement } from './mouseClaims';
import type { OverlayPage } from './overlayPage';
import type { OverlayView } from './overlayView';

export const OverlayPageContext = createContext<OverlayPage | null>(null);

export function useOverlayPage(): OverlayPage {
  const page = use(OverlayPageContext);
  if (!page) throw new Error('An overlay surface was rendered outside the overlay.');
  return page;
}

export function useOverlayView<Slice>(select: (view: OverlayView) => Slice): Slice {
  return useStore(useOverlayPage().view, select);
}

/** Keeps an element's transform up to date from its first paint on, with no render. */
export function useFrameTransform(transformNow: () => string): RefObject<HTMLDivElement | null> {
  const page = useOverlayPage();
  const elementRef = useRef<HTMLDivElement>(null);
  // Lets the frame listener call the latest transformNow, though the effect below subscribes only
  // once per page.
  const readTransform = useEffectEvent(transformNow);

  useLayoutEffect(() => {
    let written = '';
    const place = () => {
      const transform = readTransform();
      // Remembered only after a real write, so while the element is missing each frame tries
      // again.
      if (transform === written || !elementRef.current) return;
      elementRef.current.style.transform = transform;
      written = transform;
    };
    place();
    return page.onFrame(place);
  }, [page]);

  return elementRef;
}

/** The window takes the mouse while the pointer is over the element. */
export function useMouseClaim(elementRef: RefObject<Element | null>, slack?: number): void {
  const { mouseClaims } = useOverlayPage();
  // Without a slack, isPointOverElement falls back to its own 3 points.
  useEffect(
    () => mouseClaims.add({ hitTest: (point) => isPointOverElement(elementRef.current, point, slack) }),
    [mouseClaims, elementRef, slack],
  );
}
