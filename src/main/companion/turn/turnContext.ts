/*
 * Collects everything one turn hands to the brain: screen, memory, nickname, hints, context blocks
 * and the switches for its tools. The slow reads run side by side; then a stopped turn is thrown
 * out before the toolkit is touched. Only after that is the toolkit set up for the turn and the
 * lasso read. The result keeps what the brain sees apart from the options that steer how it is
 * run.
 */
import type { GlobalRect } from '@common/geometry/spaces';
import type { TurnInput, TurnOptions } from '@main/brain/turn/turnInput';
import { formatDeskBlock } from '@main/desk/deskBlock';
import { freeRegionOf } from '@main/screen/capture/freeRegion';
import { formatScreenMap } from '@main/screen/map/formatScreenMap';
import { getMenuBarItems, type MenuBarItem } from '@main/screen/pointing/menuBarItems';
import { formatMenuBarContext, menuBarQuestionPattern } from '@main/screen/pointing/menuBarTargets';
import { getSetting } from '@main/shell/settingsStore';
import { formatSparksBlock } from '@main/sparks/voice/sparksBlock';
import { slowerPaceHint } from '@main/voice/listening/pacingWords';
import { areMeetingsAvailable } from '../availability';
import type { CompanionParts } from '../companionParts';
import type { ScreenLook } from '../screen/screenContext';
import { requestHints } from './requestHints';
import type { TurnRecord } from './turnRecord';

/**
 * Milliseconds allowed for reading the menu bar, so a slow read cannot hold up the answer for
 * long.
 */
const menuBarBudgetMs = 600;
/**
 * Whole words in any case: "tab" matches, "table" does not. Both the straight and the curly
 * apostrophe are taken in "what's open".
 */
