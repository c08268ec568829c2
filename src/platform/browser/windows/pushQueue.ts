import { isDeepStrictEqual } from 'node:util';
import { operations } from '@bridge/operations';
import { isRecord } from '@common/json';
import type { Push } from '../pageProtocol';

const maximumWaitingStates = 10;

const isState = ({ channel }: Push) => channel === operations.onCompanionState.channel;

/** What is on its way to one loaded page. Chromium's debugging pipe is slow, so a state travels as what changed in it. */
export class PushQueue {
  private readonly waiting: Push[] = [];
  private sentState: Record<string, unknown> | null = null;
  private isFlushing = false;

  constructor(private readonly deliver: (pushes: Push[]) => Promise<void>) {}

  add(push: Push): void {
    // Each state is whole, so a page that lags can skip some. Otherwise its backlog would grow until memory runs out.
    const isLagging = isState(push) && this.waiting.filter(isState).length >= maximumWaitingStates;
    if (isLagging) this.waiting.splice(this.waiting.findLastIndex(isState), 1);
    this.waiting.push(push);
    if (!this.isFlushing) void this.flush();
  }

  /** One batch at a time, which keeps the pushes in order. */
  private async flush(): Promise<void> {
    this.isFlushing = true;
    while (this.waiting.length > 0) await this.deliver(this.waiting.splice(0).map((push) => this.shortened(push)));
    this.isFlushing = false;
  }

  private shortened(push: Push): Push {
    const [state] = push.values;
    if (!isState(push) || !isRecord(state)) return push;
    const before = this.sentState;
    this.sentState = state;
    if (!before) return { ...push, state: 'whole' };
    const changes = Object.entries(state).filter(([name, value]) => !isDeepStrictEqual(value, before[name]));
    return { ...push, state: 'changes', values: [Object.fromEntries(changes)] };
  }
}
