import type { DrawingItem } from '@common/drawing/drawingItem';
import { secondMs } from '@common/durations';
import { displayKeyFor } from '@common/geometry/displayKey';
import type { GlobalRect } from '@common/geometry/spaces';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import { spokenLengthOf } from '@common/voice/spokenLength';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { BeatRun } from '@main/brain/tools/turnToolkit';
import type { SentenceTiming } from '@main/voice/speech/captionPacer';
import { DrawingBoard } from './drawingBoard';
import type { DrawingScreen } from './drawingScreen';
import { DrawingSession } from './drawingSession';
import { drawingBlock } from './inventory';
import { loadSpareEngines } from './sandbox/spareEngines';
import { type DrawingStep, SeenRecord } from './seenRecord';

export interface DrawingHost {
  emitOverlayEvent(event: OverlayEvent): void;
  /** Fires once, when the voice reaches that character of the turn's spoken words; or drops, when it never will. */
  scheduleAtSpokenOffset(offset: number, fire: (timing: SentenceTiming) => void, drop: () => void): void;
  recordToolUse(summary: string): void;
  setHomeDisplay(displayBounds: GlobalRect): void;
}

interface DrawCall {
  turnKey: string;
  /** Every call of a turn draws in the same session, whatever its key. */
  callKey: string;
  screen: DrawingScreen;
}

interface OwnCard {
  program: string;
  screen: DrawingScreen;
  /** A card can be left over from a display that has been unplugged. */
  isAttached?: (displayKey: string) => boolean;
}

const spokenCharactersPerSecond = 15;
const silentBeatMs = 1400;
/** With less than this left, the sentence that is playing is the one before the beat's own. */
const minimumRemainingMs = 300;

const otherDisplayNote = 'this is on another display, so what was drawn before has been taken down';
const cutOffNote = 'the voice was cut off, and the beats that it had not reached were never shown';

