/*
 * Takes the brain's tool calls and sends each to the object that carries it out, over state that
 * one turn's calls share. The constructor builds that state and then the table of handlers, which
 * runTool looks calls up in. A turn has to open with beginTurn, which gives the acting frame its
 * app and the shown screens their map. A drawing takes a path of its own: beginDrawing opens it on
 * a screen, and the draw entry only closes it. Integration tools go round the table, since they
 * are called by name with raw input.
 */
import { secondMs } from '@common/durations';
import { dispatch } from '@common/handlers';
import type { PavuToolCall } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';
import type { TurnToolkit } from '@main/brain/tools/turnToolkit';
import { DrawingDirector } from '@main/drawing/drawingDirector';
import type { DrawingScreen } from '@main/drawing/drawingScreen';
import { MemoryTools } from '@main/memory/memoryTools';
import type { ScreenMap } from '@main/screen/map/screenMap';
import { sleep } from '@main/shell/timing';
import { ActingFrame } from './acting/actingFrame';
import { KeyboardTools } from './acting/keyboardTools';
import { OpeningTools } from './acting/openingTools';
import { PointerTools } from './acting/pointerTools';
import { drawingScreenOf } from './drawingScreenOf';
import { handOffs } from './handOffs';
import { runIntegrationTool } from './integrationTool';
import { setLanguage } from './languageTool';
import { LookingTools } from './lookingTools';
import { ShownScreens } from './shownScreens';
import type { ToolkitHost } from './toolkitHost';
import type { ToolAnswer, ToolTable } from './toolTable';

interface TurnStart {
  frontmostAppName: string | null;
  /** The map that goes to the brain with this turn; null when it gets none. */
  screenMap: ScreenMap | null;
}

/** The one object through which the brain's tool calls act. What a tool throws, the brain reads as its failure. */
export class PavuToolkit implements TurnToolkit {
  readonly drawing: DrawingDirector;
  private readonly screens: ShownScreens;
  private readonly frame: ActingFrame;
  private readonly tools: ToolTable;

  constructor(private readonly host: ToolkitHost) {
    this.drawing = new DrawingDirector(host);
    this.screens = new ShownScreens(host);
    this.frame = new ActingFrame(host);
    // Has to come last: buildToolTable hands this.screens and this.frame to the tool objects,
    // which would otherwise receive undefined.
    this.tools = this.buildToolTable();
  }

  get isWaitingForUser(): boolean {
    return this.host.actionGate.hasPendingConsent;
  }

  /**
   * Replaces the map even when the new one is null. References from the turn before then match
   * nothing, because itemsOn gives an empty list without a map.
   */
  beginTurn({ frontmostAppName, screenMap }: TurnStart): void {
    this.frame.beginTurn(frontmostAppName);
    this.screens.screenMap = screenMap;
    this.drawing.endTurn();
  }

  runTool(call: PavuToolCall): ToolAnswer {
    return dispatch(this.tools, call);
  }

  runIntegrationTool(name: string, rawInput: unknown): Promise<ToolResult> {
    return runIntegrationTool(this.host, name, rawInput);
  }

  beginDrawing(call: { turnKey: string; callKey: string }): void {
    // The screen is worked out before beginCall runs, so with no screenshot yet this throws and no
    // drawing is begun.
    this.drawing.beginCall({ ...call, screen: this.drawingScreen() });
  }

  /** The pointer's display. Throws before the first screenshot. */
  drawingScreen(): DrawingScreen {
    // Without a number this picks the capture marked as the cursor's screen, or the first one if
    // none is marked.
    const capture = this.screens.resolveCapture();
    return drawingScreenOf(capture, this.screens.itemsOn(capture));
  }

  forgetDrawings(): void {
    this.drawing.reset();
  }

  /** The program itself has already run, beat by beat, while it streamed. */
  private finishDrawing(): ToolAnswer {
    return this.drawing.finishCall();
  }

  private clearDrawings(): ToolResult {
    this.forgetDrawings();
    this.host.emitOverlayEvent({ type: 'clearDrawings' });
    return { text: 'Cleared.' };
  }

  /**
   * Pointer, keyboard and opening tools get the same frame, and looking and pointer tools the same
   * screens, so they all work from what beginTurn set. A second instance of either would miss
   * that. The hand-offs are spread in last, so a name they shared with an entry above would
   * replace it.
   */
  private buildToolTable(): ToolTable {
    const looking = new LookingTools(this.host, this.screens);
    const pointer = new PointerTools(this.frame, this.screens);
    const keyboard = new KeyboardTools(this.frame);
    const opening = new OpeningTools(this.frame);
    const memory = new MemoryTools(this.host);
    return {
      point_at: ({ input }) => looking.pointAt(input),
      look_at_screen: ({ input }) => looking.lookAtScreen(input),
      zoom: ({ input }) => looking.zoom(input),
      draw: () => this.finishDrawing(),
      clear_drawings: () => this.clearDrawings(),
      click: ({ input }) => pointer.click(input),
      scroll: ({ input }) => pointer.scroll(input),
      type_text: ({ input }) => keyboard.typeText(input),
      press_keys: ({ input }) => keyboard.pressKeys(input),
      open_app: ({ input }) => opening.openApp(input),
      open_url: ({ input }) => opening.openUrl(input),
      close_page: () => opening.closePage(),
      // The input counts in seconds: an input of 3 sleeps for 3 * secondMs, and the answer comes
      // only after that.
      wait: ({ input }) => sleep(input.seconds * secondMs).then(() => ({ text: 'Waited.' })),
      set_language: ({ input }) => setLanguage(input),
      remember: ({ input }) => memory.remember(input),
      recall: ({ input }) => memory.recall(input),
      mark_outdated: ({ input }) => memory.markOutdated(input),
      forget: ({ input }) => memory.forget(input, this.host),
      save_procedure: ({ input }) => memory.saveProcedure(input),
      ...handOffs(this.host),
    };
  }
}
