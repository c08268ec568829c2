/**
 * Recolours the part that the robot program kept as 'body', and adds a pulsing antenna to the
 * existing scene.
 */
const s = get('scene');
say('a fresh coat of red for the body.');
recolor(get('body'), 'red');
say('and an antenna, with a light on top.');
s.rod([0, 2.8, 0], [0, 3.25, 0], { radius: 0.025, material: 'chrome' });
animate(s.sphere(0.09, { pos: [0, 3.33, 0], color: 'red', material: 'glow' }), { pulse: true });