/** Owns everything Pavu has drawn: plans each beat as it streams in, and reveals it when the voice gets there. */
export class DrawingDirector {
  private readonly board = new DrawingBoard();
  private readonly seen = new SeenRecord();
  /** The programs of Pavu's own cards, by the id of their paper. */
  private readonly cardPrograms = new Map<string, string>();
  /** Where the drawings are. */
  private screen: DrawingScreen | null = null;
  /** The brain's. A card of Pavu's own has another, and leaves this one to go on. */
  private session: DrawingSession | null = null;
  private isCallOpen = false;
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
    this.isCallOpen = false;
  }

  /** Throws when no sandbox can be made. */
  beginCall({ turnKey, screen }: DrawCall): void {
    if (this.session?.turnKey !== turnKey) {
      this.endTurn();
      this.session = this.openSession(turnKey, screen);
      this.host.recordToolUse('drew while explaining');
    }
    this.isCallOpen = true;
  }

  runBeat({ beat, atSpokenOffset, sayLength, speak }: BeatRun): void {
    if (!this.session) return;
    const { displayKey } = this.session.screen;
    const { items, computedLines, kept } = this.session.play(beat);
    const lines = beat.say ? [{ offset: atSpokenOffset, length: sayLength }] : [];
    for (const text of computedLines) lines.push({ offset: speak(text), length: spokenLengthOf(text) });
    if (items.length === 0) {
      this.seen.see(this.seen.plan([], kept));
      return;
    }

    const step = this.plan(displayKey, items, kept);
    // The beat is drawn to the first line that it says.
    const [line = { offset: atSpokenOffset, length: 0 }] = lines;
    this.host.scheduleAtSpokenOffset(
      line.offset,
      (timing) => this.reveal(step, speakingMsOf(line.length, timing)),
      () => this.dropUnheardBeats(),
    );
  }

  finishCall(): ToolResult {
    this.isCallOpen = false;
    return this.session?.answer() ?? toolError('Nothing could be drawn (no screen to draw on).');
  }

  /** Puts up a card of Pavu's own, such as a spark's result. It stays until the user closes it, and is never up twice. */
  showCard(card: OwnCard): { isShown: boolean; notes: string[] } {
    // It comes unasked, and on another display it would take down what is up or still being drawn.
    const inUse = (this.hasStage || this.isCallOpen || this.seen.isWaiting) && this.screen;
    const screen = inUse && (card.isAttached?.(inUse.displayKey) ?? true) ? inUse : card.screen;
    const cardsBefore = this.board.all('paper');
    const isUp = cardsBefore.some(({ id }) => this.cardPrograms.get(id) === card.program);
    if (isUp && screen === inUse) return { isShown: true, notes: [] };

    const session = this.openSession(`card-${Date.now()}`, screen);
    const { items, kept } = session.play({ index: 0, say: null, code: card.program, isComplete: true });
    if (items.length > 0) this.reveal(this.plan(screen.displayKey, items, kept), silentBeatMs);
    const paper = this.board.all('paper').findLast(({ id }) => id.startsWith(session.idPrefix));
    if (paper) this.cardPrograms.set(paper.id, card.program);
    for (const { id, title } of cardsBefore) {
      if (!this.board.get(id))
        this.session?.note(`the card "${title}" was taken down to make room for a spark's result`);
    }
    return { isShown: session.hasShownAnything, notes: session.takeNotes() };
  }

  /** What a turn that would draw on that display is told about the drawings; empty when there are none. */
  describe(displayBounds?: GlobalRect): string {
    if (!this.screen) return '';
    const isElsewhere = displayBounds !== undefined && displayKeyFor(displayBounds) !== this.screen.displayKey;
    return drawingBlock(this.board, this.screen.displayBounds, isElsewhere);
  }

  /** `dx` and `dy` are the whole drag, from where the card or stage was planned. */
  userMoved(id: string, dx: number, dy: number, isTurned: boolean): void {
    this.board.userMoved(id, dx, dy, isTurned);
  }

  /** The user closed it; the overlay needs no telling. */
  forget(id: string): void {
    this.board.removeWithChildren(id);
    this.seen.see(this.seen.plan([{ type: 'erase', id: `close-${id}`, target: id }]));
  }

  reset(): void {
    this.board.reset();
    this.seen.reset();
    this.cardPrograms.clear();
    this.screen = null;
    this.endTurn();
  }

  private openSession(turnKey: string, screen: DrawingScreen): DrawingSession {
    const idPrefix = `d${++this.turnCounter}.`;
    const leftDisplay = this.screen?.displayKey === screen.displayKey ? undefined : this.screen?.displayKey;
    const isLeavingDrawings = leftDisplay !== undefined && this.hasAnything;
    if (leftDisplay !== undefined) {
      const clear = { type: 'clear', id: this.board.newItemId(), keepPrefix: idPrefix } as const;
      this.reveal(this.plan(leftDisplay, [clear]), silentBeatMs);
      this.reset();
    }
    this.screen = screen;
    const session = new DrawingSession(turnKey, screen, idPrefix, this.board);
    if (isLeavingDrawings) session.note(otherDisplayNote);
    this.host.setHomeDisplay(screen.displayBounds);
    return session;
  }

  private plan(displayKey: string, items: DrawingItem[], kept?: DrawingStep['kept']): DrawingStep {
    this.host.emitOverlayEvent({ type: 'drawPlan', displayKey, items });
    return this.seen.plan(items, kept);
  }

  private reveal(step: DrawingStep, speakingMs: number): void {
    this.seen.see(step);
    this.host.emitOverlayEvent({ type: 'drawReveal', itemIds: [...step.ownIds], speakingMs });
  }

  /** The voice drops all its cues at once, so the first to be dropped speaks for the rest. */
  private dropUnheardBeats(): void {
    if (!this.screen || !this.seen.isWaiting) return;
    const { droppedIds, movedBack } = this.seen.dropWaiting(this.board);
    this.isCallOpen = false;
    this.session?.note(cutOffNote);
    this.host.emitOverlayEvent({ type: 'drawDrop', itemIds: droppedIds });
    if (movedBack.length > 0) {
      this.host.emitOverlayEvent({ type: 'drawPlan', displayKey: this.screen.displayKey, items: movedBack });
    }
  }
}

/** About how long a beat's line will still be heard, which is how long its drawing may take. */
function speakingMsOf(lineLength: number, timing: SentenceTiming): number {
  const remainingMs = timing.durationMs ? timing.durationMs - (Date.now() - timing.startedAt) : 0;
  if (remainingMs > minimumRemainingMs) return Math.round(remainingMs);
  return lineLength > 0 ? Math.round((lineLength / spokenCharactersPerSecond) * secondMs) : silentBeatMs;
}
