import { type TextBlock, textBlock } from '@main/brain/messages';
import { beginsWithPlainNo } from './plainNo';

/** What passes from the user to one run: steering, and answers to its questions, which alone can be a yes. */
export class UserChannel {
  private pendingSteeringTexts: string[] = [];
  private answerWaiter: PromiseWithResolvers<string> | null = null;
  /** What the answers that the brain has yet to read come to. One no outweighs the rest. */
  private unreadVerdict: 'possible-yes' | 'no' | null = null;
  private canConfirm = false;

  constructor(resumingAnswer?: string) {
    if (resumingAnswer) this.answer(resumingAnswer);
  }

  get isWaitingForAnswer(): boolean {
    return this.answerWaiter !== null;
  }

  get hasSteering(): boolean {
    return this.pendingSteeringTexts.length > 0;
  }

  waitForAnswer(): Promise<string> {
    this.answerWaiter = Promise.withResolvers();
    return this.answerWaiter.promise;
  }

  answer(text: string): void {
    this.canConfirm = false;
    if (this.unreadVerdict !== 'no') this.unreadVerdict = beginsWithPlainNo(text) ? 'no' : 'possible-yes';
    this.answerWaiter?.resolve(text);
    this.answerWaiter = null;
  }

  abandonQuestion(reason: Error): void {
    this.answerWaiter?.reject(reason);
    this.answerWaiter = null;
  }

  /** It never gives a yes, but it can take one back. */
  steer(text: string): void {
    if (beginsWithPlainNo(text)) {
      this.canConfirm = false;
      this.unreadVerdict &&= 'no';
    }
    this.pendingSteeringTexts.push(text);
  }

  takeSteering(): TextBlock[] {
    return this.pendingSteeringTexts
      .splice(0)
      .map((text) => textBlock(`message from the user while you work: ${text}`));
  }

  /**
   * An answer counts only for the response to the request that shows it to the brain. A command that was written
   * before, beside the question, cannot be following from it, and one written later may be about anything.
   */
  noteRequestSent(): void {
    this.canConfirm = this.unreadVerdict === 'possible-yes';
    this.unreadVerdict = null;
  }

  takeConfirmation(): boolean {
    const { canConfirm } = this;
    this.canConfirm = false;
    return canConfirm;
  }
}
