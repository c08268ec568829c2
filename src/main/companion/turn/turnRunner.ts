/*
 * Takes a question or a spark update from request to report. runUserTurn finds a model client,
 * begin makes the turn current, askBrain gathers the context and streams the answer to the speaker
 * or the whisper reply, and one of three conclusions settles the outcome before end reports it.
 * Stopping works through the abort signal of the turn. Each turn writes to its own record, so a
 * replaced one can still finish its bookkeeping, while currentTurn decides which turn may reset
 * the shared state.
 */
import { EventEmitter } from 'node:events';
import { errorMessage, isAbortError } from '@common/errors';
import { spokenWordsOf } from '@common/voice/voiceMarkup';
import { BrainError, spokenMessageFor } from '@main/brain/brainErrors';
import type { ModelClient } from '@main/brain/modelClient';
import { emptyTurnStats } from '@main/brain/turn/turnStats';
import { analytics } from '@main/shell/analytics/analytics';
import { rememberSpokenText } from '@main/voice/recognition/spokenLanguages';
import { isWhisperOn } from '../availability';
import type { CompanionParts } from '../companionParts';
import { buildTurnReport, turnCompletedProperties } from '../reports/turnReport';
import { newTurnId, type TurnRecord, type TurnRequest, type TurnTrigger } from './turnRecord';

/**
 * Turns that begin with speech, as the latency tracer is told. The type allows undefined so that
 * the missing trigger of an update can be looked up; it is not in the list and gives false.
 */
const spokenTriggers: (TurnTrigger | undefined)[] = ['push_to_talk', 'open_conversation', 'nudge'];

interface TurnEvents {
  /** The brain finished, and nobody stopped it. */
  answered: [turn: TurnRecord, hasSpoken: boolean];
  toolUsed: [];
}

