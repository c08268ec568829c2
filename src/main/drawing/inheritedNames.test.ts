/*
 * Checks which drawn thing a name or label reaches, mostly from a later turn. Programs run one per
 * turn on a shared DrawingStudio, and the last one changes something through get(). The target ids
 * and counts of the resulting recolor, erase and move items then show what get() found, and the
 * notes show whether anything was left out. The board inside the studio carries the state from
 * turn to turn, so the order of the programs matters.
 */
import { DrawingStudio } from '@dev/testing/underTest/drawingStudio';
import { describe, expect, it } from 'vitest';

/** The last of several turns. */
async function lastOf(...programs: string[]) {
  const studio = new DrawingStudio();
  for (const program of programs.slice(0, -1)) await studio.draw(program);
  // The result holds the items of this turn alone, so the counts below leave out what the earlier
  // programs drew.
  return studio.draw(programs.at(-1) ?? '');
}

describe('a repeated part', () => {
  // A count of 3 means the first box and two copies, hence 2 for `copies` and `copies[1]` as the
  // last one. The capital in the label shows that get('blades') ignores case.
  const fan = `const s = scene3d(); s.sphere(1)\nconst vanes = s.box([1, 1, 1], { around: { count: 3 }, label: 'Blades' })`;

  it.each([
    ['its label', fan, `get('blades')`, 3],
    ['its name', fan, `get('vanes')`, 3],
    ['the list of its copies', fan, `get('blades').copies`, 2],
    ['the first alone', fan, `get('vanes').first`, 1],
    ['one copy', fan, `get('vanes').copies[1]`, 1],
    ['a name kept for the first alone', `${fan}; keep('one', vanes.first)`, `get('one')`, 1],
    ['its name, less a copy that was erased', `${fan}; erase(vanes.copies[0])`, `get('vanes')`, 2],
    ['a label given later', `${fan}\nsay('now')\ns.label(vanes, 'rotor')`, `get('rotor')`, 3],
    [
      'a label shared in a loop',
      `const s = scene3d(); range(2).map(() => s.box(1, { mirror: 'x', label: 'legs' }))`,
      `get('legs')`,
      4,
    ],
    ["a rocket's label", 'scene3d().rocket({ fins: 4 })', `get('fins')`, 4],
    ["a molecule's label", `scene3d().molecule('CH4')`, `get('hydrogen')`, 4],
    ["a crystal's label", `scene3d().lattice('nacl', 3)`, `get('chloride')`, 13],
  ])('is recoloured and erased in a later turn through %s', async (_way, model, target, count) => {
    // Recolouring has to come first, because erasing takes the target off the board.
    const { all, notes } = await lastOf(model, `recolor(${target}, 'red'); erase(${target})`);
    expect([all('recolor').length, all('erase').length, notes]).toEqual([count, count, '']);
  });

  it.each(['vanes', `get('vanes')`, `get('blades')`])('is recoloured in its own turn through %s', async (target) => {
    const { all } = await lastOf(`${fan}\nsay('now')\nrecolor(${target}, 'red')`);
    expect(all('recolor')).toHaveLength(3);
  });

  // An offset suits each copy, so `by` yields 3 items. An absolute `to` or a `rot` acts on the
  // first alone and says so in a note, unless the program asked for `.first` itself.
  it.each([
    [`animate(get('blades'), { pulse: true })`, 3, /^$/],
    [`move(get('blades'), { by: [0, 1, 0] })`, 3, /^$/],
    [`move(get('blades').first, { to: [0, 1, 0] })`, 1, /^$/],
    [`move(get('blades'), { to: [0, 1, 0] })`, 1, /only the first/],
    [`move(get('blades'), { rot: [0, 9, 0] })`, 1, /only the first/],
  ])('is set moving by %s', async (program, count, expectedNotes) => {
    const { items, notes } = await lastOf(fan, program);
    expect(items).toHaveLength(count);
    expect(notes).toMatch(expectedNotes);
  });

  it('is listed once, so that its copies crowd out no other label', async () => {
    const { answer } = await lastOf(`${fan}; s.box(1, { label: 'base' }); say('done')`);
    expect(answer.text).toContain('(labelled "Blades", "base")');
  });
});

describe('a thing drawn in place of an erased one', () => {
  const card = `const total = paper().node(1, 1, 'sum')`;
  // The erased one still tells where it stood.
  const replace = `erase(get('sum'))\nconst total = get('paper').node(get('sum').x, 1, 'sum')`;

  // The first case looks the label up in the replacing turn, the second looks the name up one turn
  // later.
  it.each([
    ['label', [`${replace}; recolor(get('sum'), 'red')`]],
    ['name', [replace, `recolor(get('total'), 'red')`]],
  ])('takes over its %s', async (_what, turns) => {
    expect((await lastOf(card, ...turns)).all('recolor')).toMatchObject([{ target: 'd2.i1' }]);
  });
});

describe('with two cards up', () => {
  const server = `paper().node(1, 1, 'server')`;
  const recolor = `recolor(get('server'), 'red')`;

  it.each([
    ['a label', [server, server, recolor]],
    ['a name of the older card', [`const server = ${server}`, server, recolor]],
    ['a name that both used', [`const db = ${server}`, `const db = ${server}`, `recolor(get('db'), 'red')`]],
    ['a label, in the turn of the newer card', [server, `${server}; ${recolor}`]],
  ])('the newer one wins %s', async (_name, turns) => {
    // Within a turn the card is i1 and its node i2. The cards rank 1 and 2 in keptForSandbox, so a
    // label on the second replaces a name held by a thing on the first.
    expect((await lastOf(...turns)).all('recolor')).toMatchObject([{ target: 'd2.i2' }]);
  });

  it('the older one keeps the labels that only it has', async () => {
    const { all } = await lastOf(server, `paper().node(1, 1, 'cache')`, recolor);
    expect(all('recolor')).toMatchObject([{ target: 'd1.i2' }]);
  });
});

// Of 'A' and 'a', which share a plain form, the exact spelling wins. 'Paper' must reach the node
// although the card itself is offered as 'paper'.
it.each([
  [`p.arrow([0, 0], [9, 9], { label: 'ACK, ack 301' })`, 'ACK, ack 301'],
  [`p.text(1, 1, 'The server answers with its own number')`, 'The server answers with its own number'],
  [`p.node(1, 1, 'Load Balancer')`, ' load  BALANCER'],
  [`p.math(1, 1, 'E = mc^2')`, 'E = mc^2'],
  [`p.node(1, 1, 'Paper')`, 'Paper'],
  [`p.text(1, 1, 'A'); p.text(9, 9, 'a')`, 'a'],
  [`pill(50, 50, 'Save')`, 'Save'],
])('finds %s as "%s"', async (made, name) => {
  const studio = new DrawingStudio();
  const { items } = await studio.draw(`const p = paper(); ${made}`);
  // Each program makes the wanted thing last, so its id is that of the last item.
  expect((await studio.draw(`erase(get('${name}'))`)).items).toMatchObject([{ target: items.at(-1)?.id }]);
});
