import { errorMessage } from '@common/errors';
import { env } from '@huggingface/transformers';
import type { ModelSetup, WorkerReply, WorkerRequest } from '../modelContracts';

type Run<Input, Output> = (input: Input) => Promise<Output>;

/** The library points its WebAssembly at a CDN. Without a path the runtime takes the copy that is bundled with it. */
function preferBundledRuntime(): void {
  const { wasm } = env.backends.onnx;
  if (wasm) wasm.wasmPaths = undefined;
}

/** The runtime would find this out only after downloading the large weights. */
async function requireGraphicsProcessor(): Promise<void> {
  if (!(await navigator.gpu?.requestAdapter())) throw new Error('No graphics processor is available');
}

/** The worker's side of `ModelWorker`. */
export function serveModel<Input, Output>(load: (setup: ModelSetup) => Promise<Run<Input, Output>>): void {
  let run: Run<Input, Output>;

  async function answer(request: WorkerRequest<Input>): Promise<WorkerReply<Output>> {
    try {
      if (request.type === 'run') {
        return { type: 'result', requestId: request.requestId, output: await run(request.input) };
      }
      if (request.setup.device === 'webgpu') await requireGraphicsProcessor();
      run = await load(request.setup);
      return { type: 'loaded' };
    } catch (error) {
      return { type: 'failure', message: errorMessage(error) };
    }
  }

  preferBundledRuntime();
  self.onmessage = async ({ data }: MessageEvent<WorkerRequest<Input>>) => self.postMessage(await answer(data));
}
