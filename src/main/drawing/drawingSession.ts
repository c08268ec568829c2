import type { DrawingItem } from '@common/drawing/drawingItem';
import { errorMessage } from '@common/errors';
import { isRecord } from '@common/json';
import type { DrawBeat } from '../brain/drawProgram/splitProgram';
import type { ToolResult } from '../brain/tools/toolResult';
import type { DrawingBoard } from './drawingBoard';
import type { DrawingScreen } from './drawingScreen';
import { inventory, keptForSandbox, latestKeptNames } from './inventory';
import { readOp } from './ops/readOp';
import { type Fields, optionalStr, str } from './ops/values';
import { freeRegionAvoidingStages } from './placement/freeArea';
import { maximumOpsPerTurn, maximumSayLength, sizeLimitNote } from './protocol';
import { DrawingSandbox } from './sandbox/drawingSandbox';

const maximumAnswerNotes = 12;
const quotedLineLength = 40;
const quotedKindLength = 12;
/** One op can cause hundreds of items (recolouring a model), so the budget of ops alone does not bound a plan. */
const maximumItemsPerBeat = 2 * maximumOpsPerTurn;

/** One turn that draws: all its draw calls share a sandbox, an id prefix and a count of what was said and shown. */
export class DrawingSession {
  private readonly sandbox: DrawingSandbox;
  private readonly notes: string[] = [];
  private readonly tally = { scenes: 0 };
  private beatsShown = 0;
  private beatsSpoken = 0;

  constructor(
    readonly turnKey: string,
    readonly screen: DrawingScreen,
    private readonly idPrefix: string,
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
  play(beat: DrawBeat): { items: DrawingItem[]; computedLines: string[] } {
    const { ops, notes, kept, error } = this.sandbox.run(beat.code);
    this.notes.push(...notes);
    if (error !== null) {
      const line = beat.say ? ` ("${beat.say.slice(0, quotedLineLength)}")` : '';
      this.notes.push(`beat ${beat.index}${line} stopped early: ${error}`);
    }

    const items: DrawingItem[] = [];
    const computedLines: string[] = [];
    for (const op of ops.filter(isRecord)) {
      const line = op.op === 'say' && optionalStr(op.text, maximumSayLength);
      if (line) computedLines.push(line);
      else if (items.length < maximumItemsPerBeat) items.push(...this.itemsOf(op));
      else this.notes.push(sizeLimitNote);
    }
    for (const [name, handle] of Object.entries(kept)) {
      if (this.board.get(handle.id)) this.board.kept.set(name, handle);
    }

    this.beatsSpoken += computedLines.length + (beat.say ? 1 : 0);
    if (items.length > 0) this.beatsShown++;
    return { items, computedLines };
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

    const names = latestKeptNames(this.board);
    const keptPart = names && ` Kept names for follow-ups (get(name)): ${names}.`;
    const outcome =
      this.beatsSpoken === 0
        ? "It's drawn, but nothing was said: say one short line about it now, in plain words, without drawing it again."
        : `Drawn and said in ${this.beatsSpoken} beat(s): ${inventory(this.board)}. The explanation is complete: don't redraw it, don't call draw again for it, and don't repeat or summarise it.`;
    return { text: outcome + keptPart + notesPart, isError: false };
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
