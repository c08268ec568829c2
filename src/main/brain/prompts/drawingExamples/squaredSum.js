/**
 * Shows the expansion of (a + b)² twice: as three lines of algebra, then as a square cut into four
 * pieces.
 */
const p = paper({ title: 'squaring a sum' });
const working = p.stack({ x: p.area.left + 230, top: p.area.top + 100, gap: 40 });
say('squaring means multiplying the sum by itself.');
working.math('(a + b)(a + b)');
say('every term meets every term, giving four products.');
working.math('a² + ab + ab + b²');
say('the middle two match, so you get two a b.');
p.highlight(working.math('a² + 2ab + b²'), { style: 'box', color: 'green' });
say("it's really one square cut into four pieces.");
/**
 * Index 0 stands for a and index 1 for b, along both axes.
 */
const sides = [220, 120];
const names = ['a²', 'ab', 'b²'];
const colors = ['blue', 'green', 'orange'];
for (const row of [0, 1]) {
  for (const column of [0, 1]) {
    // Positions are centres. Column 1 sits at cx + 70 + 220 + 60 = cx + 350, so its left edge is
    // cx + 290, just where column 0 ends.
    const x = p.area.cx + 70 + column * sides[0] + sides[column] / 2;
    const y = p.area.top + 60 + row * sides[0] + sides[row] / 2;
    // row + column gives 0, 1, 1, 2, so the two mixed pieces share one name and colour.
    p.shape('rect', { x, y, w: sides[column], h: sides[row], fill: 'soft', color: colors[row + column] });
    p.text(x, y, names[row + column], { size: 'large' });
  }
}
followups(['what about a minus b?', 'try it with numbers']);
