import { cutTo } from '@common/text';
import type { QuickJSHandle } from 'quickjs-emscripten';
import type { DrawingRuntimeInit } from '../protocol';
import type { RuntimeHook } from '../runtime/drawingRuntime';
import { declaredNames } from './beatCode';
import { Deadline } from './deadline';
import { type Drained, readDrainText, unreadableDrain } from './drained';
import type { ScriptEngine } from './scriptEngine';
import { takeSpareEngine } from './spareEngines';

export const beatTimeoutMs = 150;
const startTimeoutMs = 1000;
const keepTimeoutMs = 50;
const drainTimeoutMs = 300;
const maximumErrorLength = 160;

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
    this.hooks = engine.within(new Deadline().nextStep(startTimeoutMs), () =>
      engine.call(runtimeModule, 'drawingRuntime', engine.context.newString(JSON.stringify(init))).unwrap(),
    );
  }

  /** Promise work that outlasted its beat would go on in the next. */
  get hasUnfinishedWork(): boolean {
    return this.engine.hasPendingJobs;
  }

  /** Why the code stopped early, or null when it ran to its end. */
  run(code: string, deadline: Deadline): string | null {
    const { engine } = this;
    return engine.within(deadline.nextStep(beatTimeoutMs), () => {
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

  keepNamedHandles(code: string, deadline: Deadline): void {
    const fields = declaredNames(code).map((name) => `${name}: typeof ${name} === 'undefined' ? null : ${name}`);
    if (fields.length === 0) return;
    this.engine.within(deadline.nextStep(keepTimeoutMs), () => {
      // This fails for a name that the beat stopped short of; the brain hears of that stop already.
      const named = this.engine.evaluate(`({ ${fields.join(', ')} })`);
      if (!named.error) this.callHook('__autokeep', named.value);
    });
  }

  drain(deadline: Deadline): Drained {
    const written = this.engine.within(deadline.nextStep(drainTimeoutMs), () => {
      const value = this.callHook('__drain');
      return value && { text: this.engine.textOf(value) };
    });
    return written ? readDrainText(written.text) : unreadableDrain();
  }

  /** Cut out here: inside, a program can replace whatever does the cutting. */
  private describeThrown(thrown: QuickJSHandle): string | null {
    const text = this.engine.textOf(this.callHook('describeThrown', thrown));
    return text && cutTo(text, maximumErrorLength);
  }

  private callHook(name: RuntimeHook, ...values: QuickJSHandle[]): QuickJSHandle | undefined {
    const result = this.engine.call(this.hooks, name, ...values);
    return result.error ? undefined : result.value;
  }
}
