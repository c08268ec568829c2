/*
 * Runs the frame loop that moves the registered avatars and hands their drawings to one renderer.
 * Registering an avatar or starting a renderer wakes the loop, and a frame that finds no avatar or
 * no canvas area puts it to rest. On each frame the canvas is sized first, then the placeholders
 * are measured in its pixels, then each avatar advances and the visible ones are drawn.
 */
import { secondMs } from '@common/durations';
import type { Rect } from '@common/geometry/rect';
import { clamp } from '@common/numbers';
import { onEveryFrame } from '@renderer/shared/dom/animationFrames';
import { prefersReducedMotion } from '@renderer/shared/hooks/useReducedMotion';
import { type AvatarFrame, type AvatarSubject, LivingAvatar } from './livingAvatar';
import type { AvatarDrawing, SparkAvatarRenderer } from './sparkAvatarRenderer';

/**
 * After a rest or a stall of 3 seconds the next step counts as 0.1, so the avatars do not jump.
 */
const maximumStepSeconds = 0.1;

export interface AvatarRegistration {
  element: Element;
  /** The scrolling area at whose edges the avatar fades out. */
  clipElement: Element | null;
  subject: { readonly current: AvatarSubject };
}

/** Paints every registered avatar over its placeholder, and rests while there is none. */
export class AvatarLoop {
  private readonly avatars = new Map<AvatarRegistration, LivingAvatar>();
  private renderer: SparkAvatarRenderer | null = null;
  private stopFrames: (() => void) | null = null;
  private lastFrameMs: number | undefined;
  /**
   * The last drawings under reduced motion, as JSON. Null makes the next frame draw.
   */
  private stillPicture: string | null = null;

  register(registration: AvatarRegistration): () => void {
    this.avatars.set(registration, new LivingAvatar());
    this.wake();
    return () => {
      this.avatars.delete(registration);
      this.wake();
    };
  }

  /** Paints with this renderer until the returned function is called. */
  run(renderer: SparkAvatarRenderer): () => void {
    this.renderer = renderer;
    this.wake();
    return () => {
      this.rest(renderer);
      this.renderer = null;
    };
  }

  private wake(): void {
    const { renderer } = this;
    // `??=` keeps it to one frame loop however often this is called.
    if (renderer) this.stopFrames ??= onEveryFrame((frameMs) => this.paint(renderer, frameMs));
  }

  private rest(renderer: SparkAvatarRenderer): void {
    this.stopFrames?.();
    this.stopFrames = null;
    this.stillPicture = null;
    // An empty list wipes the avatars that were painted last.
    renderer.render([]);
  }

  private paint(renderer: SparkAvatarRenderer, frameMs: number): void {
    const bounds = renderer.canvas.getBoundingClientRect();
    // The size check also keeps `advance` from dividing by a width of zero.
    if (this.avatars.size === 0 || bounds.width < 1 || bounds.height < 1) {
      this.rest(renderer);
      return;
    }
    const pixelRatio = window.devicePixelRatio || 1;
    // This must come before `advance`, which takes its scale from the canvas's buffer width.
    renderer.setSize(Math.round(bounds.width * pixelRatio), Math.round(bounds.height * pixelRatio));

    const isStill = prefersReducedMotion();
    const stepSeconds = clamp((frameMs - (this.lastFrameMs ?? frameMs)) / secondMs, 0, maximumStepSeconds);
    this.lastFrameMs = frameMs;
    const drawings = this.advance(renderer.canvas, bounds, { seconds: frameMs / secondMs, stepSeconds, isStill });

    // A lost context takes its picture with it, so that one does not count as drawn.
    const picture = isStill && renderer.isAvailable ? JSON.stringify(drawings) : null;
    if (picture === null || picture !== this.stillPicture) renderer.render(drawings);
    this.stillPicture = picture;
  }

  private advance(canvas: HTMLCanvasElement, bounds: DOMRect, frame: AvatarFrame): AvatarDrawing[] {
    const scale = canvas.width / bounds.width;
    // Kept for one frame only, so that avatars in the same scrolling area measure it once.
    const measured = new Map<Element, Rect>();
    const measure = (element: Element) => {
      const rect = measured.get(element) ?? inBufferPixels(element.getBoundingClientRect(), bounds, scale);
      measured.set(element, rect);
      return rect;
    };
    return [...this.avatars].flatMap(
      ([{ element, clipElement, subject }, avatar]) =>
        avatar.advance(subject.current, frame, measure(element), measure(clipElement ?? canvas)) ?? [],
    );
  }
}

/**
 * Flips the vertical axis, as WebGL counts from the bottom. With a scale of 2, a canvas bottom at
 * 500 and an element bottom at 460, y is (500 - 460) * 2 = 80.
 */
function inBufferPixels(rect: DOMRect, canvas: DOMRect, scale: number): Rect {
  return {
    x: (rect.left - canvas.left) * scale,
    y: (canvas.bottom - rect.bottom) * scale,
    width: rect.width * scale,
    height: rect.height * scale,
  };
}
