/*
 * Runs one user turn as a loop of rounds. A round streams the brain's reply and adds it to the
 * turn's messages; if the reply asks for tools, they run in order and their results go into the
 * next request. Speech and drawing are fed while the reply streams, so the user may hear and see
 * parts of it before its tool calls are handled. The request can go from lean to full and the tier
 * from fast to smart, but neither goes back within a turn. A stop through the abort signal makes
 * run throw.
 */
import { countWords } from '@common/text';
import { noAnswerError } from '../brainErrors';
import {
  type ContentBlock,
  type ConversationMessage,
  replyMessage,
  silenceText,
  type ToolUseBlock,
  textBlock,
  textMessage,
  textOf,
  toolUsesOf,
} from '../messages';
import type { BrainResponse, BrainTier, ModelClient } from '../modelClient';
import { type LeadIns, startProgressLines } from '../narration/fillerLines';
import type { NicknameLimiter } from '../narration/nicknameLimiter';
import { RoundDrawing } from '../narration/roundDrawing';
import { RoundNarration } from '../narration/roundNarration';
import { TurnSpeech } from '../narration/turnSpeech';
import { isActingTool } from '../tools/pavuTools';
import { runPavuTool } from '../tools/runPavuTool';
import {
  harmlessTools,
  inquiringTools,
  lookingTools,
  quietAfterSpeakingTools,
  recordingTools,
  steppedTools,
} from '../tools/toolGroups';
import { type ToolResult, toolError, toolResultBlock } from '../tools/toolResult';
import type { ToolProviders } from '../tools/turnToolkit';
import { dropThinking, keepOnlyLatestScreenshots } from './conversation';
import { buildOpeningMessage } from './openingMessage';
import { answerLoadRequest, describeLoadRequest, isLoadRequest } from './toolLoading';
import type { TurnInput, TurnOptions } from './turnInput';
import { buildLeanTurnRequest, buildTurnRequest, type TurnRequest } from './turnRequest';
import { countResponse, countToolCall, describeResponse, describeUpcomingCall, type TurnStats } from './turnStats';

/**
 * Lean rounds and the retry count too. The twentieth round still runs its tools before the limit
 * line is spoken.
 */
const maximumIterationsPerTurn = 20;
const maximumTokensPerRequest = 10_000;
/** More words than these before the first tools were an answer already. */
const maximumLeadInWords = 10;

const shorterPleaseNote =
  '(that got cut off by length. do it again shorter: at most six beats, one short sentence each, and lean on the kits and layout helpers.)';
const tooLateToClearNote =
  'Nothing was erased: your new drawing is already up, and would have gone too. To replace a drawing, begin the program with startOver().';
const refusalLine = "sorry, i can't help with that one.";
const roundLimitLine = "i'll stop there for now. tell me if you want me to keep going.";

type TurnSetup = {
  client: ModelClient;
  input: TurnInput;
  options: TurnOptions;
  providers: ToolProviders;
  /** The earlier turns, which this one only reads. */
  history: readonly ConversationMessage[];
  tier: BrainTier;
  startsLean: boolean;
  /**
   * Written during the turn and read back by leadInto and hasOnlyInquired, so it must start
   * without another turn's calls.
   */
  stats: TurnStats;
  nicknameLimiter: NicknameLimiter | null;
  leadIns: LeadIns;
};

type Round = {
  response: BrainResponse;
  toolUses: ToolUseBlock[];
  /**
   * False for a reply cut off by length even if it holds tool calls, so half-written calls are not
   * run as tools.
   */
  wantsTools: boolean;
  /** Calls of a lean round that only ask for the full request, and do not run. */
  loadRequests: ToolUseBlock[];
  /**
   * Empty in a lean round, where a draw call is a load request instead.
   */
  drawCalls: ToolUseBlock[];
  narration: RoundNarration;
  drawing: RoundDrawing;
};

/** One turn's rounds with the brain. All that belongs to the turn lives here, so a late one can disturb no other. */
export class Turn {
  readonly speech: TurnSpeech;
  /**
   * This turn's messages alone; streamRound puts the history in front for each request.
   */
  private messages: ConversationMessage[];
  private readonly fullRequest: TurnRequest;
  private request: TurnRequest;
  private tier: BrainTier;
  /**
   * Set when an acting call comes up, before it runs, so progress lines can already be spoken
   * while it works.
   */
  private hasActed = false;
  private hasLooked = false;
  private hasRetried = false;
  /** The unspoken words of the last round, if all it did was point. */
  private possibleAnswer = '';

