import { minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { countOf } from '@common/text';
import { Timer } from '@main/shell/timing';
import type { SparkBriefing } from '../manager/agentReader';
import { buildDeliveryInstruction, type DeliveryItem } from './deliveryInstruction';

const checkIntervalMs = 700;
const coalesceWindowMs = 1500;
const quietBeforeSpeakingMs = 1800;
const maximumWaitMs = 25 * minuteMs;
const maximumAttempts = 3;

interface SparkAnnouncement {
  agentId: string;
  kind: DeliveryItem['kind'];
  /** As it stood when it was announced. */
  question: string | null;
  announcedAt: number;
  /** Failed deliveries so far. */
  attempts: number;
}

type DueItem = SparkAnnouncement & { briefing: SparkBriefing };

export interface SparkDeliverySchedulerHost {
  isSpeakingEnabled(): boolean;
  isNaturalPause(): Promise<boolean>;
  msSinceLastActivity(): number;
  getBriefing(agentId: string): SparkBriefing | null;
  playChime(): void;
  /** Runs a turn that the cloud counts with the spark of this id. Gives whether anything was said. */
  speak(instruction: string, agentId: string): Promise<boolean>;
  markHeard(agentIds: string[]): void;
  /** Gives whether the result card is up. */
  showResult(agentId: string): Promise<boolean>;
}

/** Has Pavu tell of finished and asking sparks at the next natural pause, those that came together in one turn. */
export class SparkDeliveryScheduler {
  private readonly queue = new Map<string, SparkAnnouncement>();
  private readonly tickTimer = new Timer();
  private isDelivering = false;

  constructor(private readonly host: SparkDeliverySchedulerHost) {}

  announce(agentId: string, kind: DeliveryItem['kind']): void {
    const question = this.host.getBriefing(agentId)?.question ?? null;
    this.queue.set(agentId, { agentId, kind, question, announcedAt: Date.now(), attempts: 0 });
    if (!this.tickTimer.isRunning) this.tickTimer.repeat(checkIntervalMs, () => void this.tick());
  }

  forget(agentId: string): void {
    this.queue.delete(agentId);
  }

  stop(): void {
    this.tickTimer.stop();
    this.queue.clear();
  }

  private get isStopped(): boolean {
    return !this.tickTimer.isRunning;
  }

  private async tick(): Promise<void> {
    if (this.isDelivering) return;
    this.dropExpired();
    if (this.queue.size === 0) return this.stop();
    if ([...this.queue.values()].some(({ announcedAt }) => Date.now() - announcedAt < coalesceWindowMs)) return;
    if (!this.host.isSpeakingEnabled()) return this.stop();
    if (this.host.msSinceLastActivity() < quietBeforeSpeakingMs) return;

    this.isDelivering = true;
    try {
      if (await this.host.isNaturalPause()) await this.deliver(this.takeWhatStillMatters());
    } finally {
      this.isDelivering = false;
    }
  }

  /** Before a pause is looked for, which asks the system for the front app: a call can last for hours. */
  private dropExpired(): void {
    for (const { agentId, announcedAt, attempts } of this.queue.values()) {
      if (Date.now() - announcedAt > maximumWaitMs || attempts >= maximumAttempts) this.forget(agentId);
    }
  }

  private takeWhatStillMatters(): DueItem[] {
    const due = [...this.queue.values()].flatMap((announcement) => {
      const briefing = this.host.getBriefing(announcement.agentId);
      return briefing && stillMatters(announcement, briefing) ? { ...announcement, briefing } : [];
    });
    this.queue.clear();
    return due;
  }

  private async deliver(due: DueItem[]): Promise<void> {
    const [first] = due;
    if (!first) return;
    const items = await Promise.all(
      due.map(async (item) => ({
        ...item,
        isOnScreen: item.kind === 'done' && (await this.host.showResult(item.agentId).catch(countAsFailed)),
      })),
    );
    if (this.isStopped) return;

    const finishedIds = due.filter(({ kind }) => kind === 'done').map(({ agentId }) => agentId);
    if (due.some(({ kind, attempts }) => kind === 'done' && attempts === 0)) this.host.playChime();
    console.log(`✨ Telling the user about ${countOf(due.length, 'spark update')}`);
    if (await this.host.speak(buildDeliveryInstruction(items), first.agentId).catch(countAsFailed)) {
      this.host.markHeard(finishedIds.filter((agentId) => this.isStillThatResult(agentId)));
    } else if (!this.isStopped) {
      this.retryLater(due);
    }
  }

  /** A spark that was given more to do meanwhile has a new result coming, which is yet to be heard. */
  private isStillThatResult(agentId: string): boolean {
    return this.host.getBriefing(agentId)?.status === 'done' && !this.queue.has(agentId);
  }

  private retryLater(due: DueItem[]): void {
    for (const { briefing: _, ...announcement } of due) {
      const { agentId, attempts } = announcement;
      if (!this.queue.has(agentId)) this.queue.set(agentId, { ...announcement, attempts: attempts + 1 });
    }
  }
}

function stillMatters({ kind, question }: SparkAnnouncement, briefing: SparkBriefing): boolean {
  return kind === 'done'
    ? briefing.status === 'done' && briefing.heardAt === null
    : briefing.status === 'needs_you' && briefing.question === question;
}

function countAsFailed(error: unknown): false {
  console.warn('⚠️ A spark update could not be delivered:', errorMessage(error));
  return false;
}
