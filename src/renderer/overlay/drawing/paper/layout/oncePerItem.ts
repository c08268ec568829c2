/**
 * While one item glides the whole card is laid out in every frame, and the others need not be measured each time.
 * The result is kept for as long as the item and its settings stay the same. It is shared: never change it.
 */
export function oncePerItem<Item extends object, Settings extends unknown[], Result>(
  work: (item: Item, ...settings: Settings) => Result,
): (item: Item, ...settings: Settings) => Result {
  const results = new WeakMap<Item, { settings: Settings; result: Result }>();
  return (item, ...settings) => {
    const known = results.get(item);
    if (known?.settings.every((setting, index) => setting === settings[index])) return known.result;
    const result = work(item, ...settings);
    results.set(item, { settings, result });
    return result;
  };
}