  constructor(private readonly setup: TurnSetup) {
    const { input, options, providers } = setup;
    this.speech = new TurnSpeech(input, input.signal, setup.nicknameLimiter);
    this.messages = [buildOpeningMessage(input)];
    this.fullRequest = buildTurnRequest(options, providers.apps);
    this.request = setup.startsLean ? buildLeanTurnRequest(options, providers.apps) : this.fullRequest;
    this.tier = setup.tier;
    setup.stats.usedSmartModel = setup.tier === 'smart';
  }

  get userText(): string {
    return this.setup.input.userText;
  }

  /** Answers the turn's own messages, from the user's to the brain's last. */
  async run(): Promise<ConversationMessage[]> {
    const { input, providers } = this.setup;
    // A function rather than a value, so that a later action, a stop or a consent card is seen at
    // the time of asking.
    const isWorking = () => this.hasActed && !input.signal.aborted && !providers.toolkit.isWaitingForUser;
    const ticker = input.isSilent ? null : startProgressLines(this.speech, isWorking);
    try {
      await this.runRounds();
      // A stop may come after the last check inside the rounds. Without this one, the rest of the
      // speech would still be flushed.
      input.signal.throwIfAborted();
      this.speech.flushSpeech();
      return this.messages;
    } finally {
      ticker?.stop();
    }
  }

  private async runRounds(): Promise<void> {
    for (let index = 0; index < maximumIterationsPerTurn; index++) {
      const round = await this.streamRound(index);
      this.record(round);
      // Comes after record, so that dropThinking also covers the reply just added. One switch
      // serves all load requests of the round; runTools still answers each of them.
      if (round.loadRequests[0]) this.loadFullRequest(round.loadRequests[0]);

      // Must be tested before wantsTools, which is false for a reply that hit the token limit: the
      // turn would end there instead of trying again.
      if (this.deservesRetry(round)) {
        this.hasRetried = true;
        console.warn('⚠️ The reply ran out of room mid-tool-call; asking for a shorter one');
        this.messages.push(textMessage('user', shorterPleaseNote));
      } else if (!round.wantsTools) {
        // With tools wanted, runTool finishes the draw calls one by one. This path doesn't get
        // there, so they are finished here.
        round.drawing.finishAll(round.drawCalls);
        // A brain that answered as it pointed may have nothing to add.
        if (!round.narration.hasAnswered && round.drawing.linesSaidThisRound === 0) {
          // After get_tasks and then silence the user has learnt nothing, which is an error. After
          // point_at and then silence, the words held back beside the pointing may be the answer,
          // and they are spoken now.
          if (this.hasOnlyInquired(round)) throw noAnswerError();
          this.speech.emitText(this.possibleAnswer);
        }
        return;
      } else if (this.hasSaidItAll(round, await this.runTools(round))) {
        // The last message holds tool results under the user role. This closes the turn with an
        // assistant message, as no further reply is requested.
        this.messages.push(textMessage('assistant', silenceText));
        return;
      }
    }
    console.warn(`⚠️ Stopped after ${maximumIterationsPerTurn} brain rounds`);
    this.speech.separate();
    this.speech.emitText(roundLimitLine);
    this.messages.push(textMessage('assistant', roundLimitLine));
  }

