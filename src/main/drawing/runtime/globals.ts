/*
 * Builds the table of values and functions that a drawing program works with, all of them over one
 * `OpQueue` and one `KeptNames`. A call reads its loose arguments into plain data and emits ops to
 * the queue, or leaves a note there when it can do nothing useful. New cards and scenes also pass
 * through `names`, so that `get` can find them later in the turn.
 */
import {
  type DrawingRuntimeInit,
  maximumColorLength,
  maximumNameLength,
  maximumSayLength,
  questionsAmong,
} from '../protocol';
import { colorOr, idsOf, textOf } from './arguments';
import { deg, lerp, polar, rad, range } from './arithmetic';
import type { KeptNames } from './keptNames';
import { markGlobals } from './marks/markGlobals';
import type { OpQueue } from './opQueue';
import { openPaper, revivePaper } from './paper/paperHandle';
import { rectRecord } from './rectRecord';
import { motionGlobals } from './scene/motionGlobals';
import { makeScene, scene3d } from './scene/sceneHandle';

/** The longest that the inventory prints is a full list. */
const maximumLabelLength = 1000;

/** Every name that a drawing program sees beside the language's own. */
export function drawingGlobals(init: DrawingRuntimeInit, queue: OpQueue, names: KeptNames) {
  return {
    ...speechGlobals(queue),
    screen: screenRecord(init.screen),
    ...markGlobals(init, queue),
    // `asLatest` hands back the same handle, or null when none was opened.
    paper: (options: unknown) => names.asLatest(openPaper(queue, options)),
    scene3d: (options: unknown) => names.asLatest(scene3d(queue, options)),
    ...motionGlobals(queue),
    ...changeGlobals(queue),
    ...nameGlobals(queue, names),
    range,
    lerp,
    rad,
    deg,
    polar,
  };
}

function speechGlobals(queue: OpQueue) {
  return {
    say(words: unknown): void {
      const text = textOf(words, maximumSayLength).trim();
      if (text) queue.emit({ op: 'say', text });
    },
    followups(asked: unknown): void {
      // A single question may come without a list around it.
      const questions = questionsAmong(Array.isArray(asked) ? asked : [asked], textOf);
      if (questions.length > 0) queue.emit({ op: 'followups', id: queue.newId('f'), questions });
    },
  };
}

function screenRecord({ w, h, free }: DrawingRuntimeInit['screen']) {
  // With no free area given, a box on the right is assumed: on a 1000 by 800 screen it is x 550, y
  // 144, 400 wide and 496 high.
  const area = free ?? { x: 0.55 * w, y: 0.18 * h, w: 0.4 * w, h: 0.62 * h };
  const freeRecord = Object.freeze(rectRecord(area.x, area.y, area.w, area.h));
  return Object.freeze({ w, h, width: w, height: h, cx: w / 2, cy: h / 2, free: freeRecord });
}

function changeGlobals(queue: OpQueue) {
  return {
    recolor(handle: unknown, wanted: unknown): void {
      const targets = idsOf(handle);
      if (targets.length === 0) queue.note('recolor takes one handle');
      // The empty fallback marks a word that `colorOr` does not know; it fails the `#` test below,
      // so the word goes out in an op as it was written.
      const color = colorOr(wanted, '');
      for (const target of targets) {
        // A part that is still queued can take its colour in place, which spares an op.
        const part = queue.queuedPart(target);
        // Only the op reaches the parts that hang from a group, and only the director knows the web's colour names.
        if (part && part.shape !== 'group' && color.startsWith('#')) part.color = color;
        else queue.emit({ op: 'recolor', target, color: textOf(wanted, maximumColorLength) });
      }
    },
    erase(handle: unknown): void {
      for (const target of idsOf(handle)) queue.emit({ op: 'erase', target });
    },
    startOver(): void {
      queue.emit({ op: 'clear' });
    },
  };
}

function nameGlobals(queue: OpQueue, names: KeptNames) {
  return {
    keep(name: unknown, handle: unknown): unknown {
      names.keep(name, handle);
      return handle;
    },
    get(nameArgument: unknown): object | null {
      // Read at label length, not name length, because `get` also finds things by their labels,
      // which may be longer than a kept name.
      const name = textOf(nameArgument, maximumLabelLength);
      const kept = names.get(name);
      if (!kept) {
        queue.note(`nothing is kept as "${name.slice(0, maximumNameLength)}"`);
        return null;
      }
      // Kept data has no methods, so a card or scene needs a working handle built anew from it.
      if (kept.kind === 'paper') return revivePaper(queue, kept);
      if (kept.kind === 'scene') return makeScene(queue, kept.id);
      // `first` is the part without its copies, while the record around it stands for all of them:
      // `idsOf` reads its `id` and then those in `copies`.
      const { copies, ...first } = kept;
      return Object.freeze(copies ? { ...first, first, copies } : first);
    },
  };
}
