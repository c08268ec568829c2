// Talks through an email by marking its dates, costs and request on the screen, then charts budget
// against quote in the free space beside it. Each find names text that the email must show.
startOver();
say('maya has the dates for the lisbon offsite.');
underline(find('14 to 16 May'));
say('the venue and the hotel came in under budget.');
highlight(find('€3,600'));
highlight(find('€4,680'));
say('the flights did not.');
circle(find('€6,150'), { label: '€950 over' });
say('side by side, the gap is easy to see.');
const p = paper({ title: 'budget and quote', size: [640, 520], at: screen.free });
const floor = p.area.bottom - 60;
const costs = [
  ['venue', 4000, 3600],
  ['flights', 5200, 6150],
  ['hotel', 4800, 4680],
];
costs.forEach(([name, budget, quote], index) => {
  const x = p.area.cx + (index - 1) * 180;
  const color = quote > budget ? 'red' : 'green';
  // Height is euros / 24 and the offset is half of that, so €4,800 is 200 high and sits 100 above
  // the floor. Change both divisors together.
  const bar = (shift, euros, look) =>
    p.shape('rect', { x: x + shift, y: floor - euros / 48, w: 54, h: euros / 24, ...look });
  bar(-31, budget, { fill: 'hatch', color: 'gray' });
  bar(31, quote, { fill: 'soft', color });
  p.text(x, floor + 34, name, { size: 30 });
  // Flights give 6150 - 5200, so "+€950", which matches the label circled in the email; the hotel
  // gives "-€120".
  const gap = `${quote > budget ? '+' : '-'}€${Math.abs(quote - budget)}`;
  p.text(x, floor - Math.max(budget, quote) / 24 - 32, gap, { size: 30, color });
});
say('so she needs your approval by friday.');
box(find('approve the difference by Friday'), { pad: 4 });
followups(['how do i reply?', 'what else can you draw?']);
