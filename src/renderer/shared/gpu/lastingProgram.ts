import { type QuadOptions, QuadProgram } from './quadProgram';

interface LastingProgramOptions extends QuadOptions {
  /** Logged, with the compiler's complaint, when the shader does not build. */
  warning: string;
  /** The place to set the uniforms that never change. */
  onBuilt?(program: QuadProgram): void;
}

/** A program that is built again when its canvas gets a lost GPU context back. */
export class LastingProgram {
  /** Null without a GPU, and when the shader does not build. */
  program: QuadProgram | null = null;
  private readonly listeners = new AbortController();

  constructor(
    private readonly canvas: HTMLCanvasElement,
    fragmentSources: readonly string[],
    options: LastingProgramOptions,
  ) {
    const build = () => {
      this.program = null;
      try {
        this.program = QuadProgram.create(canvas, fragmentSources, options);
      } catch (error) {
        console.warn(options.warning, error);
      }
      if (this.program) options.onBuilt?.(this.program);
    };
    build();

    // This one outlasts the program: a canvas that is hidden for a while is drawn on again.
    canvas.addEventListener('webglcontextlost', askForContextBack);
    canvas.addEventListener('webglcontextrestored', build, { signal: this.listeners.signal });
  }

  dispose(): void {
    this.listeners.abort();
    this.program?.dispose();
    // A page may hold only a few contexts, and one that waits for the collector counts among them.
    if (!this.canvas.isConnected) this.program?.gl.getExtension('WEBGL_lose_context')?.loseContext();
  }
}

/** Sleep and driver resets take the context away; it comes back only to a page that asks for it. */
function askForContextBack(event: Event): void {
  event.preventDefault();
}
