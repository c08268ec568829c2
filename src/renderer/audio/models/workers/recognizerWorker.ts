/*
 * Runs speech recognition inside its worker, with options that depend on the loaded model's type
 * and the clip's length.
 */
import { pipeline } from '@huggingface/transformers';
import { recognitionOptions } from './recognitionOptions';
import { serveModel } from './serveModel';

serveModel<Float32Array, string>(async ({ modelId, device, dtype }) => {
  const recognize = await pipeline('automatic-speech-recognition', modelId, { device, dtype });
  return async (samples) => {
    // The pipeline's result may be one object or a list, and `flat` reduces both to a first
    // result.
    const [result] = [await recognize(samples, recognitionOptions(recognize.model.config.model_type, samples))].flat();
    return result?.text ?? '';
  };
});