/** Runs the turns with the brain, one at a time. A turn touches what is shared only while it is the current one. */
export class TurnRunner extends EventEmitter<TurnEvents> {
  /**
   * Starts at the time of construction, so that there is a value before the first turn. Stopped
   * and failed turns move it on as well.
   */
  lastTurnFinishedAt = Date.now();
  private currentTurn: TurnRecord | null = null;
  private isActing = false;
  private lastReply = '';

  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'agent'
      | 'actionGate'
      | 'speechOutput'
      | 'overlayWindowManager'
      | 'latencyTracer'
      | 'turnReporter'
      | 'account'
      | 'brainSettings'
      | 'activity'
      | 'earlyTurn'
      | 'turnContext'
      | 'screenContext'
      | 'speaker'
      | 'interruptions'
      | 'windDown'
      | 'showSettings'
    >,
  ) {
    super();
  }

  get isRunning(): boolean {
    return this.currentTurn !== null;
  }

  get isActingNow(): boolean {
    return this.isActing;
  }

  get hasActedThisTurn(): boolean {
    return this.currentTurn?.hasActed ?? false;
  }

  /** What "say that again" repeats. */
  get lastReplyText(): string {
    return this.lastReply;
  }

  /** Gives whether Pavu said anything. Never fails: what goes wrong is said, or written into the whisper reply. */
  async runUserTurn(userText: string, request: TurnRequest): Promise<boolean> {
    // Without a client no turn begins, so nothing is stopped, recorded or reported.
    const client = request.kind === 'user' ? this.brainForUser(request) : this.brainForUpdate();
    if (!client) return false;
    const turn = this.begin(userText, request, client);
    try {
      await this.askBrain(turn);
      return this.conclude(turn);
    } catch (error) {
      // The signal is checked first, because a stopped turn may fail with any kind of error.
      // Whatever is thrown after a stop counts as the stop and brings no apology.
      if (turn.abortController.signal.aborted || isAbortError(error)) return this.concludeStopped(turn);
      this.concludeFailed(turn, error);
      return false;
    } finally {
      this.end(turn);
    }
  }

  abortCurrentTurn(): void {
    const turn = this.currentTurn;
    // Cleared before the abort, so that whatever reacts to the signal finds no turn running, and
    // end() later leaves the shared state alone.
    this.currentTurn = null;
    turn?.abortController.abort();
  }

  setActing(isActing: boolean): void {
    const { screenContext, overlayWindowManager, activity } = this.parts;
    // A screenshot from before an action, or from the middle of one, would have the next turn click on what is gone.
    if (isActing || this.isActing) screenContext.forgetEarlyScreenCapture();
    // A tool that outlives its stopped turn has nobody to turn this off again.
    const actingTurn = isActing ? this.currentTurn : null;
    // A call with true but no current turn is treated like one with false: the flag stays off and
    // synthetic input is ended.
    this.isActing = actingTurn !== null;
    if (actingTurn) actingTurn.hasActed = true;
    else overlayWindowManager.endSyntheticInput();
    activity.recomputeVoiceState();
  }

  recordToolUse(summary: string): void {
    this.currentTurn?.toolsUsedThisTurn.push(summary);
    this.emit('toolUsed');
  }

  forgetLastReply(): void {
    this.lastReply = '';
  }

  /** Null when there is none, of which the user has then been told. */
  private brainForUser({ whisper }: TurnRequest): ModelClient | null {
    const { account, brainSettings, speaker } = this.parts;
    const client = brainSettings.buildActiveModelClient();
    if (client) return client;
    if (whisper) {
      whisper.failReply(account.isSignedIn ? 'No brain is set up.' : 'Sign in first.');
    } else if (account.isSignedIn) {
      speaker.speakStandalone(brainSettings.unavailableHint);
      this.parts.showSettings();
    } else {
      account.showSignedOutHint();
    }
    return null;
  }

  /** News that nobody asked for interrupts neither a call nor an answer. */
  private brainForUpdate(): ModelClient | null {
    // Unlike brainForUser it tells the user nothing; the caller of runUserTurn only gets false.
    const { store, brainSettings } = this.parts;
    return this.isRunning || isWhisperOn(store.getState()) ? null : brainSettings.buildActiveModelClient();
  }

  private begin(userText: string, request: TurnRequest, client: ModelClient): TurnRecord {
    const { store, interruptions, latencyTracer, actionGate, windDown, speaker, activity } = this.parts;
    // This has to come before the new turn becomes the current one, or the new turn would be
    // stopped along with the old.
    if (this.isRunning) interruptions.stopEverything('new-question');
    const turn: TurnRecord = {
      turnId: request.turnId ?? newTurnId(),
      userId: store.getState().account.userId,
      userText,
      request,
      client,
      abortController: new AbortController(),
      latency: latencyTracer.traceForTurn({ followsSpeech: spokenTriggers.includes(request.trigger) }),
      toolsUsedThisTurn: [],
      spokenText: '',
      hasActed: false,
      appName: null,
      stats: emptyTurnStats(),
      outcome: 'answered',
      failure: null,
    };
    this.currentTurn = turn;
    actionGate.beginTurn();
    windDown.cancelWindDownTimers();
    speaker.startNewCaption();
    activity.recomputeVoiceState();
    return turn;
  }

  private async askBrain(turn: TurnRecord): Promise<void> {
    const { turnContext, speechOutput, agent } = this.parts;
    const { turnId, client, latency } = turn;
    const { signal } = turn.abortController;
    const { input, options } = await turnContext.gather(turn);
    // The user may have stopped the turn while the context was being gathered. Without this check
    // it would still open an utterance and ask the brain.
    signal.throwIfAborted();
    latency.mark('contextReady');
    latency.setBrainLabel(client.brainId);
    if (!turn.request.whisper) speechOutput.beginUtterance();

    const onTextDelta = (text: string) => this.deliver(turn, text);
    const onLineEnd = turn.request.whisper ? undefined : () => speechOutput.endLine();
    const run = agent.runTurn(client, { ...input, turnId, signal, onTextDelta, onLineEnd }, options);
    // Taken while the run is going on, so that a turn that fails or is stopped has its figures
    // too, and before another turn can replace them on the agent. It needs runTurn to set them
    // before its first await.
    turn.stats = agent.lastTurnStats;
    await run;
    // A run may also end quietly after an abort; this sends it to concludeStopped instead of
    // conclude.
    signal.throwIfAborted();
  }

  private deliver(turn: TurnRecord, text: string): void {
    // Text that still arrives after a stop must reach neither the speaker, which may belong to the
    // next turn by now, nor the record.
    if (turn.abortController.signal.aborted) return;
    turn.latency.mark('firstWord');
    turn.spokenText += text;
    if (turn.request.whisper) turn.request.whisper.appendReplyText(text);
    else this.parts.speaker.speakMore(text);
  }

  private conclude(turn: TurnRecord): boolean {
    const { brainSettings, speechOutput, earlyTurn } = this.parts;
    const words = spokenWordsOf(turn.spokenText).trim();
    if (turn.request.whisper) turn.request.whisper.finishReply();
    else speechOutput.finishUtterance();
    brainSettings.setNotice(null);
    // The outcome starts as "answered", so only a turn with neither words nor tools has to be
    // changed. One that used a tool without a word stays answered.
    if (!words && turn.stats.tools.length === 0) turn.outcome = 'silent';
    // keepAnswer may run after runUserTurn has returned, as it waits for earlyTurn to call it.
    earlyTurn.onceHeard(() => this.keepAnswer(turn, words));
    return words !== '';
  }

  private keepAnswer(turn: TurnRecord, words: string): void {
    const { kind, whisper } = turn.request;
    // The account may have changed in the meantime. The reply of one user must not be repeated to
    // the next, so nothing is kept and no event is sent.
    if (turn.userId !== this.parts.store.getState().account.userId) return;
    // An update or a wordless answer leaves the earlier reply in place for "say that again".
    if (kind === 'user' && words) this.lastReply = words;
    if (kind === 'user' && !whisper) rememberSpokenText(turn.userText);
    this.emit('answered', turn, words !== '');
  }

  /** An update that was cut off has been heard in part, and is not brought up again. */
  private concludeStopped(turn: TurnRecord): boolean {
    turn.outcome = 'stopped';
    if (turn.request.whisper) turn.request.whisper.finishReply();
    else if (turn === this.currentTurn) this.parts.speechOutput.finishUtterance();
    return turn.request.kind === 'spark-update' && spokenWordsOf(turn.spokenText).trim() !== '';
  }

  private concludeFailed(turn: TurnRecord, error: unknown): void {
    const { speechOutput, brainSettings, speaker, earlyTurn } = this.parts;
    const brainError = error instanceof BrainError ? error : null;
    turn.outcome = 'failed';
    // A BrainError gives its problem, such as "busy", another error its name, such as "TypeError",
    // and a thrown value that is no Error gives "unknown".
    turn.failure = brainError?.problem ?? (error instanceof Error ? error.name : 'unknown');
    console.warn(`⚠️ Turn failed (${turn.client.label}):`, errorMessage(error));
    analytics.trackResponseError(brainError?.problem ?? 'unknown');
    speaker.abandonCaption();
    // The rest of the broken answer is silenced before the apology below is spoken; the other way
    // round, the apology would be cut off.
    speechOutput.stop();
    earlyTurn.holdVoiceAgain();

    const { kind, whisper } = turn.request;
    if (whisper) {
      whisper.failReply(brainError?.spokenMessage ?? "couldn't reach my brain just now.");
    } else if (kind === 'user') {
      if (brainError?.panelNotice) brainSettings.setNotice(brainError.panelNotice);
      // Replaces what had been streamed, so that the report made in end() holds the apology. An
      // update that fails stays silent.
      turn.spokenText = spokenMessageFor(error);
      speaker.speakStandalone(turn.spokenText);
    }
  }

  private end(turn: TurnRecord): void {
    const { turnReporter, speechOutput, windDown } = this.parts;
    this.lastTurnFinishedAt = Date.now();
    if (turn.request.kind === 'user') {
      // Reported before the check below, so that stopped and replaced turns are counted too.
      // Updates are not reported.
      turnReporter.record(buildTurnReport(turn, speechOutput), turn.userId);
      analytics.trackTurnCompleted(turnCompletedProperties(turn, turn.request.trigger));
    }
    // A stopped or replaced turn ends here: the acting flag and the wind-down belong to whatever
    // came after it.
    if (turn !== this.currentTurn) return;
    this.currentTurn = null;
    this.setActing(false);
    windDown.scheduleWindDown();
  }
}
