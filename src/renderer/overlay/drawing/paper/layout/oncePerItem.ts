/**
 * While one item glides the whole card is laid out in every frame, and the work for the others need not be done
 * again. The result is kept for as long as the item and its settings stay the same. It is shared: never change it.
 */
export function oncePerItem<Item extends object, Settings extends unknown[], Result>(
  work: (item: Item, ...settings: Settings) => Result,
): (item: Item, ...settings: Settings) => Result {
  const results = new WeakMap<Item, { settings: Settings; result: Result }>();
  return (item, ...settings) => {
    const known = results.get(item);
    if (known && areSame(known.settings, settings)) return known.result;
    const result = work(item, ...settings);
    results.set(item, { settings, result });
    return result;
  };
}

function areSame(first: unknown[], second: unknown[]): boolean {
  for (let index = 0; index < first.length; index++) if (first[index] !== second[index]) return false;
  return true;
}
