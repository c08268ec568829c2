/** Which model a worker loads, where it runs and with which weights. */
export interface ModelSetup {
  modelId: string;
  device: 'webgpu' | 'wasm';
  dtype: 'fp32' | 'q8' | Record<string, 'fp32' | 'q4'>;
}

export interface SynthesisRequest {
  text: string;
  voiceId: string;
}

export interface SynthesizedSpeech {
  samples: Float32Array;
  sampleRate: number;
}

export type WorkerRequest<Input> =
  { type: 'load'; setup: ModelSetup } | { type: 'run'; requestId: number; input: Input };

export type WorkerReply<Output> =
  { type: 'loaded' } | { type: 'result'; requestId: number; output: Output } | { type: 'failure'; message: string };
