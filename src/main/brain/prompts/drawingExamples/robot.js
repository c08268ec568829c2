/**
 * Builds a robot from simple solids, each group of parts following the spoken line that introduces
 * it. The second coordinate is height: feet at 0.1, body at 1.5, head at 2.5.
 */
const s = scene3d({ title: 'a little robot' });
say('it starts with a sturdy painted body.');
// Stored by name, so that a later program can fetch it with get('body'), as the repainting example
// does.
keep('body', s.roundedBox([1.1, 1.2, 0.7], { pos: [0, 1.5, 0], color: 'white', material: 'paint', label: 'body' }));
s.roundedBox([0.7, 0.8, 0.2], { pos: [0, 1.5, -0.42], color: 'charcoal', material: 'plastic' });
say('two steel legs stand on rubber feet.');
for (const x of [-0.3, 0.3]) {
  s.cylinder([0.13, 0.8], { pos: [x, 0.55, 0], material: 'steel' });
  s.roundedBox([0.4, 0.2, 0.6], { pos: [x, 0.1, 0.08], color: 'black', material: 'rubber' });
}
say('the head goes on, and its eyes light up.');
s.cylinder([0.14, 0.2], { pos: [0, 2.15, 0], material: 'chrome' });
s.roundedBox([0.85, 0.6, 0.65], { pos: [0, 2.5, 0], color: 'white', material: 'paint' });
s.sphere(0.09, { pos: [0.2, 2.53, 0.35], color: 'cyan', material: 'glow', mirror: 'x', label: 'eyes' });
say('and its arms swing from the shoulders.');
for (const side of [-1, 1]) {
  // The group's origin is the shoulder and the arm hangs 0.5 below it, so swinging the group turns
  // the arm about the shoulder, not about its own middle.
  const arm = s.group({ pos: [side * 0.7, 1.95, 0] });
  s.sphere(0.17, { parent: arm, material: 'chrome' });
  s.capsule([0.11, 0.9], { parent: arm, pos: [0, -0.5, 0], material: 'steel' });
  // The two sides get different phases, so the arms do not swing in step.
  animate(arm, { swing: { axis: 'x', degrees: 25, phase: side < 0 ? 0 : 0.5 } });
}
followups(['can you make it red?', 'how would it walk?']);
