/**
 * Works through a 2×2 matrix product on a paper card. The two factors and an empty frame for the
 * product come first; then two coloured bands move to the row and column in hand, while solve
 * writes the sum below and its total into the frame.
 */
const p = paper({ title: 'multiplying matrices' });
const y = p.area.top + 110;
/**
 * Returns the centres of the four cells, row by row. An empty list of values draws the brackets
 * alone, which is how the answer frame is made.
 */
function matrix(x, values) {
  for (const side of [-80, 80]) {
    p.shape('line', { from: [x + side, y - 70], to: [x + side, y + 70] });
    // For side -80 the tick runs from x - 80 to x - 64, so it points inwards; the right side
    // mirrors it.
    for (const end of [y - 70, y + 70]) p.shape('line', { from: [x + side, end], to: [x + side * 0.8, end] });
  }
  // Index 2 is even and not below 2, so it lands at x - 35, y + 35: bottom left.
  const cells = [0, 1, 2, 3].map((i) => [x + (i % 2 ? 35 : -35), y + (i < 2 ? -35 : 35)]);
  for (const [i, value] of values.entries()) p.text(...cells[i], value, { size: 'large' });
  return cells;
}
const [a, b, c] = [p.area.cx - 280, p.area.cx, p.area.cx + 280];
say('two matrices, and four answers to fill in.');
matrix(a, [1, 2, 3, 4]);
p.math((a + b) / 2, y, '×');
matrix(b, [5, 6, 7, 8]);
p.math((b + c) / 2, y, '=');
const answers = matrix(c, []);
say('each answer pairs one row with one column.');
/**
 * The bands centre on the same offsets of 35 as the cells, so each later move shifts a band by 70,
 * one row or column.
 */
const rowBand = p.shape('rect', { x: a, y: y - 35, w: 140, h: 60, fill: 'soft', color: 'blue' });
const columnBand = p.shape('rect', { x: b - 35, y, w: 60, h: 130, fill: 'soft', color: 'orange' });
const working = p.stack({ top: y + 105, gap: 16 });
function solve(i, products, total) {
  working.math(`${products} = ${total}`);
  p.text(...answers[i], total, { size: 'large', color: 'green' });
}
say('multiply the pairs and add them: nineteen.');
solve(0, '1×5 + 2×7', 19);
say('same row, next column, makes twenty two.');
move(columnBand, { to: [b + 35, y] });
solve(1, '1×6 + 2×8', 22);
say('second row, first column, makes forty three.');
move(rowBand, { to: [a, y + 35] });
move(columnBand, { to: [b - 35, y] });
solve(2, '3×5 + 4×7', 43);
say('and the last pair makes fifty.');
move(columnBand, { to: [b + 35, y] });
solve(3, '3×6 + 4×8', 50);
followups(['does the order matter?', 'what about bigger matrices?', 'give me one to try']);
