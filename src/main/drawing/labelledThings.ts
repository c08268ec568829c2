import type { PaperItem } from '@common/drawing/paperItem';
import type { KeptHandle, RequestedPart } from './protocol';

// How a label leads to a thing. The director uses it for what earlier turns drew, the runtime for its own turn.

export interface Thing {
  handle: KeptHandle;
  /** As the inventory prints it; empty when there is none. */
  label: string;
  plainLabel: string;
  copyOf?: string;
}

/** What stays of a name when case and spacing do not count. */
export function plainName(name: string): string {
  return name.trim().replace(/\s+/g, ' ').toLowerCase();
}

export function thingOf(handle: KeptHandle, label = '', copyOf?: string): Thing {
  return { handle, label, plainLabel: plainName(label), copyOf };
}

export function partThing(id: string, scene: string, part: RequestedPart, copyOf?: string): Thing {
  const { shape, position: pos, label } = part;
  return thingOf({ id, kind: 'part', scene, shape, pos, x: pos[0], y: pos[1] }, label, copyOf);
}

export function paperThing(id: string, paper: string, item: PaperItem): Thing {
  const place = 'x' in item && { x: item.x, y: item.y };
  return thingOf({ id, kind: 'paperItem', paper, type: item.kind, ...place }, labelOf(item));
}

export function labelOf(item: PaperItem): string | undefined {
  if (item.kind === 'text') return item.text;
  if (item.kind === 'math') return item.expr;
  if (item.kind === 'list') return item.items.join(' / ');
  return 'label' in item ? item.label : undefined;
}

/** The card or scene that a thing is on. */
export function stageOf({ paper, scene }: KeptHandle): string | undefined {
  return paper ?? scene;
}

/** Among the things of one card or scene. A model writes a label once, however many parts bear it, so it means them all. */
export function findLabelled(things: readonly Thing[], name: string): KeptHandle | undefined {
  const plain = plainName(name);
  const bearers = things.filter(({ plainLabel }) => plainLabel && plainLabel === plain);
  const first = bearers.find(({ label }) => label === name) ?? bearers[0];
  if (first?.handle.kind !== 'part') return first?.handle;

  const ids = new Set<string | undefined>(bearers.map(({ handle }) => handle.id));
  const others = things.filter((thing) => thing !== first && (ids.has(thing.handle.id) || ids.has(thing.copyOf)));
  return withCopies(first.handle, others);
}

export function withCopies(handle: KeptHandle, copies: readonly Thing[]): KeptHandle {
  return copies.length > 0 ? { ...handle, copies: copies.map((copy) => copy.handle) } : handle;
}
