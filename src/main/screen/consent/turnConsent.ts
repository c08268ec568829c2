import type { ConsentRequest, ConsentScope, OutwardDetails } from '@common/screen/consentRequest';

export type ConsentQuestion = Omit<ConsentRequest, 'requestId'>;
export type ConsentDecision = ConsentScope | 'denied';

const stoppedMessage = 'The user stopped Pavu. Do not take any more actions; briefly acknowledge and stop.';
const actingDeclinedMessage =
  "The user declined to let Pavu act. Do not take any actions; tell them you won't, briefly.";
const sendDeclinedMessage =
  "The user didn't allow this, so nothing was sent or changed. Don't retry it; briefly say you left it, and offer a draft instead if that helps.";

/** Its message is written for the brain, which reads it as the tool's result. */
export class UserStoppedPavuError extends Error {
  override readonly name = 'UserStoppedPavuError';

  constructor(message = stoppedMessage) {
    super(message);
  }
}

interface Asker {
  shouldAskBeforeActing(): boolean;
  ask(question: ConsentQuestion): Promise<ConsentDecision>;
}

interface OutwardAction {
  summary: string;
  details?: OutwardDetails;
  /** Everything that goes out, where the card shows only part of it. */
  content?: unknown;
}

/** Leave for one outward action. It is used up unless it is handed back. */
export interface Allowance {
  /** For an action that is known to have changed nothing: the same one may then be tried again without a card. */
  keepForRetry(): void;
  /** A card was up, and the screen may have changed behind it. */
  wasAsked: boolean;
}

/** What the user has allowed in one turn. A turn that is stopped stays stopped. */
export class TurnConsent {
  private isStoppedForCurrentTurn = false;
  private wasCancelled = false;
  private hasConsentForCurrentTurn = false;
  private hasOutwardConsentForCurrentTurn = false;
  private readonly allowedOutwardKeys = new Set<string>();

  constructor(private readonly asker: Asker) {}

  /** By Escape or a new question. A no to acting stops only the actions: that turn may still point. */
  get isCancelled(): boolean {
    return this.wasCancelled;
  }

  cancel(): void {
    this.wasCancelled = true;
    this.isStoppedForCurrentTurn = true;
  }

  throwIfStopped(): void {
    if (this.isStoppedForCurrentTurn) throw new UserStoppedPavuError();
  }

  /** One yes covers every action of the turn, and one no ends them all. */
  async authorize(summary: string): Promise<void> {
    this.throwIfStopped();
    if (this.hasConsentForCurrentTurn || !this.asker.shouldAskBeforeActing()) return;

    if ((await this.ask({ kind: 'act', summary })) === 'denied') {
      this.isStoppedForCurrentTurn = true;
      throw new UserStoppedPavuError(actingDeclinedMessage);
    }
    this.hasConsentForCurrentTurn = true;
  }

  /** A send cannot be taken back, so it is asked about whatever the setting says. */
  async confirmOutward({ summary, details, content }: OutwardAction): Promise<Allowance> {
    this.throwIfStopped();
    const key = JSON.stringify([summary, details?.to ?? '', details?.message ?? '', content]);
    const keepForRetry = () => void this.allowedOutwardKeys.add(key);
    if (this.hasOutwardConsentForCurrentTurn || this.allowedOutwardKeys.delete(key)) {
      return { keepForRetry, wasAsked: false };
    }

    const decision = await this.ask({ kind: 'outward', summary, ...(details && { details }) });
    if (decision === 'denied') throw new Error(sendDeclinedMessage);
    this.hasOutwardConsentForCurrentTurn ||= decision === 'turn';
    return { keepForRetry, wasAsked: true };
  }

  private async ask(question: ConsentQuestion): Promise<ConsentDecision> {
    const decision = await this.asker.ask(question);
    this.throwIfStopped();
    return decision;
  }
}
