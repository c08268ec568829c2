/** Work of which one run is under way at a time: whoever asks meanwhile shares that run's outcome. */
export class SingleFlight<Result = void> {
  private flight: Promise<Result> | null = null;

  /** The run that is under way, if there is one. */
  get current(): Promise<Result> | null {
    return this.flight;
  }

  run(work: () => Promise<Result>): Promise<Result> {
    if (this.flight) return this.flight;
    const flight = work().finally(() => {
      if (this.flight === flight) this.flight = null;
    });
    this.flight = flight;
    return flight;
  }

  /** The run goes on, but the next caller starts one of its own. */
  abandon(): void {
    this.flight = null;
  }
}
