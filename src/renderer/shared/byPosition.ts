/** Keys for a list that only ever changes at its end, and whose items can repeat. */
export function byPosition<Item>(items: readonly Item[]): [key: number, item: Item][] {
  return [...items.entries()];
}
