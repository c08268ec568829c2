import type { DrawingBoard, DrawnItem } from './drawingBoard';
import { findLabelled, paperThing, partThing, stageOf, type Thing, thingOf, withCopies } from './labelledThings';
import { biggestPartsOf } from './modelParts';
import { type KeptHandle, maximumOpsPerTurn } from './protocol';

/** A program can keep one much-repeated part under a thousand names, and each would bring the whole list. */
const maximumCopies = maximumOpsPerTurn;

/** The names that a new turn starts with: those a program kept, and all that the inventory lets the brain infer. */
export function keptForSandbox(board: DrawingBoard): Record<string, KeptHandle> {
  const things = board.all('paperItem', 'part', 'mark').flatMap((drawn) => thingFrom(drawn) ?? []);
  const names = new Map([...board.kept].map(([name, handle]) => [name, upToDate(handle, things)]));
  const offer = (name: string, handle: KeptHandle) => {
    if (!names.has(name)) names.set(name, handle);
  };

  const card = board.all('paper').at(-1);
  if (card) offer('paper', { id: card.id, kind: 'paper', w: card.size[0], h: card.size[1], subtitle: !!card.subtitle });
  const scenes = board.all('scene');
  const scene = scenes.at(-1);
  if (scene) offer('scene', { id: scene.id, kind: 'scene' });
  for (const { id, sceneId, part } of scenes.flatMap(({ id }) => biggestPartsOf(board, id))) {
    offer(id, partThing(id, sceneId, part).handle);
  }

  // Oldest first, so that each card's labels take over from those before it. Marks stand on none, and rank last.
  const stages = [undefined, ...board.all('paper', 'scene').map(({ id }) => id)];
  for (const [rank, stage] of stages.entries()) {
    for (const [name, handle] of labelsAmong(things.filter((thing) => stageOf(thing.handle) === stage))) {
      const holder = names.get(name);
      const isHeld =
        holder && (!isThing(holder) || (stages.indexOf(stageOf(holder)) >= rank && !covers(handle, holder)));
      if (!isHeld) names.set(name, handle);
    }
  }
  return withinCopyLimit(names);
}

function thingFrom(drawn: DrawnItem): Thing | undefined {
  if (drawn.type === 'part') return partThing(drawn.id, drawn.sceneId, drawn.part, drawn.copyOf);
  if (drawn.type === 'paperItem') return paperThing(drawn.id, drawn.paperId, drawn.item);
  if (drawn.type !== 'mark' || !('text' in drawn.mark)) return undefined;
  return thingOf({ id: drawn.id, kind: 'mark', type: drawn.mark.kind }, drawn.mark.text);
}

/** The thing may have been moved since its name was kept, and some of its copies erased. */
function upToDate(kept: KeptHandle, things: Thing[]): KeptHandle {
  const handle = { ...kept, ...things.find((thing) => thing.handle.id === kept.id)?.handle };
  return withCopies(handle, kept.isRepeated ? things.filter(({ copyOf }) => copyOf === kept.id) : []);
}

/** Each label as it is printed, and in its plain form. */
function labelsAmong(things: Thing[]): [string, KeptHandle][] {
  const names = new Set(things.flatMap(({ label, plainLabel }) => [label, plainLabel]));
  return [...names].flatMap((name) => {
    const handle = findLabelled(things, name);
    return handle ? [[name, handle]] : [];
  });
}

function isThing({ kind }: KeptHandle): boolean {
  return kind !== 'paper' && kind !== 'scene';
}

function covers({ id, copies = [] }: KeptHandle, other: KeptHandle): boolean {
  return copies.length > 0 && (id === other.id || copies.some((copy) => copy.id === other.id));
}

function withinCopyLimit(names: Map<string, KeptHandle>): Record<string, KeptHandle> {
  let copyCount = 0;
  const fitting = [...names].filter(([, { copies }]) => {
    copyCount += copies?.length ?? 0;
    return !copies || copyCount <= maximumCopies;
  });
  return Object.fromEntries(fitting);
}
