import { isFiniteNumber } from '@common/numbers';
import { findLabelled, paperThing, partThing, plainName, stageOf, type Thing } from '../labelledThings';
import { type KeptHandle, maximumNameLength } from '../protocol';
import { copiesIn, idOf, idsOf, numberOr, type Options, optionsOf, textOf } from './arguments';
import type { OpQueue } from './opQueue';

const textFields = ['kind', 'scene', 'paper', 'type', 'shape'] as const;
const numberFields = ['x', 'y', 'w', 'h'] as const;
/** Cards and scenes are left out: they are reached as "paper" and "scene". */
const kindsKeptUnasked = new Set<unknown>(['part', 'paperItem', 'mark']);
/** Only a subtitle pushes a card's drawing area below this. */
const subtitledAreaTop = 120;

/** The names under which a program finds its things again, in later beats and later turns. */
export class KeptNames {
  private readonly all: Map<string, KeptHandle>;
  private readonly keptNow = new Map<string, KeptHandle>();
  /** The cards and scenes of this turn, oldest first. */
  private readonly opened: (string | undefined)[] = [];

  constructor(
    inherited: Record<string, KeptHandle>,
    private readonly queue: OpQueue,
  ) {
    this.all = new Map(Object.entries(inherited));
  }

  get(name: string): KeptHandle | undefined {
    const { all } = this;
    const holder = all.get(name) ?? all.get(name.slice(0, maximumNameLength)) ?? all.get(plainName(name));
    if (holder && !this.givesWay(holder, this.opened.at(-1))) return holder;
    const labelled = this.labelledThisTurn(name);
    return labelled && (!holder || this.givesWay(holder, stageOf(labelled))) ? labelled : holder;
  }

  keep(nameArgument: unknown, handle: unknown): void {
    const name = textOf(nameArgument, maximumNameLength);
    const id = idOf(handle);
    if (!name || id === null) return;
    const data = handleData(id, optionsOf(handle));
    const copies = data.isRepeated && copiesIn(handle).map((copy) => handleData(idOf(copy) ?? '', optionsOf(copy)));
    this.all.set(name, copies ? { ...data, copies } : data);
    this.keptNow.set(name, data);
  }

  /** Makes a new card or scene what "paper" or "scene" names. For later turns the director does the same. */
  asLatest<Stage extends { id: string; kind: string }>(stage: Stage | null): Stage | null {
    if (!stage) return null;
    this.all.set(stage.kind, handleData(stage.id, stage));
    this.opened.push(stage.id);
    return stage;
  }

  /** A beat's top-level names count as kept too, but a name that is taken must give way first. */
  offer(named: Options): void {
    for (const [name, value] of Object.entries(named)) {
      const handle = optionsOf(value);
      if (!kindsKeptUnasked.has(handle.kind)) continue;
      const holder = this.all.get(name);
      if (!holder || this.givesWay(holder, stageOf(handleData('', handle)))) this.keep(name, value);
    }
  }

  takeKeptNow(): Record<string, KeptHandle> {
    const kept = Object.fromEntries(this.keptNow);
    this.keptNow.clear();
    return kept;
  }

  /** A thing loses its name to one on a newer card or scene, and once it is erased to any other. */
  private givesWay(holder: KeptHandle, stage: string | undefined): boolean {
    if (idsOf(holder).every((id) => this.queue.erased.has(id))) return true;
    return kindsKeptUnasked.has(holder.kind) && this.opened.indexOf(stage) > this.opened.indexOf(stageOf(holder));
  }

  private labelledThisTurn(name: string): KeptHandle | undefined {
    const things = this.queue.made
      .filter(({ id }) => !this.queue.erased.has(id))
      .map(
        (op): Thing =>
          op.op === 'part' ? partThing(op.id, op.scene, op.part, op.part.copyOf) : paperThing(op.id, op.paper, op.item),
      );
    const plain = plainName(name);
    const [newest] = things
      .flatMap(({ handle, plainLabel }) => (plainLabel === plain ? [stageOf(handle)] : []))
      .sort((first, second) => this.opened.indexOf(second) - this.opened.indexOf(first));
    return findLabelled(
      things.filter(({ handle }) => stageOf(handle) === newest),
      name,
    );
  }
}

function handleData(id: string, handle: Options): KeptHandle {
  const data: KeptHandle = { id };
  for (const field of textFields) {
    const value = handle[field];
    if (typeof value === 'string') data[field] = value;
  }
  for (const field of numberFields) {
    const value = handle[field];
    if (isFiniteNumber(value)) data[field] = value;
  }
  if (Array.isArray(handle.pos)) data.pos = handle.pos.slice(0, 3).map((value) => numberOr(value, 0));
  if (copiesIn(handle).length > 0) data.isRepeated = true;
  if (data.kind === 'paper') data.subtitle = numberOr(optionsOf(handle.area).top, 0) > subtitledAreaTop;
  return data;
}
