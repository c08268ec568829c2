// Shows three kinds of drawing as nodes 240 apart, with place running from -1 on the left to 1 on
// the right, each after its spoken line.
startOver();
const p = paper({ title: 'what i can draw', size: [800, 340] });
const show = (place, label, icon, color) =>
  p.node(p.area.cx + place * 240, p.area.cy, label, { icon, color, size: 'large' });
say('i can sketch how something works.');
show(-1, 'diagrams', 'lightbulb', 'orange');
say('i can work through the numbers.');
show(0, 'maths', 'chart', 'blue');
say('or build a model that you can turn.');
show(1, '3-d models', 'gear', 'green');
followups(['how does a web page load?', 'explain compound interest', 'how does an engine work?']);
