/*
 * Runs strings of program code as beats in a sandbox and checks the ops, notes, kept handles and
 * error of each result. Beats run in the same sandbox share variables, kept names and the op
 * budget, so several tests run a second beat to see what the first one left. The first group
 * covers how a beat ends, the second what the runtime's functions return and limit.
 */
import { openSandbox } from '@dev/testing/underTest/drawingStudio';
import { describe, expect, it } from 'vitest';

const tookTooLong = 'it took too long (a loop that never ends?)';
const said = (text: string) => ({ op: 'say', text });

describe('a beat', () => {
  // Null means that no error is reported. Forbidden words inside text and comments don't count,
  // and `processed` passes because the pattern matches whole words. Exactly 40,000 characters are
  // allowed, one more is not. A thrown message is cut to 160 characters, and one whose getter
  // never returns becomes "an error".
  it.each([
    [' \n ', null],
    ['say("eval the constructor") // process\n/* Proxy */ const processed = `import`', null],
    ['const a = x.constructor, b = eval', "it used constructor, which drawing programs can't"],
    ['1;'.padEnd(40_000), null],
    ['1;'.padEnd(40_001), 'the beat was too long'],
    ['circle(1, 2', expect.stringMatching(/^syntax error: \w/)],
    ['throw "plain words"', 'plain words'],
    ['throw 7', 'it threw something that is not an error'],
    ['throw new RangeError("x".repeat(500))', 'x'.repeat(160)],
    ['throw new (class extends Error { get message() { for (;;); } })()', 'an error'],
    ['JSON.parse("{")', expect.not.stringMatching(/^syntax error/)],
  ])('reports how it went (%#)', async (code, error) => {
    expect((await openSandbox()).run(code).error).toEqual(error);
  });

  it('gives up what it queued before it was stopped, and the turn keeps its variables', async () => {
    const sandbox = await openSandbox();
    const stopped = sandbox.run('const word = "still here"; circle(1, 1); circle(2, 2); for (;;);');
    expect(stopped).toMatchObject({ ops: [{ id: 'd1.k1' }, { id: 'd1.k2' }], error: tookTooLong });
    expect(sandbox.run('say(word)').ops).toEqual([said('still here')]);
  });

  it('finishes its promise work before it is drained', async () => {
    // The `say` runs after the `await`, when the beat's main code has already ended, so draining
    // straight away would miss it.
    const { ops } = (await openSandbox()).run('(async () => { await null; say("later") })()');
    expect(ops).toEqual([said('later')]);
  });

  it('may declare a name that the runtime has too', async () => {
    const result = (await openSandbox()).run('const box = 3; function line() { return 4 }\nsay(box + line())');
    expect(result).toMatchObject({ ops: [said('7')], error: null });
  });

  it('does not lose the later beats when its drain fails', async () => {
    const sandbox = await openSandbox();
    // The `toJSON` removes itself before it throws, so it spoils one drain and the next beat can
    // be read normally.
    const spoil = 'const base = Object.getPrototypeOf({}); base.toJSON = () => { delete base.toJSON; throw 1 };';
    expect(sandbox.run(`${spoil} say("lost")`)).toMatchObject({
      ops: [],
      notes: ['what was drawn could not be read back'],
    });
    expect(sandbox.run('say("next")').ops).toEqual([said('next')]);
  });
});

describe('the runtime', () => {
  // A step of 0 counts as 1, and a huge range stops at 2000 items. Angles go anticlockwise on a y
  // axis that points down, so 90 degrees gives -10. `keep` returns the 5 it was given but doesn't
  // store it, as it is no handle.
  it.each([
    ['range(5)', [0, 1, 2, 3, 4]],
    ['range(2, 5)', [2, 3, 4]],
    ['range(3, 0, -1)', [3, 2, 1]],
    ['range(0, 3, 0)', [0, 1, 2]],
    ['range(1e9).length', 2000],
    ['polar(10, 90).map(Math.round)', [0, -10]],
    ['polar(10, 0, { x: 100, y: 50 })', [110, 50]],
    ['[lerp(2, 4, 0.5), lerp("a", 4), deg(rad(90))]', [3, 0, 90]],
    ['[screen.cx, screen.free.left, screen.free.top].map(Math.round)', [720, 792, 162]],
    ['[get("toString"), keep("a", 5), get("a")]', [null, 5, null]],
  ])('computes %s', async (expression, value) => {
    // The value travels as JSON inside a `say` op, so it is compared as text.
    const { ops } = (await openSandbox()).run(`say(JSON.stringify(${expression}))`);
    expect(ops).toEqual([said(JSON.stringify(value))]);
  });

  it('throws for no argument, however odd', async () => {
    // A `1n` or a symbol throws in plain number arithmetic, and an object without a prototype
    // throws when made into text. The second call has valid numbers in front, so that the odd
    // values reach the later arguments.
    const { error } = (await openSandbox()).run(`
      const calls = [say, followups, item, find, circle, box, underline, arrow, line, path, pill, badge, region,
        text, write, highlight, recolor, erase, keep, get, range, lerp, polar];
      const odd = [undefined, null, NaN, 1n, Symbol(), Object.create(null), [[]], { id: 'a', x: 1, y: 1 }, 5];
      for (const call of calls) for (const value of odd) { call(value, value, value); call(1, 2, value, value) }`);
    expect(error).toBeNull();
  });

  it('keeps top-level handles unasked, but lets only `keep` replace a name', async () => {
    const sandbox = await openSandbox({ kept: { old: { id: 'd0.k1', kind: 'mark' } } });
    const { kept } = sandbox.run(
      [
        'const old = circle(1, 1)',
        'const [a, b] = [circle(2, 2), 5]',
        'const { c } = { c: a }',
        'for (const n of [1]) {\n  const inner = a\n}',
      ].join('\n'),
    );
    // `old` was kept before and stays, 5 is no handle, `c` is declared in braces that the name
    // search doesn't read, and `inner` is not at the top level. The circle for `old` still used up
    // k1, so `a` is k2.
    expect(kept).toEqual({ a: { id: 'd1.k2', kind: 'mark', type: 'circle', x: -26, y: -26, w: 56, h: 56 } });
    expect(sandbox.run('keep("old", a)').kept).toMatchObject({ old: { id: 'd1.k2' } });
  });

  it('holds the turn to its budget, and a beat to 24 distinct notes', async () => {
    const sandbox = await openSandbox({ maxOps: 2 });
    const notes = ['the drawing hit its size limit; the rest was left out'];
    expect(sandbox.run('for (const n of range(9)) say(n)')).toMatchObject({ ops: [said('0'), said('1')], notes });
    // The first beat spent both ops, so `circle` returns nothing truthy and the `throw` is not
    // reached.
    expect(sandbox.run('if (circle(1, 1)) throw "drawn"')).toMatchObject({ ops: [], notes, error: null });
    expect(sandbox.run('for (const n of range(30)) get(n)').notes).toHaveLength(24);
  });
});
