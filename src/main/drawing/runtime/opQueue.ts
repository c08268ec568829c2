import { type DrawingOp, maximumNotesPerBeat, type RequestedPart, sizeLimitNote } from '../protocol';

/** Mark, paper, paper item, scene, model part, follow-ups. */
type IdTag = 'k' | 'p' | 'i' | 's' | 'm' | 'f';

/** What the running beat has asked for, and what the brain should hear about it. */
export class OpQueue {
  /** Of the whole turn. */
  readonly made: Extract<DrawingOp, { op: 'part' | 'paperItem' }>[] = [];
  readonly erased = new Set<string>();
  private ops: DrawingOp[] = [];
  private notes: string[] = [];
  private readonly queuedParts = new Map<string, RequestedPart>();
  private total = 0;
  private counter = 0;

  constructor(
    private readonly prefix: string,
    private readonly maxOps: number,
  ) {}

  newId(tag: IdTag): string {
    return `${this.prefix}${tag}${++this.counter}`;
  }

  /** False when the turn's budget is spent. */
  emit(op: DrawingOp): boolean {
    if (this.total >= this.maxOps) {
      this.note(sizeLimitNote);
      return false;
    }
    this.total++;
    this.ops.push(op);
    if (op.op === 'part' || op.op === 'paperItem') this.made.push(op);
    if (op.op === 'erase') this.erased.add(op.target);
    if (op.op === 'part') this.queuedParts.set(op.id, op.part);
    return true;
  }

  note(text: string): void {
    if (this.notes.length < maximumNotesPerBeat && !this.notes.includes(text)) this.notes.push(text);
  }

  /** A part made in this beat. Nobody has seen it yet, so it is changed in place rather than by an op. */
  queuedPart(id: string): RequestedPart | undefined {
    return this.queuedParts.get(id);
  }

  take(): { ops: DrawingOp[]; notes: string[] } {
    const { ops, notes } = this;
    this.ops = [];
    this.notes = [];
    this.queuedParts.clear();
    return { ops, notes };
  }
}
