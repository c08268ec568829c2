import { EventEmitter } from 'node:events';
import { minuteMs, secondMs } from '@common/durations';
import type { ConsentRequest, ConsentScope } from '@common/screen/consentRequest';
import { Timer } from '@main/shell/timing';
import { type ConsentDecision, type ConsentQuestion, TurnConsent } from './turnConsent';

const consentTimeoutMs = 30 * secondMs;
const outwardConsentTimeoutMs = minuteMs;

/** Asks the user, one card at a time, before Pavu acts on their computer or sends anything from it. */
export class ActionGate extends EventEmitter<{ consentChanged: [ConsentRequest | null] }> {
  private turn = this.openTurn();
  private nextConsentRequestId = 0;
  private pendingConsent: { requestId: number; answer(decision: ConsentDecision): void } | null = null;
  private readonly timeout = new Timer();

  constructor(public shouldAskBeforeActing: boolean) {
    super();
  }

  /** An action takes this once, when it starts, so that it keeps answering to its own turn after another has begun. */
  get currentTurn(): TurnConsent {
    return this.turn;
  }

  get hasPendingConsent(): boolean {
    return this.pendingConsent !== null;
  }

  beginTurn(): void {
    this.stopCurrentTurn();
    this.turn = this.openTurn();
  }

  stopCurrentTurn(): void {
    this.turn.cancel();
    this.settle('denied');
  }

  /** A click on a card that has since been answered or replaced is ignored. */
  respondToConsent(requestId: number, isAllowed: boolean, scope: ConsentScope = 'one'): void {
    if (this.pendingConsent?.requestId === requestId) this.settle(isAllowed ? scope : 'denied');
  }

  private openTurn(): TurnConsent {
    return new TurnConsent({
      shouldAskBeforeActing: () => this.shouldAskBeforeActing,
      ask: (question) => this.ask(question),
    });
  }

  private ask(question: ConsentQuestion): Promise<ConsentDecision> {
    this.settle('denied');
    const requestId = ++this.nextConsentRequestId;
    return new Promise((answer) => {
      this.pendingConsent = { requestId, answer };
      const timeoutMs = question.kind === 'act' ? consentTimeoutMs : outwardConsentTimeoutMs;
      this.timeout.start(timeoutMs, () => this.settle('denied'));
      this.emit('consentChanged', { requestId, ...question });
    });
  }

  /** The card goes first, so that it is never in the way of the action that it allowed. */
  private settle(decision: ConsentDecision): void {
    const pending = this.pendingConsent;
    if (!pending) return;
    this.timeout.stop();
    this.pendingConsent = null;
    this.emit('consentChanged', null);
    pending.answer(decision);
  }
}
