/*
 * Paints a list of avatars onto one WebGL canvas with a single shader program. A render clears the
 * whole canvas and then, for each drawing, limits the painting to the visible part of its glow,
 * sets the uniforms and draws. The caller sets the buffer size beforehand, in the same pixels that
 * the drawings use. Without a program or with a lost context, rendering does nothing.
 */
import type { Point } from '@common/geometry/point';
import { intersectRects, type Rect, squareAround } from '@common/geometry/rect';
import type { SparkColors } from '@common/sparks/sparkIdentity';
import { LastingProgram } from '@renderer/shared/gpu/lastingProgram';
import type { QuadProgram } from '@renderer/shared/gpu/quadProgram';
import type { Sparkle } from './avatarMotion';
import avatarSource from './sparkAvatar.frag?raw';

/** Positions and sizes are buffer pixels, from the canvas's left and bottom edges. */
export interface AvatarDrawing extends SparkColors {
  center: Point;
  radius: number;
  /** Half the side of the square that the glow may cover. */
  reach: number;
  clip: Rect;
  /**
   * The avatar's own clock in seconds, offset by its phase. It runs slower in calmer moods, so it
   * is not the page's time.
   */
  time: number;
  swirl: number;
  direction: number;
  grain: number;
  /** In core radii. */
  lean: Point;
  glow: number;
  dim: number;
  sparkle: Sparkle;
  opacity: number;
}

export class SparkAvatarRenderer {
  private readonly shader: LastingProgram;
  /**
   * Lets an empty list clear the canvas once, after which further empty lists cost nothing.
   */
  private hasDrawnSomething = false;

  constructor(readonly canvas: HTMLCanvasElement) {
    this.shader = new LastingProgram(canvas, [avatarSource], {
      antialias: false,
      premultipliedAlpha: true,
      warning: '⚠️ Spark avatars unavailable:',
      failureTexts: { compile: 'spark avatar shader failed to compile', link: 'spark avatar shader failed to link' },
      onBuilt: ({ gl }) => {
        gl.enable(gl.BLEND);
        // For colours already multiplied by their alpha: at an alpha of 0.25 the source is added
        // as it is and 0.75 of what lies below remains, so overlapping glows blend.
        gl.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
      },
    });
  }

  get isAvailable(): boolean {
    // Without a program the chain gives undefined, which is not false, so the answer is no.
    return this.shader.program?.gl.isContextLost() === false;
  }

  setSize(width: number, height: number): void {
    // Assigning a canvas size wipes the buffer even if the value is the same, hence the
    // comparison.
    if (this.canvas.width !== width) this.canvas.width = width;
    if (this.canvas.height !== height) this.canvas.height = height;
  }

  render(drawings: readonly AvatarDrawing[]): void {
    const { program } = this.shader;
    if (!program || !this.isAvailable || (drawings.length === 0 && !this.hasDrawnSomething)) return;
    this.hasDrawnSomething = drawings.length > 0;

    const { gl } = program;
    // Cleared before the scissor test goes on, as that would confine the clearing to the last
    // avatar's rectangle.
    program.clear();
    gl.enable(gl.SCISSOR_TEST);
    for (const drawing of drawings) drawAvatar(program, drawing);
    gl.disable(gl.SCISSOR_TEST);
  }

  dispose(): void {
    this.shader.dispose();
  }
}

function drawAvatar(program: QuadProgram, drawing: AvatarDrawing): void {
  const { gl } = program;
  const { center, reach, clip, lean, sparkle } = drawing;
  const area = intersectRects(squareAround(center, reach), clip);
  if (!area) return;
  const left = Math.floor(area.x);
  const bottom = Math.floor(area.y);
  // Rounds both edges outwards and takes the size from them. With x 10.9 and width 20.3 the edges
  // are 10 and 32, so 22 pixels; rounding up the width alone gives 21 and cuts off the last
  // column.
  gl.scissor(left, bottom, Math.ceil(area.x + area.width) - left, Math.ceil(area.y + area.height) - bottom);

  // The avatars share one program, so a uniform left out here would keep the value of the avatar
  // drawn before.
  gl.uniform2f(program.uniform('uCenter'), center.x, center.y);
  gl.uniform1f(program.uniform('uRadius'), drawing.radius);
  gl.uniform1f(program.uniform('uReach'), reach);
  gl.uniform4f(program.uniform('uClip'), clip.x, clip.y, clip.width, clip.height);
  gl.uniform3fv(program.uniform('uCoreColor'), drawing.coreColor);
  gl.uniform3fv(program.uniform('uHaloColor'), drawing.haloColor);
  gl.uniform1f(program.uniform('uTime'), drawing.time);
  gl.uniform1f(program.uniform('uSwirl'), drawing.swirl);
  gl.uniform1f(program.uniform('uDirection'), drawing.direction);
  gl.uniform1f(program.uniform('uGrain'), drawing.grain);
  gl.uniform2f(program.uniform('uLean'), lean.x, lean.y);
  gl.uniform1f(program.uniform('uGlow'), drawing.glow);
  gl.uniform1f(program.uniform('uDim'), drawing.dim);
  gl.uniform1f(program.uniform('uSparkle'), sparkle.strength);
  gl.uniform1f(program.uniform('uSparkleAngle'), sparkle.angle);
  gl.uniform1f(program.uniform('uOpacity'), drawing.opacity);
  program.drawOver();
}
