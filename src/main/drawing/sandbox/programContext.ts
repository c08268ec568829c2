import type { QuickJSHandle } from 'quickjs-emscripten';
import type { DrawingRuntimeInit } from '../protocol';
import type { RuntimeHook } from '../runtime/drawingRuntime';
import { declaredNames } from './beatCode';
import { type Drained, readDrainText, unreadableDrain } from './drained';
import type { ScriptEngine } from './scriptEngine';
import { takeSpareEngine } from './spareEngines';

export const beatTimeoutMs = 150;
const startTimeoutMs = 1000;
const keepTimeoutMs = 50;
const drainTimeoutMs = 300;

export const tookTooLong = 'it took too long (a loop that never ends?)';

/** One engine with the runtime started in it. Any member may throw `EngineLostError`. */
export class ProgramContext {
  private readonly engine: ScriptEngine;
  private readonly hooks: QuickJSHandle;

  constructor(init: DrawingRuntimeInit) {
    const spare = takeSpareEngine();
    if (!spare) throw new Error('the drawing engine is still loading');
    const { engine, runtimeModule } = spare;
    this.engine = engine;
    this.hooks = engine.within(startTimeoutMs, () =>
      engine.call(runtimeModule, 'drawingRuntime', engine.context.newString(JSON.stringify(init))).unwrap(),
    );
  }

  /** Promise work that outlasted its beat would go on in the next. */
  get hasUnfinishedWork(): boolean {
    return this.engine.hasPendingJobs;
  }

  /** Why the code stopped early, or null when it ran to its end. */
  run(code: string): string | null {
    const { engine } = this;
    return engine.within(beatTimeoutMs, () => {
      const compiled = engine.evaluate(code, { compileOnly: true });
      if (compiled.error) return `syntax error: ${this.describeThrown(compiled.error) ?? 'unreadable'}`;

      const { error: thrown } = engine.evaluate(code);
      engine.runPendingJobs();
      if (engine.isOverdue) return tookTooLong;
      if (!thrown) return null;
      const message = this.describeThrown(thrown) ?? 'an error';
      return /timed out/i.test(message) ? tookTooLong : message;
    });
  }

  keepNamedHandles(code: string): void {
    const fields = declaredNames(code).map((name) => `${name}: typeof ${name} === 'undefined' ? null : ${name}`);
    if (fields.length === 0) return;
    this.engine.within(keepTimeoutMs, () => {
      // This fails for a name that the beat stopped short of; the brain hears of that stop already.
      const named = this.engine.evaluate(`({ ${fields.join(', ')} })`);
      if (!named.error) this.callHook('__autokeep', named.value);
    });
  }

  drain(): Drained {
    const written = this.engine.within(drainTimeoutMs, () => {
      const value = this.callHook('__drain');
      return value && { text: this.engine.textOf(value) };
    });
    return written ? readDrainText(written.text) : unreadableDrain();
  }

  private describeThrown(thrown: QuickJSHandle): string | null {
    return this.engine.textOf(this.callHook('describeThrown', thrown))?.toWellFormed() ?? null;
  }

  private callHook(name: RuntimeHook, ...values: QuickJSHandle[]): QuickJSHandle | undefined {
    const result = this.engine.call(this.hooks, name, ...values);
    return result.error ? undefined : result.value;
  }
}
