/** The items of which any text holds what was searched for, whatever its letter case. */
export function matching<Item>(items: Item[], searchText: string, textsOf: (item: Item) => (string | null)[]): Item[] {
  const wanted = searchText.trim().toLowerCase();
  return items.filter((item) => textsOf(item).some((text) => text?.toLowerCase().includes(wanted)));
}
