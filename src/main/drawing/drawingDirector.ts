import { secondMs } from '@common/durations';
import type { GlobalRect } from '@common/geometry/spaces';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { BeatRun } from '@main/brain/tools/turnToolkit';
import type { SentenceTiming } from '@main/voice/speech/captionPacer';
import { DrawingBoard } from './drawingBoard';
import type { DrawingScreen } from './drawingScreen';
import { DrawingSession } from './drawingSession';
import { drawingBlock } from './inventory';
import { loadSpareEngines } from './sandbox/spareEngines';

export interface DrawingHost {
  emitOverlayEvent(event: OverlayEvent): void;
  /** Fires once, when the voice reaches that character of the turn's spoken words. */
  scheduleAtSpokenOffset(offset: number, fire: (timing: SentenceTiming) => void): void;
  recordToolUse(summary: string): void;
  setHomeDisplay(displayBounds: GlobalRect): void;
}

interface DrawCall {
  turnKey: string;
  /** Every call of a turn draws in the same session, whatever its key. */
  callKey: string;
  screen: DrawingScreen;
  /** Pavu draws of her own accord, outside any explanation. */
  isSystem?: boolean;
}

const spokenCharactersPerSecond = 15;
const silentBeatMs = 1400;
/** With less than this left, the sentence that is playing is the one before the beat's own. */
const minimumRemainingMs = 300;

/** Owns everything Pavu has drawn: plans each beat as it streams in, and reveals it when the voice gets there. */
export class DrawingDirector {
  private readonly board = new DrawingBoard();
  /** The programs of Pavu's own cards, by the id of their paper. */
  private readonly cardPrograms = new Map<string, string>();
  private displayKey: string | null = null;
  private session: DrawingSession | null = null;
  private turnCounter = 0;

  constructor(private readonly host: DrawingHost) {
    void loadSpareEngines();
  }

  get hasStage(): boolean {
    return this.board.all('paper', 'scene').length > 0;
  }

  get hasAnything(): boolean {
    return !this.board.isEmpty;
  }

  /** The drawings stay up, but their turn must not answer for a later call that fails to begin or has no beats. */
  endTurn(): void {
    this.session = null;
  }

  /** Throws when no sandbox can be made. */
  beginCall({ turnKey, screen, isSystem = false }: DrawCall): void {
    if (this.session?.turnKey === turnKey) return;
    this.endTurn();
    if (this.displayKey !== screen.displayKey) this.reset();
    this.displayKey = screen.displayKey;
    this.turnCounter++;
    this.session = new DrawingSession(turnKey, screen, this.idPrefix, this.board);
    if (!isSystem) this.host.recordToolUse('drew while explaining');
    this.host.setHomeDisplay(screen.displayBounds);
  }

  runBeat({ beat, atSpokenOffset, sayLength, speak, revealNow = false }: BeatRun & { revealNow?: boolean }): void {
    if (!this.session) return;
    const { displayKey } = this.session.screen;
    const { items, computedLines } = this.session.play(beat);
    const lines = beat.say ? [{ offset: atSpokenOffset, length: sayLength }] : [];
    for (const text of computedLines) lines.push({ offset: speak(text), length: text.length });
    if (items.length === 0) return;

    this.host.emitOverlayEvent({ type: 'drawPlan', displayKey, items });
    // The beat is drawn to the first line that it says.
    const [line = { offset: atSpokenOffset, length: 0 }] = lines;
    const itemIds = items.map((item) => item.id);
    const reveal = (timing?: SentenceTiming) =>
      this.host.emitOverlayEvent({ type: 'drawReveal', itemIds, speakingMs: speakingMsOf(line.length, timing) });
    if (revealNow) reveal();
    else this.host.scheduleAtSpokenOffset(line.offset, reveal);
  }

  finishCall(): ToolResult {
    return this.session?.answer() ?? toolError('Nothing could be drawn (no screen to draw on).');
  }

  /** Puts up a card of Pavu's own, such as a spark's result. It stays until the user closes it, and is never up twice. */
  showCard({ program, screen }: { program: string; screen: DrawingScreen }): { isShown: boolean; notes: string[] } {
    const isUp = this.board.all('paper').some(({ id }) => this.cardPrograms.get(id) === program);
    if (isUp && this.displayKey === screen.displayKey) return { isShown: true, notes: [] };

    const key = `card-${Date.now()}-${this.turnCounter}`;
    this.beginCall({ turnKey: key, callKey: key, screen, isSystem: true });
    const beat = { index: 0, say: null, code: program, isComplete: true };
    this.runBeat({ beat, atSpokenOffset: 0, sayLength: 0, speak: () => 0, revealNow: true });
    const paper = this.board.all('paper').findLast(({ id }) => id.startsWith(this.idPrefix));
    if (paper) this.cardPrograms.set(paper.id, program);
    return { isShown: this.session?.hasShownAnything ?? false, notes: this.session?.takeNotes() ?? [] };
  }

  /** What the next turn is told about the drawings; empty when there are none. */
  describe(): string {
    return drawingBlock(this.board);
  }

  /** `dx` and `dy` are the whole drag, from where the card or stage was planned. */
  userMoved(id: string, dx: number, dy: number, isTurned: boolean): void {
    this.board.userMoved(id, dx, dy, isTurned);
  }

  /** The user closed it; the overlay needs no telling. */
  forget(id: string): void {
    this.board.removeWithChildren(id);
  }

  reset(): void {
    this.board.reset();
    this.cardPrograms.clear();
    this.displayKey = null;
    this.session = null;
  }

  private get idPrefix(): string {
    return `d${this.turnCounter}.`;
  }
}

/** About how long a beat's line will still be heard, which is how long its drawing may take. */
function speakingMsOf(lineLength: number, timing?: SentenceTiming): number {
  const remainingMs = timing?.durationMs ? timing.durationMs - (Date.now() - timing.startedAt) : 0;
  if (remainingMs > minimumRemainingMs) return Math.round(remainingMs);
  return lineLength > 0 ? Math.round((lineLength / spokenCharactersPerSecond) * secondMs) : silentBeatMs;
}
