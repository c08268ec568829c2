/*
 * Decides when a model is loaded and on which processor. `sharedLoad` keeps one working model for
 * its callers, and `loadOnGraphicsOrCpu` can serve as the load it wraps.
 */
import { errorMessage } from '@common/errors';
import type { ModelSetup } from './modelContracts';
import { ModelWorker } from './modelWorker';

/** Everyone shares one load of the model. When it fails, then or later, the next caller starts another. */
export function sharedLoad<Model extends { hasFailed: boolean }>(load: () => Promise<Model>): () => Promise<Model> {
  let loading: Promise<Model> | null = null;
  let loaded: Model | null = null;
  return () => {
    if (loaded && !loaded.hasFailed) return Promise.resolve(loaded);
    // Callers that arrive during a load join it and share its failure too. Once it settles
    // `loading` is cleared, so a rejected promise is never handed to a later caller.
    loading ??= load()
      .then((model) => {
        loaded = model;
        return model;
      })
      .finally(() => {
        loading = null;
      });
    return loading;
  };
}

export async function loadOnGraphicsOrCpu<Input, Output>(
  startWorker: () => Worker,
  modelId: string,
  graphicsWeights: ModelSetup['dtype'],
): Promise<{ model: ModelWorker<Input, Output>; processor: 'GPU' | 'CPU' }> {
  const load = (device: ModelSetup['device'], dtype: ModelSetup['dtype']) =>
    ModelWorker.load<Input, Output>(startWorker(), { modelId, device, dtype });
  try {
    // The `await` has to stay inside the `try`: a promise returned directly would reject past the
    // `catch`, and the CPU would not be tried.
    return { model: await load('webgpu', graphicsWeights), processor: 'GPU' };
  } catch (error) {
    console.warn(`⚠️ ${modelId} did not load on the GPU, trying the CPU:`, errorMessage(error));
    return { model: await load('wasm', 'q8'), processor: 'CPU' };
  }
}