const screenQuestionPattern =
  /\b(?:screen|display|window|tab|this (?:code|page|doc|slide|chart|error)|what(?:['’]s| is) (?:open|shown|here)|on my (?:mac|computer))\b/i;

interface Briefing {
  input: Omit<TurnInput, 'turnId' | 'signal' | 'onTextDelta'>;
  options: TurnOptions;
}

/** Gathers what the brain should see and know for one turn, and which tools it is offered. */
export class TurnContext {
  constructor(
    private readonly parts: CompanionParts<
      | 'store'
      | 'account'
      | 'placesManager'
      | 'agentManager'
      | 'speechOutput'
      | 'toolkit'
      | 'screenContext'
      | 'turnMemory'
      | 'lasso'
      | 'tourManager'
      | 'whisperManager'
    >,
  ) {}

  /** Only a screenshot that cannot be taken fails it; every other read has a time limit and can be done without. */
  async gather(turn: TurnRecord): Promise<Briefing> {
    const { toolkit, screenContext, turnMemory, lasso } = this.parts;
    const { userText, request } = turn;
    // Settles two things below: a glance in place of a full look at the screen, and the lean
    // whisper option.
    const isScreenless = isScreenlessWhisper(turn);
    // Run together, so the wait is that of the slowest read and not the sum. A whisper may bring
    // its own memory recall, and the menu bar is read only when the words ask about it.
    const [screen, memory, menuBarItems, nickname] = await Promise.all([
      isScreenless ? screenContext.glanceForTurn() : screenContext.lookForTurn(),
      request.whisper?.recallMemory() ?? turnMemory.recallMemoryContext(userText),
      menuBarQuestionPattern.test(userText) ? getMenuBarItems(menuBarBudgetMs) : [],
      turnMemory.nicknameForTurn(),
    ]);
    // Set before the check below, so a stopped turn still records the app it was asked in.
    turn.appName = screen.appName;
    // The toolkit and the lasso now belong to whichever turn replaced a stopped one.
    turn.abortController.signal.throwIfAborted();
    // The toolkit gets the same screen map that the hints describe to the brain.
    toolkit.beginTurn({ frontmostAppName: screen.appName, screenMap: screen.screenMap });
    if (memory.isTaughtProcedureRequest)
      console.log('🧠 A taught procedure was asked for: thinking with the smart tier');

    // Only a request of the user's own can carry a lasso. The first capture is the one used, here
    // and in the hints; with a screenless turn it may be undefined.
    const circled = request.kind === 'user' ? await lasso.lassoForTurn(screen.captures[0], screen.screenMap) : null;
    // Helpers give an empty string for a hint that does not apply, and those are filtered out
    // before joining, so no blank lines reach the brain.
    const hints = [
      ...screenHints(screen, menuBarItems),
      ...this.standingHints(screen.captures[0]?.displayBounds),
      ...requestHints(request),
    ];
    // Every whisper request is silent, but only a quick reply that is not about the screen is
    // lean. The tier is forced just for a taught procedure and is otherwise left undefined.
    return {
      input: {
        userText,
        memoryContext: memory.text,
        nickname,
        ...this.areaBlocks(),
        screenHints: hints.filter(Boolean).join('\n'),
        screenCaptures: screen.captures,
        lasso: circled,
        isSilent: request.whisper !== undefined,
        confirmation: request.confirmation,
      },
      options: {
        ...this.switches(),
        isLeanWhisper: isScreenless,
        forcedTier: memory.isTaughtProcedureRequest ? 'smart' : undefined,
      },
    };
  }

  /** What holds whatever was asked. */
  private standingHints(pointersDisplay: GlobalRect | undefined): string[] {
    // The display is undefined when nothing was captured, and the drawing description is still
    // asked for.
    const { toolkit, tourManager } = this.parts;
    const paceHint = getSetting('speechPace') === 'slower' ? slowerPaceHint : '';
    return [toolkit.drawing.describe(pointersDisplay), paceHint, tourManager.hintForBrain()];
  }

  /**
   * An area that is switched off or signed out gives an empty string, so the brain is told nothing
   * of its sparks or places.
   */
  private areaBlocks(): Pick<TurnInput, 'sparksContext' | 'placesContext' | 'deskContext' | 'callContext'> {
    const { agentManager } = this.parts;
    return {
      sparksContext: agentManager.isEnabled ? formatSparksBlock(agentManager.reader.getSparkBriefings()) : '',
      placesContext: this.parts.account.isSignedIn ? this.parts.placesManager.placesBlock : '',
      deskContext: formatDeskBlock(this.parts.store.getState().desk),
      callContext: this.parts.whisperManager.contextBlock(),
    };
  }

  /**
   * One snapshot of the store serves all the switches taken from it, so they agree with each
   * other.
   */
  private switches(): TurnOptions {
    const state = this.parts.store.getState();
    return {
      isComputerUseEnabled: state.cloud.featureFlags.computerUse,
      areSparksEnabled: state.agents.isEnabled,
      areMeetingsAvailable: areMeetingsAvailable(state),
      isWhisperAvailable: state.account.isSignedIn,
      hasDesk: state.desk.isAvailable,
      expressiveVoice: this.parts.speechOutput.activeExpressiveVoice,
    };
  }
}

/** A reply during a call has to be quick, so it goes without screenshots unless it is about the screen. */
function isScreenlessWhisper({ userText, request }: TurnRecord): boolean {
  // A whisper without a reply is not screenless. The reply's own prompt is searched too: "answer
  // him" with a prompt that mentions a window still gets the full look.
  const reply = request.whisper?.reply;
  return reply !== undefined && reply.nudge !== 'screen' && !screenQuestionPattern.test(`${userText} ${reply.prompt}`);
}

/**
 * Describes the first capture alone. Without one there is nothing to point at and the list is
 * empty; without a screen map the menu bar hint still stands.
 */
function screenHints({ captures: [capture], screenMap }: ScreenLook, menuBarItems: MenuBarItem[]): string[] {
  if (!capture) return [];
  return [
    formatMenuBarContext(menuBarItems, capture),
    screenMap ? formatScreenMap(screenMap, freeRegionOf(capture)) : '',
  ];
}
