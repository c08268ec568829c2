import { createContext, Script } from 'node:vm';
import { kibibyte, mebibyte } from '@common/byteSizes';
import {
  type CustomizeVariantOptions,
  newQuickJSWASMModule,
  newVariant,
  type QuickJSContext,
  type QuickJSHandle,
  RELEASE_SYNC,
} from 'quickjs-emscripten';
import type { TimeLimit } from './deadline';
import { processorMs } from './processorTime';

/** Node has it, but TypeScript declares it only together with the DOM. */
declare const WebAssembly: {
  Memory: new (pages: { initial: number; maximum: number }) => CustomizeVariantOptions['wasmMemory'];
};

const bytesPerPage = 64 * kibibyte;
const initialMemoryBytes = 16 * mebibyte;
const maximumMemoryBytes = 64 * mebibyte;
/** Small enough that the engine notices a runaway recursion before the host's own stack does. */
const maximumStackBytes = 192 * kibibyte;
const watchdogGraceMs = 250;

// Some built-ins never look at the interrupt. The time-out of `node:vm` stops even those; it isolates nothing here.
const watchdog = { script: new Script('work()'), scope: createContext() };

/** The engine was stopped in the middle of its own code, and nothing in it can be trusted again. */
export class EngineLostError extends Error {
  readonly isTimeout: boolean;

  constructor(cause: unknown) {
    super('The script engine was lost', { cause });
    this.isTimeout = Object(cause).code === 'ERR_SCRIPT_EXECUTION_TIMEOUT';
  }
}

/**
 * QuickJS in a WebAssembly instance of its own, which is given no function of the host's.
 * The instance is collected as a whole, so its handles are never disposed one by one.
 */
export class ScriptEngine {
  private limit: TimeLimit = { clockMs: Number.POSITIVE_INFINITY, processorMs: Number.POSITIVE_INFINITY };

  private constructor(readonly context: QuickJSContext) {
    context.runtime.setInterruptHandler(() => this.isOverdue);
  }

  static async load(): Promise<ScriptEngine> {
    // QuickJS cannot add up its allocations under WebAssembly, so the memory itself is what is bounded.
    const wasmMemory = new WebAssembly.Memory({
      initial: initialMemoryBytes / bytesPerPage,
      maximum: maximumMemoryBytes / bytesPerPage,
    });
    const module = await newQuickJSWASMModule(newVariant(RELEASE_SYNC, { wasmMemory }));
    const runtime = module.newRuntime({ memoryLimitBytes: maximumMemoryBytes, maxStackSizeBytes: maximumStackBytes });
    return new ScriptEngine(runtime.newContext());
  }

  get isOverdue(): boolean {
    return processorMs() > this.limit.processorMs || performance.now() > this.limit.clockMs;
  }

  get hasPendingJobs(): boolean {
    return this.context.runtime.hasPendingJob();
  }

  /** Every use of the engine goes through here. Throws `EngineLostError` when `work` does not come back in order. */
  within<Result>(limit: TimeLimit, work: () => Result): Result {
    this.limit = limit;
    const timeout = Math.max(1, Math.ceil(limit.clockMs + watchdogGraceMs - performance.now()));
    watchdog.scope.work = work;
    try {
      return watchdog.script.runInContext(watchdog.scope, { timeout });
    } catch (error) {
      throw new EngineLostError(error);
    } finally {
      watchdog.scope.work = null;
    }
  }

  evaluate(code: string, { compileOnly = false } = {}) {
    return this.context.evalCode(code, 'pavu drawing', { type: 'global', compileOnly });
  }

  call(owner: QuickJSHandle, name: string, ...values: QuickJSHandle[]) {
    return this.context.callFunction(this.context.getProp(owner, name), owner, values);
  }

  /** One at a time, since an interrupted job only rejects its promise and the next would start regardless. */
  runPendingJobs(): void {
    while (this.hasPendingJobs && !this.isOverdue) this.context.runtime.executePendingJobs(1);
  }

  /** Null for anything but a string: turning another value into text would run the program's code. */
  textOf(handle: QuickJSHandle | undefined): string | null {
    return handle && this.context.typeof(handle) === 'string' ? this.context.getString(handle) : null;
  }
}
