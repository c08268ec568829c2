import { errorMessage } from '@common/errors';
import { type DrawingRuntimeInit, type KeptHandle, sizeLimitNote } from '../protocol';
import { refusalOf } from './beatCode';
import { Deadline } from './deadline';
import { type Drained, nothingDrained } from './drained';
import { ProgramContext, tookTooLong } from './programContext';
import { EngineLostError } from './scriptEngine';

export interface SandboxResult extends Drained {
  /** Why the beat stopped early or did not run, in words for the brain. */
  error: string | null;
}

/**
 * Runs the beats of one turn where they can reach nothing of the app. Only the constructor throws.
 * When a beat wrecks its engine the turn goes on in a new one: variables are lost, kept names are not.
 */
export class DrawingSandbox {
  private context: ProgramContext | null;
  private kept: Record<string, KeptHandle>;
  private opsLeft: number;
  private restartCount = 0;

  constructor(private readonly init: DrawingRuntimeInit) {
    this.context = new ProgramContext(init);
    this.kept = init.kept;
    this.opsLeft = init.maxOps;
  }

  /** `timeLeftMs` brings the beat's deadline forward. */
  run(code: string, timeLeftMs?: number): SandboxResult {
    const refusal = refusalOf(code);
    if (refusal || !code.trim()) return { ...nothingDrained(), error: refusal };

    const deadline = new Deadline(timeLeftMs);
    try {
      this.context ??= this.restart();
      const error = this.context.run(code, deadline);
      this.context.keepNamedHandles(code, deadline);
      const drained = this.context.drain(deadline);
      if (this.context.hasUnfinishedWork) this.context = null;
      return { ...this.account(drained), error };
    } catch (failure) {
      this.context = null;
      return { ...nothingDrained(), error: describeFailure(failure) };
    }
  }

  private restart(): ProgramContext {
    // The new runtime counts from 1 again, so its ids need a prefix of their own within the turn's.
    const prefix = `${this.init.prefix}${++this.restartCount}.`;
    return new ProgramContext({ ...this.init, prefix, kept: this.kept, maxOps: this.opsLeft });
  }

  /** The runtime keeps to the budget by itself, unless the drain was forged. */
  private account({ ops, notes, kept }: Drained): Drained {
    const allowed = ops.slice(0, this.opsLeft);
    this.opsLeft -= allowed.length;
    this.kept = { ...this.kept, ...kept };
    return { ops: allowed, notes: allowed.length < ops.length ? [...notes, sizeLimitNote] : notes, kept };
  }
}

function describeFailure(failure: unknown): string {
  if (!(failure instanceof EngineLostError)) return errorMessage(failure);
  return failure.isTimeout ? tookTooLong : 'it nested too deeply or used too much memory';
}
