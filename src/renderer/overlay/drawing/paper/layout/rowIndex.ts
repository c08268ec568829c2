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
    const firstRow = rowAt(box.y);
    for (let row = firstRow; row <= rowAt(box.y + box.height); row++) {
      for (const thing of this.rows.get(row) ?? []) {
        // A tall thing is filed in many rows, and is taken from the first that it shares with the box.
        if (rectsOverlap(box, thing.box) && row === Math.max(firstRow, rowAt(thing.box.y))) found.push(thing);
      }
    }
    return found;
  }
}
