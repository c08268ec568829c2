import { isFiniteNumber } from '@common/numbers';
import { type KeptHandle, maximumNameLength } from '../protocol';
import { idOf, numberOr, type Options, optionsOf, textOf } from './arguments';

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

  constructor(inherited: Record<string, KeptHandle>) {
    this.all = new Map(Object.entries(inherited));
  }

  get(name: string): KeptHandle | undefined {
    return this.all.get(name);
  }

  keep(nameArgument: unknown, handle: unknown): void {
    const name = textOf(nameArgument, maximumNameLength);
    const id = idOf(handle);
    if (!name || id === null) return;
    const data = handleData(id, optionsOf(handle));
    this.all.set(name, data);
    this.keptNow.set(name, data);
  }

  /** Makes a new card or scene what "paper" or "scene" names. For later turns the director does the same. */
  asLatest<Stage extends { id: string; kind: string }>(stage: Stage | null): Stage | null {
    if (stage) this.all.set(stage.kind, handleData(stage.id, stage));
    return stage;
  }

  /** A beat's top-level names count as kept too, but never push out a name that is taken. */
  offer(named: Options): void {
    for (const [name, value] of Object.entries(named)) {
      if (kindsKeptUnasked.has(optionsOf(value).kind) && !this.all.has(name)) this.keep(name, value);
    }
  }

  takeKeptNow(): Record<string, KeptHandle> {
    const kept = Object.fromEntries(this.keptNow);
    this.keptNow.clear();
    return kept;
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
  if (data.kind === 'paper') data.subtitle = numberOr(optionsOf(handle.area).top, 0) > subtitledAreaTop;
  return data;
}
