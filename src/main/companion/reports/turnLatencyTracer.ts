type Milestone = 'speechEnded' | 'keyUp' | 'transcriptReady' | 'contextReady' | 'firstWord' | 'firstAudio';

/** Each from the start of the turn's clock; a milestone that was never reached is left out. */
export interface LatencySnapshot {
  transcribeMs?: number;
  contextMs?: number;
  firstWordMs?: number;
  firstAudioMs?: number;
  totalMs: number;
}

/** Where one turn's wait went. The turn holds on to it, so a replaced turn still reports its own times. */
export class LatencyTrace {
  private readonly marks = new Map<Milestone, number>();
  private readonly startedAt = Date.now();
  private brainLabel = '';

  constructor(start: Milestone) {
    this.marks.set(start, this.startedAt);
  }

  /** Only the first time counts. */
  mark(milestone: Milestone): void {
    if (this.marks.has(milestone)) return;
    this.marks.set(milestone, Date.now());
    if (milestone === 'firstAudio') console.log(this.breakdown());
  }

  setBrainLabel(label: string): void {
    this.brainLabel = label;
  }

  snapshot(): LatencySnapshot {
    return {
      transcribeMs: this.elapsedUntil('transcriptReady'),
      contextMs: this.elapsedUntil('contextReady'),
      firstWordMs: this.elapsedUntil('firstWord'),
      firstAudioMs: this.elapsedUntil('firstAudio'),
      totalMs: Math.max(0, Date.now() - this.startedAt),
    };
  }

  private elapsedUntil(milestone: Milestone): number | undefined {
    const markedAt = this.marks.get(milestone);
    return markedAt === undefined ? undefined : Math.max(0, markedAt - this.startedAt);
  }

  private breakdown(): string {
    const stage = (from: Milestone, to: Milestone) => {
      const [start, end] = [this.marks.get(from), this.marks.get(to)];
      return start === undefined || end === undefined ? '–' : `${end - start}ms`;
    };
    const stages = [
      `transcribe ${stage('speechEnded', 'transcriptReady')}`,
      `context ${stage('transcriptReady', 'contextReady')}`,
      `brain first word ${stage('contextReady', 'firstWord')}${this.brainLabel && ` (${this.brainLabel})`}`,
      `voice ${stage('firstWord', 'firstAudio')}`,
    ];
    const early = this.marks.has('keyUp')
      ? ` (early turn: key up ${this.elapsedUntil('keyUp')}ms after the pause)`
      : '';
    return `⏱️ turn: ${stages.join(' → ')} = heard after ${this.elapsedUntil('firstAudio')}ms${early}`;
  }
}

/** Starts the clock when the user stops speaking, before there is a turn to hold it. */
export class TurnLatencyTracer {
  private trace: LatencyTrace | null = null;
  private isTaken = false;

  begin(): void {
    this.trace = new LatencyTrace('speechEnded');
    this.isTaken = false;
  }

  mark(milestone: Milestone): void {
    this.trace?.mark(milestone);
  }

  /** A turn that follows no speech is timed from its own start. */
  traceForTurn({ followsSpeech }: { followsSpeech: boolean }): LatencyTrace {
    if (!this.trace || this.isTaken || !followsSpeech) this.trace = new LatencyTrace('transcriptReady');
    this.isTaken = true;
    this.trace.mark('transcriptReady');
    return this.trace;
  }
}
