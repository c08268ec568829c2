import { type TextBlock, textBlock } from '@main/brain/messages';

/** What passes from the user to one run: answers to its questions, steering, and with either of them a possible yes. */
export class UserChannel {
  private pendingSteeringTexts: string[] = [];
  private answerWaiter: PromiseWithResolvers<string> | null = null;
  private canConfirm = false;

  /** `hasUnreadWords`: the run was resumed by an answer or a message. */
  constructor(private hasUnreadWords: boolean) {}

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
    this.hasUnreadWords = true;
    this.answerWaiter?.resolve(text);
    this.answerWaiter = null;
  }

  abandonQuestion(reason: Error): void {
    this.answerWaiter?.reject(reason);
    this.answerWaiter = null;
  }

  steer(text: string): void {
    this.pendingSteeringTexts.push(text);
  }

  takeSteering(): TextBlock[] {
    this.hasUnreadWords ||= this.hasSteering;
    return this.pendingSteeringTexts
      .splice(0)
      .map((text) => textBlock(`message from the user while you work: ${text}`));
  }

  /**
   * Words count as a yes only from the request that shows them to the brain. A command that was written before, such
   * as one in the same response as the question, cannot be following from them: the answer may have been no.
   */
  noteRequestSent(): void {
    this.canConfirm ||= this.hasUnreadWords;
    this.hasUnreadWords = false;
  }

  takeConfirmation(): boolean {
    const { canConfirm } = this;
    this.canConfirm = false;
    return canConfirm;
  }
}
