import { minuteMs, secondMs } from '@common/durations';
import { Timer } from '@main/shell/timing';
import type { AgentJournal } from './agentJournal';

/** A step that is under way at the limit gets this long to end by itself. */
const runtimeGraceMs = 30 * secondMs;

/** Counts the time that a spark works, which leaves out its waits for the user, against the limit of one run. */
export class WorkingClock {
  private readonly workingMsAtRunStart: number;
  private readonly runtimeTimer = new Timer();
  private workingSince: number | null = null;

  constructor(
    private readonly journal: AgentJournal,
    private readonly onOverdue: () => void,
  ) {
    this.workingMsAtRunStart = journal.record.workingMs;
  }

  /** Over all runs, with the stretch in progress. */
  get workingMs(): number {
    return this.journal.record.workingMs + (this.workingSince === null ? 0 : Date.now() - this.workingSince);
  }

  get remainingRuntimeMs(): number {
    return this.journal.record.maxRuntimeMinutes * minuteMs - (this.workingMs - this.workingMsAtRunStart);
  }

  enterWorking(): void {
    this.workingSince ??= Date.now();
    this.journal.updateRecord({ status: 'working', statusDetail: null, pendingQuestion: null });
    this.runtimeTimer.start(Math.max(0, this.remainingRuntimeMs) + runtimeGraceMs, this.onOverdue);
  }

  leaveWorking(): void {
    if (this.workingSince === null) return;
    const { workingMs } = this;
    this.workingSince = null;
    this.runtimeTimer.stop();
    this.journal.updateRecord({ workingMs });
  }
}
