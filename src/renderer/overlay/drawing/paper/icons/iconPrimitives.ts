/*
 * Builds the table from icon names to drawing steps, all in units of the 48-unit grid. The helpers
 * turn coordinates into plain step objects once, when the module loads, and every drawing of an
 * icon shares them, so they must not be changed in place. A list's order is also its stacking
 * order: the paper-filled head in `people` hides part of the person behind, and the car's wheels
 * cover its body. Outline strings need a single space between pairs, as a doubled one would add a
 * point at 0,0. `map(line)` passes an index too, which `line` ignores because it takes one
 * argument.
 */
import { bumpyOutline, gearPoints, heartPoints, pointAtAngle, starPoints } from '../style/outlines';
import { arc, blob, circle, curve, detail, ellipse, type IconPrimitive, line, polygon, rect } from './iconPrimitive';

/**
 * The centre of the grid, which `drawIcon` puts on the point it is given, so whatever is built
 * around it stays centred at every size. The gear's teeth, the brain's outline and the sun's rays
 * use it, while the star, the heart and the tree's crown pass centres of their own. The circles
 * that share this centre write 24, 24 out as numbers, so changing this value alone would pull the
 * gear's hole away from its teeth and the sun's disc away from its rays.
 */
const middle = { x: 24, y: 24 };

/**
 * Eight strokes, an eighth of a turn apart, each from 14 to 21 units out. Ray 0 runs from 38,24 to
 * 45,24, and ray 2 points down from 24,38 to 24,45, as y grows downward. The sun's disc has a
 * radius of 10, which leaves a gap of 4 before the rays, and 3 units stay free at the edge of the
 * grid. In the sun's list each ray is a step of its own, so `drawIcon` gives each a different
 * seed. This must stand above the map, which spreads it while the module loads.
 */
const sunRays = Array.from({ length: 8 }, (_, ray) =>
  line([14, 21].map((radius) => pointAtAngle(middle, (ray * Math.PI) / 4, radius))),
);

