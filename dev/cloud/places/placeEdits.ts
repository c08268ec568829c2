import type { PlaceThingOf } from '@common/places/placeThing';
import { isSameName, normalizedName } from '@main/places/names';
import { shortId } from '../frame/shortId';
import type { ListChanges } from './placeRequests';
import { type StoredPlace, type StoredThing, touch } from './storedPlace';

type ListBody = PlaceThingOf<'list'>['body'];

/** Answers with the entries that named no item. Adding what is already there only unticks it. */
export function changeList(list: ListBody, { add, check, uncheck, remove, clearChecked }: ListChanges): string[] {
  for (const text of add) {
    const present = list.items.find((item) => isSameName(item.text, text));
    if (present) present.done = false;
    else list.items.push({ id: shortId('row'), text, done: false });
  }

  const unmatched: string[] = [];
  const itemsNamed = (entries: string[]) =>
    entries.flatMap((entry) => {
      const item = findItem(list, entry);
      if (!item) unmatched.push(entry);
      return item ?? [];
    });
  for (const item of itemsNamed(check)) item.done = true;
  for (const item of itemsNamed(uncheck)) item.done = false;
  const removed = itemsNamed(remove);
  list.items = list.items.filter((item) => !removed.includes(item) && !(clearChecked && item.done));
  return unmatched;
}

/** "milk" also names "oat milk", as long as it names nothing else. */
function findItem({ items }: ListBody, entry: string) {
  const key = normalizedName(entry);
  const partly = key ? items.filter(({ text }) => normalizedName(text).includes(key)) : [];
  const exact = items.find(({ id, text }) => id === entry || isSameName(text, entry));
  return exact ?? (partly.length === 1 ? partly[0] : undefined);
}

/** A title names one thing of its kind in a place, so a newcomer whose title is taken gets a number. */
export function adoptThing(place: StoredPlace, thing: StoredThing): void {
  const { title } = thing;
  const isTaken = () => place.things.some((held) => held.kind === thing.kind && isSameName(held.title, thing.title));
  for (let number = 2; isTaken(); number++) thing.title = `${title} ${number}`;
  place.things.push(thing);
  touch(place);
}

export function mergePlaces(source: StoredPlace, target: StoredPlace): void {
  for (const thing of source.things) adoptThing(target, thing);
  target.loops.push(...source.loops);
  target.trail = [...target.trail, ...source.trail].sort((first, second) => second.at.localeCompare(first.at));
  if (!target.state) Object.assign(target, { state: source.state, stateAt: source.stateAt });
  if (!target.next) Object.assign(target, { next: source.next, nextDueAt: source.nextDueAt });
  touch(target);
}
