/** In several beats, since one beat can hand over only so much. */
const inBeats = (count: number, code: string) => `say('more.');\n${code}\n`.repeat(count);

/** Each stays within every count of items, and would hold the overlay for many seconds if its cost went unbounded. */
export const costlyPrograms = {
  hatching: `const p = paper(); const z = range(39).map((i) => [-2000 + i * 180, i % 2 ? 5000 : -2000]);
    ${inBeats(1, "range(260).forEach(() => p.shape('polygon', { points: z, fill: 'hatch' }));")}`,
  dashes: `const z = range(68).map((i) => [i % 2 ? 1430 : 10, 20 + i * 12]);
    ${inBeats(1, 'range(80).forEach(() => path(z, { dashed: true }));')}`,
  tubes: `const s = scene3d(); const z = range(150).map((i) => [i % 7, i % 11, i % 13]); let row = 0;
    ${inBeats(15, 's.tube(z, { pos: [0, 0, 14 * row++], copies: { count: 60, step: [8, 0, 0] } });')}`,
  glowRings: `const s = scene3d(); let row = 0;
    ${inBeats(15, "s.ring([0.7, 1], { material: 'glow', pos: [0, 0.06 * row++, 0], copies: { count: 60, step: [0, 0.001, 0] } });")}`,
};