  private async streamRound(roundIndex: number): Promise<Round> {
    const { client, history, providers } = this.setup;
    const { turnId, signal } = this.setup.input;
    // Read once, so the whole round, its callbacks included, goes by the request that was sent.
    const { system, tools, isLean } = this.request;
    const isDrawCall = (name: string) => !isLean && steppedTools.has(name);
    signal.throwIfAborted();
    this.speech.separate();

    const narration = new RoundNarration(this.speech, {
      isHoldingNarration: this.hasActed || this.hasLooked,
      canDrawingFollow: tools.length > 0,
    });
    const drawing = new RoundDrawing(providers.toolkit, this.speech, narration, { turnId, roundIndex, signal });
    const response = await client.streamMessage({
      system,
      tools,
      messages: [...history, ...this.messages],
      maxTokens: maximumTokensPerRequest,
      tier: this.tier,
      turnId,
      signal,
      onTextDelta: (delta) => narration.onTextDelta(delta),
      onToolInputDelta: (name, partialJSON) => {
        if (!isDrawCall(name) || signal.aborted) return;
        // This and endLine come before the push, so that words written ahead of the drawing are
        // settled before a beat can speak its own line.
        narration.settlePreamble({ isBeforeDrawing: true });
        this.speech.endLine();
        drawing.push(partialJSON);
      },
    });
    signal.throwIfAborted();
    if (isUnspokenRefusal(response)) {
      // Worked out before the refusal line joins the content, since textOf would then end in that
      // line. "let me see" gets a space before it; empty text or text that ends in a space gets
      // none.
      const gap = /\S$/.test(textOf(response.content)) ? ' ' : '';
      // Added to the reply as well as spoken, so that the recorded message matches what the user
      // heard.
      response.content.push(textBlock(refusalLine));
      narration.onTextDelta(gap + refusalLine);
    }

    const toolUses = toolUsesOf(response.content);
    const drawCalls = toolUses.filter(({ name }) => isDrawCall(name));
    const wantsTools = response.stopReason === 'tool_use' && toolUses.length > 0;
    const upcomingTools = wantsTools ? toolUses.map(({ name }) => name) : [];
    const loadRequests = isLean && wantsTools ? toolUses.filter(isLoadRequest) : [];
    narration.settlePreamble({ isBeforeDrawing: drawCalls.length > 0 });
    // click is a step, as its result needs a reply; remember is not, nor is look_at_screen beside
    // a draw call. A lean draw call is no step by this test either, which is why load requests are
    // checked separately below.
    const isStep = (name: string) => !needsNoReply(name, drawCalls) && !recordingTools.has(name);
    narration.end({ isBetweenSteps: loadRequests.length > 0 || upcomingTools.some(isStep) });
    if (wantsTools) this.leadInto(upcomingTools);
    return { response, toolUses, wantsTools, loadRequests, drawCalls, narration, drawing };
  }

  private loadFullRequest(call: ToolUseBlock): void {
    console.log(`🪶 Lean round asked for ${describeLoadRequest(call)}: switching to the full request`);
    this.request = this.fullRequest;
    this.messages = dropThinking(this.messages);
    this.useSmartModel();
  }

  private useSmartModel(): void {
    this.tier = 'smart';
    this.setup.stats.usedSmartModel = true;
  }

  /** The user should hear something before the orb starts to move. */
  private leadInto(toolNames: string[]): void {
    const { stats, leadIns, input } = this.setup;
    this.speech.endLine();
    // Load requests return before countToolCall, so the round after a lean one still gets its
    // lead-in checked.
    if (stats.toolCalls.length > 0) return;
    // Counted before a line is interjected, so that hasOnlyInquired later judges the brain's own
    // words.
    stats.leadInWords = countWords(this.speech.spokenWords);
    if (stats.leadInWords > 0) return;

    const line = leadIns.leadInFor(toolNames);
    if (!line || input.isSilent) return;
    console.log(`🗣️ Said nothing before its tools; adding "${line}"`);
    this.speech.interject(line);
  }

  private record({ response, wantsTools, drawing }: Round): void {
    const { client, stats } = this.setup;
    countResponse(stats, response, drawing.beatsThisRound);
    console.log(
      `🧠 ${client.label} round ${stats.rounds}: ${describeResponse(response, this.speech.spokenText.length)}`,
    );
    // Has to be in place before runTools adds the results, which refer to the ids of the calls in
    // this reply.
    this.messages.push(replyMessage(response.content, { wantsTools }));
  }

  /** A reply that ran out of room before anything came of it gets one more try. */
  private deservesRetry({ response, toolUses, drawing }: Round): boolean {
    // Once a beat has been drawn, a second try could draw it again.
    if (response.stopReason !== 'max_tokens' || this.hasRetried || drawing.beatsThisRound > 0) return false;
    // A click call cut off halfway is tried again even after some words. A long spoken answer
    // without tools is not, because the user has heard most of it.
    return toolUses.length > 0 || !this.speech.hasSpoken;
  }

