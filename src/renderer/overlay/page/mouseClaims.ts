import { containsPoint, inflateRect } from '@common/geometry/rect';
import type { DisplayPoint } from '@common/geometry/spaces';

const elementSlack = 3;

/** A surface's claim on the mouse. Wherever no surface claims it, clicks pass through to the apps beneath. */
export interface OverlaySurfaceShare {
  hitTest(point: DisplayPoint): boolean;
  /** A drag keeps the mouse wherever the pointer goes. */
  isDragging?(): boolean;
  /** Lets go while Pavu acts, whose clicks are meant for the app beneath. */
  yieldsWhileActing?: boolean;
  /** For a surface painted on a canvas, which has no element to carry a cursor of its own. */
  hasHandCursor?: boolean;
}

interface MouseSituation {
  pointer: DisplayPoint;
  isActing: boolean;
  isFadingOut: boolean;
}

export class MouseClaims {
  private readonly shares = new Set<OverlaySurfaceShare>();
  /** What the main process was last told; null when it has changed the window since. */
  private isInteractive: boolean | null = false;

  constructor(private readonly setMouseInteractive: (isInteractive: boolean) => void) {}

  /** Returns the function that withdraws the claim. */
  add(share: OverlaySurfaceShare): () => void {
    this.shares.add(share);
    return () => this.shares.delete(share);
  }

  /** The next decision is sent whatever it is: a request may have crossed the reset on its way. */
  forgetDecision(): void {
    this.isInteractive = null;
  }

  /** Tells the main process when the decision changes, and says whether the pointer should be a hand. */
  decide({ pointer, isActing, isFadingOut }: MouseSituation): { hasHandCursor: boolean } {
    let isInteractive = false;
    let hasHandCursor = false;
    for (const share of this.shares) {
      if (isActing && share.yieldsWhileActing) continue;
      const isHit = !isFadingOut && share.hitTest(pointer);
      if (isHit || share.isDragging?.()) isInteractive = true;
      if (isHit && share.hasHandCursor) hasHandCursor = true;
    }
    if (isInteractive !== this.isInteractive) {
      this.isInteractive = isInteractive;
      this.setMouseInteractive(isInteractive);
    }
    return { hasHandCursor };
  }
}

export function isPointOverElement(element: Element | null, point: DisplayPoint, slack = elementSlack): boolean {
  if (!element) return false;
  const { x, y, width, height } = element.getBoundingClientRect();
  return width > 0 && containsPoint(inflateRect({ x, y, width, height }, slack), point);
}
