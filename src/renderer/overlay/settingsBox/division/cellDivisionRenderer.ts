/*
 * Feeds one frame of the division at a time to a fragment shader, on a canvas laid over part of
 * the display. The region has to be set before a frame is rendered, since it gives the canvas its
 * place and buffer size and the shader its origin. Frames hold their positions in the display's
 * points; the region's corner is subtracted only for the area to be drawn. Without a GPU program,
 * rendering and clearing do nothing.
 */
import { type Point, translate } from '@common/geometry/point';
import { inflateRect, type Rect, rectAround, squareAround, unionOfRects } from '@common/geometry/rect';
import type { DisplayRect } from '@common/geometry/spaces';
import { LastingProgram } from '@renderer/shared/gpu/lastingProgram';
import innerGlowSource from '@renderer/shared/orb/innerGlow.glsl?raw';
import orbLightSource from '@renderer/shared/orb/orbLight.glsl?raw';
import type { OrbPalette } from '@renderer/shared/orb/orbPalette';
import { settingsBoxDesignSize, settingsSidebarWidth } from '../boxMetrics';
import divisionSource from './cellDivision.frag?raw';
import type { CellDivisionFrame } from './frames';
import settledBoxSource from './settledBox.glsl?raw';

const maximumPixelRatio = 2;
/** This far from a cell its halo has died out. */
const haloReach = 130;

/**
 * Shares the layout's numbers with the shaders, and goes first among the sources because GLSL
 * needs a name declared before its use. The float() is needed as the numbers are written in
 * without a decimal point.
 */
const constantsSource = `
const vec2 DESIGN_SIZE = vec2(${settingsBoxDesignSize.width}, ${settingsBoxDesignSize.height});
const float SIDEBAR_WIDTH = float(${settingsSidebarWidth});
const float HALO_REACH = float(${haloReach});`;

/** Draws the dividing orb, and the box that it becomes, on a canvas that covers only the two of them. */
export class CellDivisionRenderer {
  private readonly shader: LastingProgram;
  private readonly pixelRatio = Math.min(window.devicePixelRatio || 1, maximumPixelRatio);
  private region: DisplayRect = { x: 0, y: 0, width: 1, height: 1 };

  constructor(private readonly canvas: HTMLCanvasElement) {
    const sources = [constantsSource, innerGlowSource, orbLightSource, settledBoxSource, divisionSource];
    this.shader = new LastingProgram(canvas, sources, {
      antialias: false,
      warning: '⚠️ The cell division cannot be drawn:',
    });
    if (!this.isAvailable) console.warn('⚠️ No GPU surface: the settings box appears without its cell division');
  }

  get isAvailable(): boolean {
    // With no program the left side is undefined, which is not false either, so a missing program
    // and a lost context both count as unavailable.
    return this.shader.program?.gl.isContextLost() === false;
  }

  setRegion(region: DisplayRect): void {
    const { canvas, pixelRatio } = this;
    const { x, y, width, height } = region;
    // The style is in points and the buffer below in pixels, at most two to a point.
    Object.assign(canvas.style, { left: `${x}px`, top: `${y}px`, width: `${width}px`, height: `${height}px` });
    // Setting a canvas's size throws its buffer away, even when the size is the same.
    if (width !== this.region.width) canvas.width = Math.round(width * pixelRatio);
    if (height !== this.region.height) canvas.height = Math.round(height * pixelRatio);
    // Stored last, since the comparisons above need the old size.
    this.region = region;
  }

  render(frame: CellDivisionFrame, palette: OrbPalette): void {
    const { program } = this.shader;
    if (!program) return;
    const { canvas, region } = this;
    const { orbLook } = frame;
    // The names must match the shaders' uniforms. The pixel ratio is taken from the real buffer,
    // because rounding shifts it: 1166 points at 1.25 give 1458 pixels, a ratio of 1.2504.
    const numbers = {
      uPixelRatio: canvas.width / region.width,
      uTime: orbLook.timeSeconds,
      uSwirlPhase: orbLook.swirlPhase,
      uMotherRadius: frame.motherRadius,
      uMotherPresence: frame.motherPresence,
      uMotherOrbLikeness: frame.motherOrbLikeness,
      uWall: frame.wall,
      uDaughterCorner: frame.daughterCorner,
      uBlend: frame.blend,
      uLightSplit: frame.lightSplit,
      uGlass: frame.glass,
      uOpacity: frame.opacity,
      uOrbPixelsPerUnit: orbLook.pixelsPerUnit,
      uOrbRadius: orbLook.coreRadius,
      uHover: orbLook.hover,
      uLevel: orbLook.level,
    };
    // Anything with an x and a y will do here, so the region itself serves as its origin.
    const pairs: Record<string, Point> = {
      uResolution: { x: canvas.width, y: canvas.height },
      uRegionOrigin: region,
      uRegionSize: { x: region.width, y: region.height },
      uMotherCenter: frame.motherCenter,
      uAxis: frame.axis,
      uDaughterCenter: frame.daughterCenter,
      uDaughterHalfSize: frame.daughterHalfSize,
    };

    const { gl } = program;
    for (const [name, value] of Object.entries(numbers)) gl.uniform1f(program.uniform(name), value);
    for (const [name, { x, y }] of Object.entries(pairs)) gl.uniform2f(program.uniform(name), x, y);
    gl.uniform3fv(program.uniform('uCoreColor'), palette.coreColor);
    gl.uniform3fv(program.uniform('uHaloColor'), palette.haloColor);
    // The lit area is moved from the display's coordinates to the canvas's own, so a cell at the
    // region's corner lands at 0, 0.
    program.drawWithin(translate(litArea(frame), -region.x, -region.y), this.pixelRatio);
  }

  clear(): void {
    this.shader.program?.clear();
  }

  dispose(): void {
    this.shader.dispose();
  }
}

/** For most of the division the two cells are small, in a canvas that is made for the whole box. */
function litArea({ motherCenter, motherRadius, daughterCenter, daughterHalfSize }: CellDivisionFrame): Rect {
  const mother = squareAround(motherCenter, motherRadius);
  const daughter = rectAround(daughterCenter, { width: 2 * daughterHalfSize.x, height: 2 * daughterHalfSize.y });
  // Without the halo's reach on every side, the glow would be cut off in a straight line. A
  // daughter with half sizes of 100 and 80 alone needs 460 by 420.
  return inflateRect(unionOfRects([mother, daughter]), haloReach);
}
