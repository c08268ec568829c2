// This module and all that it imports are bundled to one script, which runs inside the sandbox.
import type { DrawingRuntimeInit } from '../protocol';
import type { Options } from './arguments';
import { drawingGlobals } from './globals';
import { KeptNames } from './keptNames';
import { OpQueue } from './opQueue';

// Taken before any program runs, so that replacing the globals changes nothing here.
const { stringify } = JSON;
const { getOwnPropertyDescriptor } = Object;
const isError = Object.prototype.isPrototypeOf.bind(Error.prototype);

/**
 * Defines the globals of one turn. What it returns is held by the host alone, out of a program's reach.
 * @public The host calls it by name.
 */
export function drawingRuntime(initText: string) {
  const init: DrawingRuntimeInit = JSON.parse(initText);
  const queue = new OpQueue(init.prefix, init.maxOps);
  const names = new KeptNames(init.kept, queue);

  removeCodeFromStrings();
  for (const [name, value] of Object.entries(drawingGlobals(init, queue, names))) {
    // Configurable, so that a program may declare a `box` or a `line` of its own.
    Object.defineProperty(globalThis, name, { value, configurable: true });
  }

  return {
    __autokeep: (named: Options) => names.offer(named),
    // The queue is emptied before it is written: a value that cannot be written costs one beat, not all later ones.
    __drain: () => stringify({ ...queue.take(), kept: names.takeKeptNow() }),
    describeThrown,
  };
}

export type RuntimeHook = keyof ReturnType<typeof drawingRuntime>;

function removeCodeFromStrings(): void {
  for (const specimen of [() => {}, async () => {}, function* () {}, async function* () {}]) {
    Object.defineProperty(Object.getPrototypeOf(specimen), 'constructor', {
      value: undefined,
      writable: false,
      configurable: false,
    });
  }
  // A proxy would let a program run code while its error is being described.
  for (const name of ['eval', 'Function', 'Proxy']) Reflect.deleteProperty(globalThis, name);
}

/** Reads only an own data property, so that no getter of the program's runs. */
function describeThrown(thrown: unknown): string {
  if (typeof thrown === 'string') return thrown;
  if (typeof thrown !== 'object' || !thrown || !isError(thrown)) return 'it threw something that is not an error';
  const message: unknown = getOwnPropertyDescriptor(thrown, 'message')?.value;
  return typeof message === 'string' ? message : 'an error';
}
