import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { SingleFlight } from '@main/shell/singleFlight';
import type { QuickJSHandle } from 'quickjs-emscripten';
import runtimeSource from '../runtime/drawingRuntime.ts?script';
import { Deadline } from './deadline';
import { ScriptEngine } from './scriptEngine';

/** An engine that has compiled the runtime and has run no program. */
interface SpareEngine {
  engine: ScriptEngine;
  runtimeModule: QuickJSHandle;
}

/** One for the next turn, one for a card that comes on its heels, one in case a program wrecks its own. */
const spareCount = 3;
const compileTimeoutMs = 2 * secondMs;

const spares: SpareEngine[] = [];
const loading = new SingleFlight();

/** An engine loads asynchronously, while a drawing starts in the middle of a stream: so some are kept waiting. */
export function loadSpareEngines(): Promise<void> {
  return loading.run(() =>
    fillSpares().catch((error) => console.warn('⚠️ Could not load the drawing engine:', errorMessage(error))),
  );
}

export function takeSpareEngine(): SpareEngine | undefined {
  const spare = spares.shift();
  void loadSpareEngines();
  return spare;
}

async function fillSpares(): Promise<void> {
  while (spares.length < spareCount) {
    const engine = await ScriptEngine.load();
    const limit = new Deadline().nextStep(compileTimeoutMs);
    spares.push({ engine, runtimeModule: engine.within(limit, () => engine.evaluate(runtimeSource).unwrap()) });
  }
}
