/*
 * Draws the small orbs with a WebGL shader on a canvas that follows the orb's home. Each `render`
 * call moves the canvas, converts page positions to canvas positions, uploads one set of uniforms
 * for all orbs and draws only the rectangle they can reach. When there is nothing to draw, it
 * clears the canvas once and then stays idle.
 */
import { roundPoint, translate } from '@common/geometry/point';
import { type Rect, squareAround, unionOfRects } from '@common/geometry/rect';
import type { DisplayPoint } from '@common/geometry/spaces';
import type { SparkColors } from '@common/sparks/sparkIdentity';
import { LastingProgram } from '@renderer/shared/gpu/lastingProgram';
import type { QuadProgram } from '@renderer/shared/gpu/quadProgram';
import { shaderSeconds } from '@renderer/shared/gpu/shaderSeconds';
import innerGlowSource from '@renderer/shared/orb/innerGlow.glsl?raw';
import daughterSource from './daughterOrbs.frag?raw';

/**
 * It goes into the shader source as a constant and also caps the upload in `render`, so the two
 * cannot drift apart.
 */
const maximumDaughterOrbs = 8;
const regionSize = 640;
/** The shader leaves everything farther from a daughter untouched. */
const reachInRadii = 4.5;

interface Disc extends DisplayPoint {
  radius: number;
}

export interface DaughterOrbDrawing extends Disc, SparkColors {
  opacity: number;
  /** From 0 to 1: brightens the core and widens the halo. */
  pulse: number;
  /** From 0 to 1: how far the daughter has fused with the mother. */
  fusion: number;
  timeOffset: number;
  timeScale: number;
}

/** Draws all daughters in one pass, on a square canvas around the orb's home. */
export class DaughterOrbRenderer {
  private readonly shader: LastingProgram;
  private readonly startTimeMs = performance.now();
  private readonly pixelRatio = window.devicePixelRatio || 1;
  private hasDrawnSomething = false;

  constructor(private readonly canvas: HTMLCanvasElement) {
    // The buffer is in device pixels and the style in CSS pixels: at a ratio of 1.5, 960 stand
    // behind 640. Only the width is styled, and the height follows from the square buffer.
    canvas.width = Math.round(regionSize * this.pixelRatio);
    canvas.height = canvas.width;
    canvas.style.width = `${regionSize}px`;
    const sources = [`const int MAXIMUM_ORBS = ${maximumDaughterOrbs};`, innerGlowSource, daughterSource];
    this.shader = new LastingProgram(canvas, sources, {
      antialias: false,
      warning: '⚠️ Daughter orbs unavailable:',
      failureTexts: { compile: 'daughter orb shader failed to compile', link: 'daughter orb shader failed to link' },
      // These values stay the same between frames, so they are set when the program is built and
      // not in `render`.
      onBuilt: (program) => {
        program.gl.uniform2f(program.uniform('uCanvasSize'), regionSize, regionSize);
        program.gl.uniform1f(program.uniform('uPixelRatio'), this.pixelRatio);
      },
    });
  }

  /** The mother is not drawn: she is only the other body of a fusion. */
  render(drawings: readonly DaughterOrbDrawing[], mother: Disc, home: DisplayPoint): void {
    const { program } = this.shader;
    if (!program) return;
    // The clear happens only on the change from something to nothing; later empty frames return
    // without touching the GPU.
    if (this.hasDrawnSomething && drawings.length === 0) program.clear();
    this.hasDrawnSomething = drawings.length > 0;
    if (!this.hasDrawnSomething) return;

    // A home at (1394, 594) puts the origin at (1074, 274), so the home lies at (320, 320) on the
    // canvas. Rounding keeps the canvas on whole CSS pixels.
    const origin = roundPoint(translate(home, -regionSize / 2, -regionSize / 2));
    this.canvas.style.translate = `${origin.x}px ${origin.y}px`;
    // The generic keeps the type of the drawing, since the upload still needs its colors and
    // effects after the move.
    const onCanvas = <Shape extends Disc>(disc: Shape) => translate(disc, -origin.x, -origin.y);
    const orbs = drawings.slice(0, maximumDaughterOrbs).map(onCanvas);
    const motherOnCanvas = onCanvas(mother);

    program.gl.uniform1f(program.uniform('uTime'), shaderSeconds(performance.now() - this.startTimeMs));
    uploadBodies(program, orbs, motherOnCanvas);

    // The row is a narrow strip of the canvas, and it is drawn for as long as a spark runs.
    const strip = reachOf(orbs.some(({ fusion }) => fusion > 0) ? [...orbs, motherOnCanvas] : orbs);
    // The mother joins the rectangle only during a fusion, when the neck has to be drawn across
    // the gap to her.
    program.drawWithin(strip, this.pixelRatio);
  }

  dispose(): void {
    this.shader.dispose();
  }
}

function uploadBodies(program: QuadProgram, orbs: readonly DaughterOrbDrawing[], mother: Disc): void {
  const { gl } = program;
  // Each list follows the order of `orbs`, so one index means the same orb in all of them. Two
  // orbs give 8 numbers here, 6 in each color list and 4 in each of the last two.
  const discs = orbs.flatMap(({ x, y, radius, opacity }) => [x, y, radius, opacity]);
  const coreColors = orbs.flatMap(({ coreColor }) => coreColor);
  const haloColors = orbs.flatMap(({ haloColor }) => haloColor);
  const effects = orbs.flatMap(({ pulse, fusion }) => [pulse, fusion]);
  const clocks = orbs.flatMap(({ timeOffset, timeScale }) => [timeOffset, timeScale]);
  gl.uniform1i(program.uniform('uOrbCount'), orbs.length);
  gl.uniform4fv(program.uniform('uOrbs'), discs);
  gl.uniform3fv(program.uniform('uCoreColors'), coreColors);
  gl.uniform3fv(program.uniform('uHaloColors'), haloColors);
  gl.uniform2fv(program.uniform('uOrbEffects'), effects);
  gl.uniform2fv(program.uniform('uOrbMotion'), clocks);
  gl.uniform3f(program.uniform('uMother'), mother.x, mother.y, mother.radius);
}

/**
 * `render` returns early without drawings, so there is at least one disc. A disc of radius 11
 * reaches 49.5 pixels from its centre.
 */
function reachOf(discs: readonly Disc[]): Rect {
  return unionOfRects(discs.map((disc) => squareAround(disc, reachInRadii * disc.radius)));
}
