import type { DrawingItem, DrawingItemOf } from '@common/drawing/drawingItem';
import type { OverlayEvent } from '@common/overlay/overlayEvent';
import { splitProgram } from '@main/brain/drawProgram/splitProgram';
import { DrawingDirector } from '@main/drawing/drawingDirector';
import type { DrawingScreen } from '@main/drawing/drawingScreen';
import { type DrawingRuntimeInit, maximumOpsPerTurn } from '@main/drawing/protocol';
import { DrawingSandbox } from '@main/drawing/sandbox/drawingSandbox';
import { processorMs } from '@main/drawing/sandbox/processorTime';
import { loadSpareEngines } from '@main/drawing/sandbox/spareEngines';
import type { SentenceTiming } from '@main/voice/speech/captionPacer';

/** A display whose screenshot has one pixel to the point, unless `changes` say otherwise. */
export function drawingScreen(width = 1440, height = 900, changes: Partial<DrawingScreen> = {}): DrawingScreen {
  return {
    displayKey: `0,0,${width},${height}`,
    displayBounds: { x: 0, y: 0, width, height },
    screenshotWidth: width,
    screenshotHeight: height,
    freeRegion: null,
    items: [],
    toneAt: () => 'light',
    ...changes,
  };
}

/** The real sandbox by itself, for looking at the ops that code queues. */
export async function openSandbox(changes: Partial<DrawingRuntimeInit> = {}): Promise<DrawingSandbox> {
  await loadSpareEngines();
  const screen = { w: 1440, h: 900, free: null };
  return new DrawingSandbox({ prefix: 'd1.', screen, items: [], kept: {}, maxOps: maximumOpsPerTurn, ...changes });
}

/** The real director and sandbox, with a host that writes down what it is asked. */
export class DrawingStudio {
  readonly events: OverlayEvent[] = [];
  readonly cues: { offset: number; fire: (timing: SentenceTiming) => void; drop: () => void }[] = [];
  readonly toolUses: string[] = [];
  readonly director = new DrawingDirector({
    emitOverlayEvent: (event) => this.events.push(event),
    scheduleAtSpokenOffset: (offset, fire, drop) => this.cues.push({ offset, fire, drop }),
    recordToolUse: (summary) => this.toolUses.push(summary),
    setHomeDisplay: () => {},
  });
  private turnCount = 0;

  constructor(public screen = drawingScreen()) {}

  /** The voice reaches that many of the beats that wait for it, and is then cut off. */
  hear(beatCount = Number.POSITIVE_INFINITY): void {
    for (const [index, cue] of this.cues.splice(0).entries()) {
      if (index < beatCount) cue.fire({ durationMs: null, startedAt: 0 });
      else cue.drop();
    }
  }

  /** One draw call, cut into beats as a turn cuts it; of a new turn, unless it is given the key of the last. */
  async draw(program: string, turnKey = `turn-${++this.turnCount}`) {
    await loadSpareEngines();
    const firstEvent = this.events.length;
    /** In processor time, as the limits count it. */
    const beatDurationsMs: number[] = [];
    let spoken = '';
    const speak = (line: string) => {
      const offset = spoken.length;
      spoken += `${line} `;
      return offset;
    };

    this.director.beginCall({ turnKey, callKey: turnKey, screen: this.screen });
    for (const beat of splitProgram(program, true)) {
      const atSpokenOffset = beat.say ? speak(beat.say) : spoken.length;
      const startedMs = processorMs();
      this.director.runBeat({ beat, atSpokenOffset, sayLength: beat.say?.length ?? 0, speak });
      beatDurationsMs.push(processorMs() - startedMs);
    }

    const answer = this.director.finishCall();
    const items = this.events.slice(firstEvent).flatMap((event) => (event.type === 'drawPlan' ? event.items : []));
    const all = <Type extends DrawingItem['type']>(type: Type) =>
      items.filter((item): item is DrawingItemOf<Type> => item.type === type);
    /** The answer's notes as one text; empty when all went well. */
    const notes = / Notes: (.*)\.$/s.exec(answer.text)?.[1] ?? '';
    return { items, all, answer, notes, spoken: spoken.trim(), beatDurationsMs };
  }
}
