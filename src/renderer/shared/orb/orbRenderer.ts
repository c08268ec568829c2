/*
 * Turns an `OrbVisualInputs` into one picture per call of `render`. Each frame advances the clock,
 * writes the resulting time, swirl and radius back into the inputs, sends everything to the shader
 * as uniforms and then draws or clears. Values that stay the same for the canvas's whole life are
 * sent only when the program is built.
 */
import { LastingProgram } from '../gpu/lastingProgram';
import type { QuadProgram } from '../gpu/quadProgram';
import innerGlowSource from './innerGlow.glsl?raw';
import orbSource from './orb.frag?raw';
import { OrbClock } from './orbClock';
import orbLightSource from './orbLight.glsl?raw';
import { cursorPolygon, dipPerShapeUnit, isRestingSphere, type OrbShapeState, restingSphereState } from './orbShape';
import orbShapeSource from './orbShape.glsl?raw';
import type { OrbVisualInputs } from './orbVisualInputs';

export const orbCanvasSize = 2 * dipPerShapeUnit;

/** The sphere's radius in shape units: it breathes, and grows with the voice. */
function coreRadiusAt(timeSeconds: number, level: number): number {
  // At rest the radius moves between 0.288 and 0.312, and a full level adds 0.07. The rate of 1.25
  // is a multiple of 0.05, so the breath does not jump when the shader's time starts over.
  return 0.3 + 0.012 * Math.sin(1.25 * timeSeconds) + 0.07 * level;
}

/** Draws the orb on a canvas. Without a GPU, or when the shader does not build, it draws nothing. */
export class OrbRenderer {
  private readonly shader: LastingProgram;
  private readonly startTimeMs = performance.now();
  private readonly clock = new OrbClock();

  constructor(canvas: HTMLCanvasElement) {
    // Device pixels for a canvas of 132 points: 198 at a ratio of 1.5. Rounded, because a canvas
    // has whole pixels.
    const pixels = Math.round(orbCanvasSize * (window.devicePixelRatio || 1));
    canvas.width = pixels;
    canvas.height = pixels;
    this.shader = new LastingProgram(canvas, [innerGlowSource, orbLightSource, orbShapeSource, orbSource], {
      warning: '⚠️ The orb cannot be drawn:',
      // Uniforms belong to the program, so a newly built one needs these again.
      onBuilt(program) {
        program.gl.uniform2f(program.uniform('uResolution'), pixels, pixels);
        program.gl.uniform2fv(
          program.uniform('uCursorPolygon'),
          cursorPolygon.flatMap(({ x, y }) => [x, y]),
        );
      },
    });
  }

  render(inputs: OrbVisualInputs, frameTimeMs: number): void {
    const { program } = this.shader;
    if (!program) return;
    // A frame stamped before the renderer was made gives a negative time, which `shaderSeconds`
    // holds at zero.
    this.clock.advanceTo(frameTimeMs - this.startTimeMs, inputs.thinking);
    // The uniforms below take these same values, so whoever reads them back matches the frame on
    // the canvas.
    inputs.renderedTimeSeconds = this.clock.timeSeconds;
    inputs.renderedSwirlPhase = this.clock.swirlPhase;
    inputs.renderedCoreRadius = coreRadiusAt(inputs.renderedTimeSeconds, inputs.level);

    const { gl } = program;
    gl.uniform1f(program.uniform('uTime'), inputs.renderedTimeSeconds);
    gl.uniform1f(program.uniform('uSwirlPhase'), inputs.renderedSwirlPhase);
    gl.uniform1f(program.uniform('uCoreRadius'), inputs.renderedCoreRadius);
    gl.uniform1f(program.uniform('uLevel'), inputs.level);
    gl.uniform1f(program.uniform('uListening'), inputs.listening);
    gl.uniform1f(program.uniform('uThinking'), inputs.thinking);
    gl.uniform1f(program.uniform('uScale'), inputs.scale);
    gl.uniform1f(program.uniform('uSwell'), inputs.swell);
    gl.uniform1f(program.uniform('uHover'), inputs.hover);
    gl.uniform3fv(program.uniform('uCoreColor'), inputs.coreColor);
    gl.uniform3fv(program.uniform('uHaloColor'), inputs.haloColor);
    // Sent even without a shape, since uniforms keep their last values and an earlier form would
    // otherwise linger.
    applyOrbShapeUniforms(program, inputs.shape ?? restingSphereState);
    // At scale zero the canvas still has to be cleared, or the last picture would stay.
    if (inputs.scale > 0) program.draw();
    else program.clear();
  }

  dispose(): void {
    this.shader.dispose();
  }
}

function applyOrbShapeUniforms(program: QuadProgram, shape: Readonly<OrbShapeState>): void {
  const { gl } = program;
  // Agitation counts as well as the weights, so a morph that passes through the plain sphere
  // midway remains active.
  gl.uniform1f(program.uniform('uShapeActive'), isRestingSphere(shape) ? 0 : 1);
  gl.uniform3fv(program.uniform('uShapeWeights'), shape.weights);
  gl.uniform1f(program.uniform('uShapeAgitation'), shape.agitation);
  gl.uniform1f(program.uniform('uCursorAngle'), shape.cursorAngle);
}
