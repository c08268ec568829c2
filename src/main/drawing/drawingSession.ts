import type { DrawingItem } from '@common/drawing/drawingItem';
import { errorMessage } from '@common/errors';
import { isRecord } from '@common/json';
import { cutTo } from '@common/text';
import type { DrawBeat } from '@main/brain/drawProgram/splitProgram';
import type { ToolResult } from '@main/brain/tools/toolResult';
import type { DrawingBoard } from './drawingBoard';
import type { DrawingScreen } from './drawingScreen';
import { keptForSandbox } from './inheritedNames';
import { inventory, latestKeptNames } from './inventory';
import { readOp } from './ops/readOp';
import { type Fields, optionalStr, str } from './ops/values';
import { freeRegionAvoidingStages } from './placement/freeArea';
import { maximumOpsPerTurn, maximumSayLength, sizeLimitNote } from './protocol';
import { type Drained, nothingDrained } from './sandbox/drained';
import { DrawingSandbox } from './sandbox/drawingSandbox';
import { processorMs } from './sandbox/processorTime';

const maximumAnswerNotes = 12;
const quotedLineLength = 40;
const quotedKindLength = 12;
/** One op can cause hundreds of items (recolouring a model), so the budget of ops alone does not bound a plan. */
const maximumItemsPerTurn = 2 * maximumOpsPerTurn;
/** A loop can say thousands of lines, which would take hours to speak. */
const maximumComputedLines = 100;
/** Each beat has its own limit, but a reply can have thousands of them, and the app stands still while they run. */
const replyBudgetMs = 1000;
const outOfTimeNote = 'the drawing took too long; the rest was left out';

/** One turn that draws: all its draw calls share a sandbox, an id prefix and a count of what was said and shown. */
export class DrawingSession {
  private readonly sandbox: DrawingSandbox;
  private readonly notes: string[] = [];
  private readonly tally = { cards: 0, scenes: 0, costs: {} };
  private beatsShown = 0;
  private beatsSpoken = 0;
  private computedLineCount = 0;
  private itemCount = 0;
  private spentMs = 0;

  constructor(
    readonly turnKey: string,
    readonly screen: DrawingScreen,
    readonly idPrefix: string,
    private readonly board: DrawingBoard,
  ) {
    const free = freeRegionAvoidingStages(screen, board.stageRects());
    this.sandbox = new DrawingSandbox({
      prefix: idPrefix,
      screen: {
        w: screen.screenshotWidth,
        h: screen.screenshotHeight,
        free: free && { x: free.x, y: free.y, w: free.width, h: free.height },
      },
      items: screen.items,
      kept: keptForSandbox(board),
      maxOps: maximumOpsPerTurn,
    });
  }

  get hasShownAnything(): boolean {
    return this.beatsShown > 0;
  }

  /** Runs a beat and records it on the board. Gives its items, and the lines that it said by computing them. */
  play(beat: DrawBeat): { items: DrawingItem[]; computedLines: string[]; kept: Drained['kept'] } {
    const startedMs = processorMs();
    const hasTime = () => this.spentMs + processorMs() - startedMs < replyBudgetMs;
    const { ops, kept } = hasTime() ? this.run(beat) : this.skip();
    const records = ops.filter(isRecord);
    const computedLines = this.linesAmong(records);
    const items = this.itemsAmong(records, hasTime);
    for (const [name, handle] of Object.entries(kept)) this.board.keep(name, handle);

    this.spentMs += processorMs() - startedMs;
    this.beatsSpoken += computedLines.length + (beat.say ? 1 : 0);
    if (items.length > 0) this.beatsShown++;
    return { items, computedLines, kept };
  }

  /** What befell the drawing from outside the program. */
  note(text: string): void {
    this.notes.push(text);
  }

  takeNotes(): string[] {
    return [...new Set(this.notes.splice(0))];
  }

  /** What the draw tool tells the brain once a call's beats have all run. */
  answer(): ToolResult {
    const notes = this.takeNotes().slice(0, maximumAnswerNotes);
    const notesPart = notes.length > 0 ? ` Notes: ${notes.join('; ')}.` : '';
    if (this.beatsSpoken + this.beatsShown === 0)
      return { text: `Nothing was drawn or said.${notesPart}`, isError: true };
    if (this.beatsShown === 0)
      return { text: `It was said, but nothing was drawn. Don't repeat it.${notesPart}`, isError: false };

    const names = latestKeptNames(this.board);
    const keptPart = names && ` Kept names for follow-ups (get(name)): ${names}.`;
    const outcome =
      this.beatsSpoken === 0
        ? "It's drawn, but nothing was said: say one short line about it now, in plain words, without drawing it again."
        : `Drawn and said in ${this.beatsSpoken} beat(s): ${inventory(this.board)}. The explanation is complete: don't redraw it, don't call draw again for it, and don't repeat or summarise it.`;
    return { text: outcome + keptPart + notesPart, isError: false };
  }

  private run(beat: DrawBeat): Drained {
    const result = this.sandbox.run(beat.code, replyBudgetMs - this.spentMs);
    this.notes.push(...result.notes);
    if (result.error !== null) {
      const line = beat.say ? ` ("${cutTo(beat.say, quotedLineLength)}")` : '';
      this.notes.push(`beat ${beat.index}${line} stopped early: ${result.error}`);
    }
    return result;
  }

  private skip(): Drained {
    this.notes.push(outOfTimeNote);
    return nothingDrained();
  }

  private linesAmong(ops: Fields[]): string[] {
    const lines = ops.flatMap((op) => (op.op === 'say' && optionalStr(op.text, maximumSayLength)) || []);
    const allowed = lines.slice(0, maximumComputedLines - this.computedLineCount);
    if (allowed.length < lines.length) this.notes.push('it said too many lines; the rest were left out');
    this.computedLineCount += allowed.length;
    return allowed;
  }

  private itemsAmong(ops: Fields[], hasTime: () => boolean): DrawingItem[] {
    const items: DrawingItem[] = [];
    for (const op of ops) {
      if (this.itemCount + items.length >= maximumItemsPerTurn || !hasTime()) {
        this.notes.push(hasTime() ? sizeLimitNote : outOfTimeNote);
        break;
      }
      items.push(...this.itemsOf(op));
    }
    this.itemCount += items.length;
    return items;
  }

  private itemsOf(op: Fields): DrawingItem[] {
    const { board, screen, idPrefix, notes, tally } = this;
    let item: DrawingItem | null = null;
    try {
      item = readOp(op, { board, screen, idPrefix, notes, tally });
    } catch (error) {
      notes.push(`left out a ${str(op.op, quotedKindLength)} (${errorMessage(error) || 'unreadable'})`);
    }
    // Copies, made now: a later op of the beat may move or recolour the board's own record.
    return [...board.replacements.splice(0), ...(item ? [item] : [])].map((each) => structuredClone(each));
  }
}