/** Each icon's steps, in the order a hand would draw them. */
export const iconPrimitives: ReadonlyMap<string, IconPrimitive[]> = new Map(
  Object.entries({
    person: [circle(24, 12.5, 13), arc(24, 43, 30, 32, 1, 2)],
    people: [circle(33, 14, 11), arc(33, 39, 24, 30, 1.36, 2), circle(17, 17, 13, 'paper'), arc(17, 43, 28, 30, 1, 2)],
    house: [polygon('8,22 24,8 40,22 40,42 8,42'), rect(20, 29, 8, 13, 0, 'tint')],
    store: [
      line('8,23 8,42 40,42 40,23'),
      polygon('9,7 39,7 44,18 4,18', 'tint'),
      ...[9, 19, 29, 39].map((x) => arc(x, 18, 10, 10, 0, 1)),
      line('19,42 19,30 29,30 29,42'),
    ],
    building: [
      rect(11, 4, 26, 40),
      ...[10, 21].flatMap((y) => [rect(15.5, y, 6, 6, 0, 'tint'), rect(26.5, y, 6, 6, 0, 'tint')]),
      line('20,44 20,34 28,34 28,44'),
    ],
    factory: [
      polygon('4,42 4,24 14,17 14,24 24,17 24,24 34,24 35,6 42,6 44,42'),
      rect(10, 30, 8, 6, 0, 'tint'),
      rect(24, 30, 8, 6, 0, 'tint'),
    ],
    server: [...[7, 19, 31].map((y) => rect(8, y, 32, 10, 2)), ...[12, 24, 36].map((y) => circle(14, y, 3, 'solid'))],
    database: [
      ellipse(24, 11, 32, 12, 'tint'),
      line('8,11 8,37'),
      line('40,11 40,37'),
      arc(24, 24, 32, 12, 0, 1),
      arc(24, 37, 32, 12, 0, 1),
    ],
    laptop: [rect(9, 9, 30, 22, 2.5, 'tint'), polygon('9,33 39,33 45,40 3,40')],
    phone: [rect(13, 4, 22, 40, 4), line('20,38.5 28,38.5'), line('22,9 26,9')],
    cloud: [
      blob(
        '12,21 13,14.5 19,10 26.5,10.5 31.5,16 32,18 33,18 39,18.5 44,23.5 45,30 41,35.5 35,37 24,37 12,37 6,35.5 3,30 4.5,24 9,21.3',
        'tint',
      ),
    ],
    coin: [
      circle(24, 24, 36, 'solid'),
      detail(circle(24, 24, 27, 'tint')),
      detail(curve('28,20 24,18.3 20.2,20.5 22,23.3 26,24.7 27.8,27.5 24,29.7 20,28')),
      detail(line('24,15.5 24,32.5')),
    ],
    money: [rect(3, 12, 42, 24, 2, 'tint'), circle(24, 24, 13), circle(9.5, 18, 2), circle(38.5, 30, 2)],
    card: [rect(4, 10, 40, 28, 4, 'tint'), rect(4, 16.5, 40, 3.5, 0, 'solid'), line('10,31 23,31')],
    cart: [line('3,8 10,8 16,32 38,32 44,14 11.5,14'), circle(19, 39.5, 6), circle(35, 39.5, 6)],
    document: [
      polygon('10,4 29,4 39,14 39,44 10,44'),
      line('29,4 29,14 39,14'),
      line('16,22 33,22'),
      line('16,29 33,29'),
      line('16,36 27,36'),
    ],
    chart: [
      line('5,5 5,42 44,42'),
      rect(11, 30, 7, 12, 0, 'tint'),
      rect(22.5, 21, 7, 21, 0, 'tint'),
      rect(34, 10, 7, 32, 0, 'tint'),
    ],
    gear: [polygon(gearPoints(middle, 19, 14, 8), 'tint'), circle(24, 24, 10, 'paper')],
    lock: [
      curve('15,21 15,14 18,7.5 24,5 30,7.5 33,14 33,21'),
      rect(9, 21, 30, 22, 3, 'tint'),
      circle(24, 30, 4.5, 'solid'),
      line('24,31 24,37'),
    ],
    key: [circle(12, 24, 18, 'tint'), line('21,24 45,24'), line('36,24 36,31'), line('44,24 44,33')],
    globe: [
      circle(24, 24, 40, 'tint'),
      ellipse(24, 24, 17, 40),
      line('4,24 44,24'),
      curve('8.5,12 24,14.5 39.5,12'),
      curve('8.5,36 24,33.5 39.5,36'),
    ],
    mail: [rect(4, 10, 40, 28, 2, 'tint'), line('5,12 24,27 43,12')],
    chat: [rect(4, 7, 40, 27, 7, 'tint'), line('13,34 11,43 23,34'), line('12,16.5 36,16.5'), line('12,24.5 28,24.5')],
    clock: [circle(24, 24, 39, 'tint'), line('24,24 24,11'), line('24,24 33,29')],
    calendar: [
      rect(6, 9, 36, 34, 3, 'tint'),
      line('6,19 42,19'),
      line('15,4 15,13'),
      line('33,4 33,13'),
      ...['13,27 16,27', '22.5,27 25.5,27', '32,27 35,27', '13,35 16,35', '22.5,35 25.5,35'].map(line),
    ],
    lightbulb: [
      blob('19,35 18,31 14,26 13,20 16.5,13 24,10 31.5,13 35,20 34,26 30,31 29,35', 'tint'),
      line('19,35 19,40.5 29,40.5 29,35'),
      line('21.5,45 26.5,45'),
      line('24,1 24,5.5'),
      line('6,8 10.5,11.5'),
      line('42,8 37.5,11.5'),
    ],
    star: [polygon(starPoints({ x: 24, y: 25.5 }, 20, 8.5, 5), 'tint')],
    check: [line('8,25 19,36 41,11')],
    cross: [line('10,10 38,38'), line('38,10 10,38')],
    warning: [polygon('24,5 44,41 4,41', 'tint'), line('24,16 24,29'), circle(24, 35, 3, 'solid')],
    rocket: [
      blob('24,2 30,9 32.5,19 31.5,29 30,35 24,35 18,35 16.5,29 15.5,19 18,9'),
      polygon('16,25 8,33 8,41 18,35', 'tint'),
      polygon('32,25 40,33 40,41 30,35', 'tint'),
      circle(24, 17, 7.5, 'tint'),
      line('20.5,39 24,47 27.5,39'),
    ],
    robot: [
      rect(9, 15, 30, 26, 5, 'tint'),
      circle(18, 25, 6.5, 'paper'),
      circle(30, 25, 6.5, 'paper'),
      line('24,15 24,8'),
      circle(24, 6, 4, 'solid'),
      line('18,34 30,34'),
      line('9,24 4.5,24 4.5,32 9,32'),
      line('39,24 43.5,24 43.5,32 39,32'),
    ],
    brain: [
      blob(bumpyOutline(middle, 18, 14.5, 10, 3), 'tint'),
      curve('24,8 22.5,17 25,25 23,33 24,40'),
      detail(curve('10,25 14,24 16,20 15,16')),
      detail(curve('38,23 34,24 32,28 33,32')),
    ],
    car: [
      polygon('3,34 3,25 9,22 14,12 30,12 37,22 45,25 45,34', 'tint'),
      line('22,12 22,22'),
      line('9,22 37,22'),
      circle(13, 35, 9, 'paper'),
      circle(35, 35, 9, 'paper'),
    ],
    truck: [
      rect(3, 10, 26, 23, 0, 'tint'),
      line('29,17 38,17 45,25 45,33 29,33'),
      circle(12, 36, 9, 'paper'),
      circle(36, 36, 9, 'paper'),
    ],
    plane: [
      polygon(
        '24,2 27,7 27,18 45,28 45,32 27,27 26.5,38 33,42 33,45 24,43 15,45 15,42 21.5,38 21,27 3,32 3,28 21,18 21,7',
        'tint',
      ),
    ],
    heart: [blob(heartPoints({ x: 24, y: 23 }, 1.15), 'tint')],
    book: [
      polygon('24,13 16,9.5 4,9 4,36 16,36.5 24,40', 'tint'),
      polygon('24,13 32,9.5 44,9 44,36 32,36.5 24,40', 'tint'),
      line('9.5,18 18.5,19.5'),
      line('29.5,19.5 38.5,18'),
    ],
    code: [line('14,13 3,24 14,35'), line('34,13 45,24 34,35'), line('28,8 20,40')],
    search: [circle(20, 20, 28, 'tint'), line('30.5,30.5 43,43')],
    sun: [circle(24, 24, 20, 'solid'), ...sunRays],
    planet: [circle(24, 24, 27, 'tint'), curve('10.5,24 4,29.5 3,33 10,33.5 25,28.5 39,21 45,15.5 42,13.5 34,15')],
    drop: [blob('24,4 30,13 36,23 37.5,32 33,40.5 24,44 15,40.5 10.5,32 12,23 18,13', 'tint')],
    tree: [
      blob(bumpyOutline({ x: 24, y: 18 }, 13.5, 11.5, 7, 3.5), 'tint'),
      line('24,45 24,20'),
      line('24,28 30,21.5'),
    ],
    mountain: [polygon('2,40 18,8 28,27 34,18 46,40', 'tint'), line('12,20 15.5,23.5 18.5,19.5 22,23 24,19.5')],
    fire: [
      blob('23,3 29,10 35,19 38,30 34,40 24,44.5 14,40 10,30 12.5,21 15,17 17.5,22.5 21.5,15', 'tint'),
      curve('21,43.5 18.5,37 24,28.5 29.5,37 27,43.5'),
    ],
    bolt: [polygon('29,3 9,27 22,27 18,45 39,20 26,20', 'tint')],
    dot: [circle(24, 24, 26, 'solid')],
  }),
);
