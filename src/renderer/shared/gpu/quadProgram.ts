import type { Rect } from '@common/geometry/rect';
import noiseSource from './noise.glsl?raw';
import preludeSource from './prelude.glsl?raw';
import vertexSource from './quad.vert?raw';

const quadCorners = new Float32Array([-1, -1, 1, -1, -1, 1, 1, 1]);

const plainFailureTexts = { compile: 'shader compile failed', link: 'shader link failed' };

type FailureTexts = typeof plainFailureTexts;

export interface QuadOptions {
  antialias?: boolean;
  /** Whether the shader multiplies its colour by its alpha. Without this it writes straight alpha. */
  premultipliedAlpha?: boolean;
  /** What is thrown when the driver gives no log. */
  failureTexts?: FailureTexts;
}

/** One fragment shader that fills a transparent canvas. */
export class QuadProgram {
  private readonly locations = new Map<string, WebGLUniformLocation | null>();

  private constructor(
    readonly gl: WebGL2RenderingContext,
    private readonly program: WebGLProgram,
    private readonly corners: WebGLBuffer,
  ) {}

  /**
   * Builds the program from `fragmentSources`, joined in order after the prelude and the noise.
   * Gives null when the page has no GPU context, and throws the compiler's log when the shader is at fault.
   */
  static create(
    canvas: HTMLCanvasElement,
    fragmentSources: readonly string[],
    { antialias = true, premultipliedAlpha = false, failureTexts = plainFailureTexts }: QuadOptions = {},
  ): QuadProgram | null {
    const gl = canvas.getContext('webgl2', { alpha: true, premultipliedAlpha, depth: false, antialias });
    if (!gl || gl.isContextLost()) return null;

    const program = linkProgram(gl, [preludeSource, noiseSource, ...fragmentSources].join('\n'), failureTexts);
    const corners = gl.createBuffer();
    const position = gl.getAttribLocation(program, 'aPosition');
    gl.useProgram(program);
    gl.bindBuffer(gl.ARRAY_BUFFER, corners);
    gl.bufferData(gl.ARRAY_BUFFER, quadCorners, gl.STATIC_DRAW);
    gl.enableVertexAttribArray(position);
    gl.vertexAttribPointer(position, 2, gl.FLOAT, false, 0, 0);
    return new QuadProgram(gl, program, corners);
  }

  uniform(name: string): WebGLUniformLocation | null {
    if (!this.locations.has(name)) this.locations.set(name, this.gl.getUniformLocation(this.program, name));
    return this.locations.get(name) ?? null;
  }

  clear(): void {
    this.gl.clear(this.gl.COLOR_BUFFER_BIT);
  }

  draw(): void {
    this.clear();
    this.drawOver();
  }

  /** Runs the shader without clearing first. */
  drawOver(): void {
    const { gl } = this;
    gl.viewport(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, quadCorners.length / 2);
  }

  /** Clears the canvas and runs the shader only inside `area`, given in points from the top-left corner. */
  drawWithin({ x, y, width, height }: Rect, pixelRatio: number): void {
    const { gl } = this;
    const pixels = (points: number) => Math.round(points * pixelRatio);
    this.clear();
    gl.enable(gl.SCISSOR_TEST);
    gl.scissor(pixels(x), gl.drawingBufferHeight - pixels(y + height), pixels(width), pixels(height));
    this.draw();
    gl.disable(gl.SCISSOR_TEST);
  }

  dispose(): void {
    this.gl.deleteBuffer(this.corners);
    this.gl.deleteProgram(this.program);
  }
}

function linkProgram(gl: WebGL2RenderingContext, fragmentSource: string, failureTexts: FailureTexts): WebGLProgram {
  const shaders = [
    compileShader(gl, gl.VERTEX_SHADER, vertexSource, failureTexts.compile),
    compileShader(gl, gl.FRAGMENT_SHADER, fragmentSource, failureTexts.compile),
  ];
  const program = gl.createProgram();
  for (const shader of shaders) gl.attachShader(program, shader);
  gl.linkProgram(program);
  for (const shader of shaders) gl.deleteShader(shader);
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
    throw new Error(gl.getProgramInfoLog(program) || failureTexts.link);
  }
  return program;
}

function compileShader(gl: WebGL2RenderingContext, stage: GLenum, source: string, failureText: string): WebGLShader {
  const shader = gl.createShader(stage);
  if (shader) {
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    if (gl.getShaderParameter(shader, gl.COMPILE_STATUS)) return shader;
  }
  throw new Error((shader && gl.getShaderInfoLog(shader)) || failureText);
}
