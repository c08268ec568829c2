/*
 * Opens cards, or takes up ones already on screen, and gives a program a frozen object to draw on
 * them with. Opening reads the loose options, sends a 'paper' op through the queue and builds the
 * handle if the queue takes it. Reviving sends nothing. Both ways end in `makePaper`, where the
 * bound drawing functions share one `PaperSheet`, so words placed by one are known to the next.
 */
import { isFiniteNumber } from '@common/numbers';
import { cardSizeOf, maximumPaperLengths as lengths } from '../../paperLimits';
import type { KeptHandle } from '../../protocol';
import { numberOr, optionsOf, textOf } from '../arguments';
import type { OpQueue } from '../opQueue';
import { column, cycle, flow, grid, row } from './arrangements';
import { arrow, crossOut, divider, highlight, list, math, node, text } from './itemMethods';
import { optionalText } from './paperOptions';
import { type PaperFacts, PaperSheet } from './paperSheet';
import { shape } from './shapeMethod';
import { compare, stack } from './stacks';

type PaperMethod = (sheet: PaperSheet, ...values: unknown[]) => unknown;
type PaperHandle = ReturnType<typeof makePaper>;

/**
 * The keys become the method names on the handle, so renaming a function in this table renames it
 * for programs too.
 */
const methods = Object.entries<PaperMethod>({
  ...{ node, arrow, text, list, math, shape, highlight, crossOut, divider },
  ...{ grid, row, column, flow, cycle, compare, stack },
});

export function openPaper(queue: OpQueue, optionsArgument: unknown): PaperHandle | null {
  const options = optionsOf(optionsArgument);
  const id = queue.newId('p');
  const title = textOf(options.title, lengths.title);
  const subtitle = optionalText(options.subtitle, lengths.subtitle);
  const header = optionalText(options.header, lengths.header);
  const size = cardSizeOf(options.size);
  // A refused op yields null, so no handle exists for a card that was not sent.
  if (!queue.emit({ op: 'paper', id, title, subtitle, header, at: placeOf(options.at), size })) return null;
  return makePaper(queue, { id, w: size[0], h: size[1], subtitle: subtitle !== undefined });
}

/** A handle for a card that is already up. */
export function revivePaper(queue: OpQueue, kept: KeptHandle): PaperHandle {
  const [w, h] = cardSizeOf([kept.w, kept.h]);
  return makePaper(queue, { id: kept.id, w, h, subtitle: kept.subtitle === true });
}

/**
 * A finite `x` decides: { y: 200 } alone still gives 'center'.
 */
function placeOf(at: unknown) {
  const { x, y, w, width } = optionsOf(at);
  return isFiniteNumber(x) ? { x, y: numberOr(y, undefined), w: numberOr(w, numberOr(width, undefined)) } : 'center';
}

function makePaper(queue: OpQueue, facts: PaperFacts) {
  const sheet = new PaperSheet(facts, queue);
  const { id, w, h } = facts;
  const { area } = sheet;
  // Binding lets a program detach a method and call it alone.
  const bound = Object.fromEntries(methods.map(([name, method]) => [name, method.bind(null, sheet)]));
  // `cy` is the middle of the writable area: with h = 400 and no subtitle it is 236, not 200.
  return Object.freeze({ ...bound, id, kind: 'paper', w, h, width: w, height: h, area, cx: w / 2, cy: area.cy });
}