  private hasOnlyInquired({ drawCalls }: Round): boolean {
    const { toolCalls, leadInWords } = this.setup.stats;
    if (this.setup.input.isSilent || drawCalls.length > 0 || (leadInWords ?? 0) > maximumLeadInWords) return false;
    // every() is true for an empty list, so the length test keeps a turn without tools from
    // counting as an inquiry.
    return toolCalls.length > 0 && toolCalls.every(({ name }) => inquiringTools.has(name));
  }

  private async runTools(round: Round): Promise<ToolResult[]> {
    const results: ToolResult[] = [];
    const content: ContentBlock[] = [];
    for (const call of round.toolUses) {
      // One at a time and in the brain's order, so that a later call meets the state the earlier
      // ones left.
      const result = await this.runTool(call, round);
      results.push(result);
      content.push(toolResultBlock(call.id, result));
    }
    // The new results are added first, so a fresh screenshot among them makes the older ones
    // stale.
    this.messages = keepOnlyLatestScreenshots([...this.messages, { role: 'user', content }]);
    const hasOnlyPointed = round.toolUses.every(({ name }) => name === 'point_at');
    this.possibleAnswer = hasOnlyPointed ? round.narration.droppedText : '';
    return results;
  }

  private async runTool(call: ToolUseBlock, round: Round): Promise<ToolResult> {
    const { client, input, options, providers, stats } = this.setup;
    input.signal.throwIfAborted();
    const isHarmless = harmlessTools.has(call.name) || round.loadRequests.includes(call);
    // No confirmation object means that there is nothing to wait for; only an explicit false holds
    // the call back. The wait fails if the turn is stopped, and then the call doesn't run.
    if (!isHarmless && input.confirmation?.isGiven === false) {
      console.log(`🏃 Early turn: ${call.name} waits for the final words`);
      await input.confirmation.waitUntilGiven(input.signal);
    }
    console.log(`🧰 ${client.label} → ${describeUpcomingCall(call)}`);
    if (isActingTool(call.name)) {
      this.hasActed = true;
      this.useSmartModel();
    }
    if (lookingTools.has(call.name)) this.hasLooked = true;

    if (round.loadRequests.includes(call)) return answerLoadRequest(call);
    // An error result rather than silence, so that the brain knows the old drawing is still there.
    if (comesTooLateToClear(call, round)) return toolError(tooLateToClearNote);
    if (round.drawCalls.includes(call)) round.drawing.finishCall(call);
    const result = await runPavuTool(providers, call.name, call.input, options);
    countToolCall(stats, call, result);
    return result;
  }

  /** After a hand-off that was announced, or an explanation that spoke for itself, the brain is not asked again. */
  private hasSaidItAll(
    { toolUses, loadRequests, drawCalls, narration, drawing }: Round,
    results: ToolResult[],
  ): boolean {
    if (loadRequests.length > 0 || !toolUses.every(({ name }) => needsNoReply(name, drawCalls))) return false;
    // Lines spoken by a drawing are enough by themselves. Otherwise the brain must have answered
    // and no tool may have failed: "on it" with a spark that started ends the turn, but a failed
    // start goes back to the brain to be explained.
    return drawing.linesSaidThisRound > 0 || (narration.hasAnswered && !results.some(({ isError }) => isError));
  }
}

/** The words before a call that it cut off are no refusal: they promise what will not be done. */
function isUnspokenRefusal({ stopReason, content }: BrainResponse): boolean {
  return stopReason === 'refusal' && (!textOf(content).trim() || toolUsesOf(content).length > 0);
}

function needsNoReply(toolName: string, drawCalls: ToolUseBlock[]): boolean {
  // Beside a draw call, a look needs no round of its own, because the drawing is taken as the
  // answer.
  return quietAfterSpeakingTools.has(toolName) || (lookingTools.has(toolName) && drawCalls.length > 0);
}

/** A drawing runs while it streams, so a clear that was meant to come before it would wipe it. */
function comesTooLateToClear(call: ToolUseBlock, { toolUses, drawCalls, drawing }: Round): boolean {
  if (call.name !== 'clear_drawings' || drawing.beatsThisRound === 0) return false;
  // For clear_drawings followed by draw the clear is refused; for draw followed by clear_drawings
  // it runs, since no draw call comes after it.
  return toolUses.slice(toolUses.indexOf(call)).some((later) => drawCalls.includes(later));
}
