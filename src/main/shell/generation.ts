/**
 * Tells work that outlasts a wait whether it is still wanted. The work takes `signal` when it starts and drops its
 * answer if that has aborted: a stop, another user or a newer request has come in between.
 */
export class Generation {
  private controller = new AbortController();

  get signal(): AbortSignal {
    return this.controller.signal;
  }

  /** Ends the work begun so far, and gives the signal for what begins from now on. */
  advance(): AbortSignal {
    const previous = this.controller;
    this.controller = new AbortController();
    previous.abort();
    return this.signal;
  }

  /** Ends the work begun so far, and any that is begun later. */
  end(): void {
    this.controller.abort();
  }
}
