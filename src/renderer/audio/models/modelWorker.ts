import { dispatch } from '@common/handlers';
import type { ModelSetup, WorkerReply, WorkerRequest } from './modelContracts';

/**
 * One model in a worker of its own. On the CPU a model computes for seconds on end, which would starve playback and
 * capture. And after one failed load or run the runtime repeats that failure for every later call, whatever the
 * model, so the only way to try again, or to fall back to the CPU, is a new worker.
 */
export class ModelWorker<Input, Output> {
  private readonly loading = Promise.withResolvers<void>();
  private readonly runs = new Map<number, PromiseWithResolvers<Output>>();
  private lastRequestId = 0;
  private failure: Error | null = null;

  private constructor(private readonly worker: Worker) {
    worker.onerror = (event) => this.fail(event.message || "The model's worker could not start");
    worker.onmessage = ({ data }: MessageEvent<WorkerReply<Output>>) =>
      dispatch<WorkerReply<Output>, void>(
        {
          loaded: () => this.loading.resolve(),
          result: ({ requestId, output }) => this.runs.get(requestId)?.resolve(output),
          failure: ({ message }) => this.fail(message),
        },
        data,
      );
  }

  static async load<Input, Output>(worker: Worker, setup: ModelSetup): Promise<ModelWorker<Input, Output>> {
    const model = new ModelWorker<Input, Output>(worker);
    model.post({ type: 'load', setup });
    await model.loading.promise;
    return model;
  }

  get hasFailed(): boolean {
    return this.failure !== null;
  }

  run(input: Input): Promise<Output> {
    if (this.failure) return Promise.reject(this.failure);
    const requestId = ++this.lastRequestId;
    const run = Promise.withResolvers<Output>();
    this.runs.set(requestId, run);
    this.post({ type: 'run', requestId, input });
    return run.promise.finally(() => this.runs.delete(requestId));
  }

  private post(request: WorkerRequest<Input>): void {
    this.worker.postMessage(request);
  }

  private fail(message: string): void {
    this.failure = new Error(message);
    this.worker.terminate();
    for (const waiting of [this.loading, ...this.runs.values()]) waiting.reject(this.failure);
  }
}
