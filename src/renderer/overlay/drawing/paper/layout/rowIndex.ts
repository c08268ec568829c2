import { type Rect, rectsOverlap } from '@common/geometry/rect';

const rowHeight = 64;

function rowAt(y: number): number {
  return Math.floor(y / rowHeight);
}

/** Things filed by the rows of the card that they touch, so that a box is tried only against its neighbours. */
export class RowIndex<Thing extends { box: Rect }> {
  private readonly rows = new Map<number, Thing[]>();

  add(thing: Thing): void {
    const { y, height } = thing.box;
    for (let row = rowAt(y); row <= rowAt(y + height); row++) {
      const things = this.rows.get(row);
      if (things) things.push(thing);
      else this.rows.set(row, [thing]);
    }
  }

  overlapping(box: Rect): Thing[] {
    const found: Thing[] = [];
    for (let row = rowAt(box.y); row <= rowAt(box.y + box.height); row++) {
      for (const thing of this.rows.get(row) ?? []) {
        if (rectsOverlap(box, thing.box) && !found.includes(thing)) found.push(thing);
      }
    }
    return found;
  }
}
