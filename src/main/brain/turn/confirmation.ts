import { EventEmitter, once } from 'node:events';

/** What a turn that began on half a request still needs: the word that there was no more to it. It may never come. */
export class Confirmation {
  private readonly events = new EventEmitter<{ given: [] }>();
  private hasCome = false;

  get isGiven(): boolean {
    return this.hasCome;
  }

  give(): void {
    this.hasCome = true;
    this.events.emit('given');
  }

  /** Fails when the turn is stopped, be it in the very moment that it was confirmed. */
  async waitUntilGiven(signal: AbortSignal): Promise<void> {
    if (!this.hasCome) await once(this.events, 'given', { signal });
    signal.throwIfAborted();
  }
}
