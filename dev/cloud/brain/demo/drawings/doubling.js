/**
 * Works through the rule of 72 in three stacked lines, speaking before each one, and checks the
 * estimate of ten years against 1.07¹⁰.
 */
const p = paper({ title: 'the rule of 72', size: [700, 480] });
const working = p.stack({ x: p.area.cx, top: p.area.top + 50, gap: 36 });
say('divide seventy-two by the rate.');
working.math('years ≈ 72 ÷ rate', { size: 44 });
say("at seven percent, that's about ten years.");
p.highlight(working.math('72 ÷ 7 ≈ 10', { size: 44, color: 'green' }), { style: 'box', color: 'green' });
say('and the exact sum agrees.');
working.math('1.07¹⁰ ≈ 1.97', { size: 44 });
followups(['how does an engine work?', 'how does a web page load?']);
