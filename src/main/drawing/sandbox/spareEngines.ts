import { errorMessage } from '@common/errors';
import type { QuickJSHandle } from 'quickjs-emscripten';
import runtimeSource from '../runtime/drawingRuntime.ts?script';
import { ScriptEngine } from './scriptEngine';

/** An engine that has compiled the runtime and has run no program. */
interface SpareEngine {
  engine: ScriptEngine;
  runtimeModule: QuickJSHandle;
}

/** One for the next turn, one for a card that comes on its heels, one in case a program wrecks its own. */
const spareCount = 3;
const compileTimeoutMs = 2000;

const spares: SpareEngine[] = [];
let loading: Promise<void> | null = null;

/** An engine loads asynchronously, while a drawing starts in the middle of a stream: so some are kept waiting. */
export function loadSpareEngines(): Promise<void> {
  loading ??= fillSpares()
    .catch((error) => console.warn('⚠️ Could not load the drawing engine:', errorMessage(error)))
    .finally(() => {
      loading = null;
    });
  return loading;
}

export function takeSpareEngine(): SpareEngine | undefined {
  const spare = spares.shift();
  void loadSpareEngines();
  return spare;
}

async function fillSpares(): Promise<void> {
  while (spares.length < spareCount) {
    const engine = await ScriptEngine.load();
    spares.push({
      engine,
      runtimeModule: engine.within(compileTimeoutMs, () => engine.evaluate(runtimeSource).unwrap()),
    });
  }
}
