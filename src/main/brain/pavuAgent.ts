import { minuteMs } from '@common/durations';
import { redactSecrets } from '@common/redactSecrets';
import { collapseWhitespace } from '@common/text';
import { environmentVariable } from '@main/shell/environment';
import type { ConversationMessage } from './messages';
import type { ModelClient } from './modelClient';
import { LeadIns } from './narration/fillerLines';
import { nicknameIn } from './narration/nicknameIn';
import { NicknameLimiter } from './narration/nicknameLimiter';
import type { ConnectedAppsSource, TurnToolkit } from './tools/turnToolkit';
import type { Confirmation } from './turn/confirmation';
import { finishTurn, interruptedTurn, keepRecentTurns } from './turn/conversation';
import { initialTierFor } from './turn/initialTier';
import { Turn } from './turn/turn';
import type { TurnInput, TurnOptions } from './turn/turnInput';
import { emptyTurnStats } from './turn/turnStats';

const conversationIdleResetMs = 30 * minuteMs;
const actionFollowUpWindowMs = minuteMs;

/** Runs spoken turns against a brain, and holds what carries over from one turn to the next. */
export class PavuAgent {
  /** Replaced as soon as `runTurn` is called: take it right then to keep one turn's figures past the next turn. */
  lastTurnStats = emptyTurnStats();
  private conversation: ConversationMessage[] = [];
  /** The one turn that may still add to the conversation. */
  private openTurn: Turn | null = null;
  /** The last turn was an early one. Unless it is confirmed, nobody heard it and the conversation goes back. */
  private earlyTurn: { confirmation: Confirmation; conversationBefore: ConversationMessage[] } | null = null;
  private lastTurnFinishedAt = 0;
  private previousTurnUsedNickname = false;
  private readonly leadIns = new LeadIns();
  private readonly isLeanQuestionPromptEnabled = environmentVariable('PAVU_LEAN_QUESTIONS') !== '0';

  constructor(
    private readonly toolkit: TurnToolkit,
    private readonly apps?: ConnectedAppsSource,
  ) {}

  /**
   * Speech leaves only through the input's `onTextDelta`. Fails with the brain's error, or with an `AbortError` once
   * the signal has fired. The next turn need not wait for an aborted one to unwind.
   */
  async runTurn(client: ModelClient, input: TurnInput, options: TurnOptions): Promise<{ fullText: string }> {
    if (this.openTurn) this.closeInterrupted(this.openTurn);
    const nicknameLimiter = this.nicknameLimiterFor(input);
    const turn = this.beginTurn(client, input, options, nicknameLimiter);
    try {
      const messages = await turn.run();
      if (turn === this.openTurn) this.previousTurnUsedNickname = nicknameLimiter?.usedThisTurn ?? false;
      this.close(turn, finishTurn(messages, turn.userText));
    } catch (error) {
      this.closeInterrupted(turn);
      throw input.signal.aborted ? new DOMException('Turn interrupted', 'AbortError') : error;
    }

    const fullText = turn.speech.spokenText.trim();
    // A whisper often repeats what was said on the call, which must stay out of the log.
    if (input.isSilent) console.log(`🤫 Pavu whispered ${fullText.length} characters`);
    else if (fullText) console.log(`💬 Pavu said: ${redactSecrets(collapseWhitespace(fullText))}`);
    return { fullText };
  }

  /** Forgets the conversation, and with it any turn that is still under way. */
  reset(): void {
    this.conversation = [];
    this.openTurn = null;
    this.earlyTurn = null;
  }

  private beginTurn(
    client: ModelClient,
    input: TurnInput,
    options: TurnOptions,
    nicknameLimiter: NicknameLimiter | null,
  ): Turn {
    const idleMs = Date.now() - this.lastTurnFinishedAt;
    if (this.earlyTurn?.confirmation.isGiven === false) this.conversation = this.earlyTurn.conversationBefore;
    if (idleMs > conversationIdleResetMs) this.conversation = [];
    const { confirmation } = input;
    this.earlyTurn = confirmation ? { confirmation, conversationBefore: this.conversation } : null;

    const previousTurnUsedSmartModel = this.lastTurnStats.usedSmartModel;
    const followsAction = previousTurnUsedSmartModel && idleMs < actionFollowUpWindowMs;
    const tier = options.forcedTier ?? initialTierFor(input.userText, followsAction);
    const startsLean = this.isLeanQuestionPromptEnabled && tier === 'fast' && !options.isLeanWhisper;
    if (startsLean) console.log('🪶 Lean request: a question, without the drawing api and the computer tools');

    this.lastTurnStats = emptyTurnStats();
    this.openTurn = new Turn({
      client,
      input,
      options,
      tier,
      startsLean,
      nicknameLimiter,
      providers: { toolkit: this.toolkit, apps: this.apps },
      history: this.conversation,
      stats: this.lastTurnStats,
      leadIns: this.leadIns,
    });
    return this.openTurn;
  }

  private nicknameLimiterFor(input: TurnInput): NicknameLimiter | null {
    const nickname = input.nickname ?? nicknameIn(input.memoryContext);
    return nickname && !input.isSilent ? new NicknameLimiter(nickname, !this.previousTurnUsedNickname) : null;
  }

  private closeInterrupted(turn: Turn): void {
    this.close(turn, interruptedTurn(turn.userText, turn.speech.spokenText));
  }

  private close(turn: Turn, messages: ConversationMessage[]): void {
    if (turn !== this.openTurn) return;
    this.openTurn = null;
    this.conversation = keepRecentTurns([...this.conversation, ...messages]);
    this.lastTurnFinishedAt = Date.now();
  }
}
