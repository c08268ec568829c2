/*
 * Runs programs that loop, hoard memory, reach for the host or forge their output, and checks that
 * each ends in a note and leaves the next drawing intact. `DrawingStudio` plays whole turns and
 * gives their items, notes and spoken text, while `openSandbox` gives a single sandbox whose `run`
 * returns ops and an error. Time is the shared state: a test that swaps a clock has to restore it
 * before it goes on, or later runs are judged by the wrong limits.
 */
import { DrawingStudio, openSandbox } from '@dev/testing/underTest/drawingStudio';
import { expect, it, vi } from 'vitest';
import * as processorTime from './processorTime';
import { loadSpareEngines } from './spareEngines';

/**
 * `importActual` goes past any mock of the module, so these stay the real counter and the real 400
 * ms while the module's own exports are spied on.
 */
const { clockAllowanceMs, processorMs } = await vi.importActual<typeof processorTime>('./processorTime');

/** Only the clock stops these, so they meet the real one. It would cut any other short on a busy machine. */
const deafToInterrupts = {
  loop: 'for (;;) new Promise(() => { for (;;); })',
  builtIn: '[].indexOf.call({ length: 2 ** 40 }, 1)',
};
/**
 * The caller must restore this spy, or the programs after it would be held to the 400 ms as well.
 */
const useRealClock = () => vi.spyOn(processorTime, 'clockAllowanceMs', 'get').mockReturnValue(clockAllowanceMs);

/**
 * Split so that the word never stands whole in the program's text: the expected note has to come
 * from the engine at run time, not from a look at the source.
 */
const maker = "['constr' + 'uctor']";
/**
 * Calls whatever stands before it with a function body as text, then calls the result. A working
 * function maker would run that body with the global object as `this` and leave `escaped` there.
 */
const breakOut = `('this.escaped = true')()`;
/**
 * `JSON.stringify` asks an inherited `toJSON` what to write, so this puts `drain` in place of the
 * next object written. The hook deletes itself first; otherwise the objects inside its own answer
 * would be replaced in turn, without end.
 */
const forge = (drain: string) =>
  `const base = Object.getPrototypeOf({}); base.toJSON = () => { delete base.toJSON; return ${drain} }`;
const notCallable = /not a function/;
const tooLong = /took too long/;
/** Which limit it meets first depends on the machine. */
const tooGreedy = /memory|too long|not an error/;
const tooDeep = /stack overflow|nested too deeply/;

/**
 * The sizes are to be read against the 64 MiB that an engine may grow to: 2 ** 30 bytes can never
 * fit, 99 buffers of 1 MiB pass the limit on the way, and the crumbs start with 55 MiB taken, so
 * that small objects soon reach it.
 */
const programs: [name: string, code: string, note: RegExp][] = [
  ['the process by name', 'process.exit(1)', /it used process/],
  ['the process inside a template', `\`$\{process.exit(1)}\``, /not defined/],
  ['a module', `this['req' + 'uire']('node:fs')`, notCallable],
  ['an import', `\`$\{import('node:fs').catch((error) => get(error.name))}\``, /ReferenceError/],
  ['a timer', 'setTimeout(() => {}, 1)', /not defined/],
  ['eval', `this['ev' + 'al']${breakOut}`, notCallable],
  ['the global function maker', `this['Func' + 'tion']${breakOut}`, notCallable],
  ['the maker behind the global object', `this${maker}${maker}${breakOut}`, notCallable],
  ['the maker behind a runtime function', `circle${maker}${breakOut}`, notCallable],
  ['the maker of async functions', `(async () => {})${maker}${breakOut}`, notCallable],
  ['the maker of generators', `(function* () {})${maker}${breakOut}`, notCallable],
  ['the maker of async generators', `(async function* () {})${maker}${breakOut}`, notCallable],
  ['an endless loop', 'for (;;);', tooLong],
  ['a loop that catches its stop', 'for (;;) try { for (;;); } catch {} finally { for (;;); }', tooLong],
  ['a loop that hides its stop in a promise', deafToInterrupts.loop, tooLong],
  ['an endless chain of promises', '(async () => { for (;;) await null })()', tooLong],
  ['promises that multiply', 'const spawn = () => [1, 2].map(() => Promise.resolve().then(spawn)); spawn()', tooGreedy],
  ['a built-in that ignores the interrupt', deafToInterrupts.builtIn, tooLong],
  ['a pattern that backtracks', `/(a+)+$/.test('a'.repeat(60) + 'b')`, tooLong],
  [
    'a getter that stalls the keeping of names',
    'const trap = { get kind() { for (;;); } }; get("a")',
    /nothing is kept/,
  ],
  ['one huge array', 'new Array(2 ** 31).fill(0)', tooGreedy],
  ['one huge buffer', 'new Uint8Array(2 ** 30)', /out of memory/],
  ['one huge text', `'x'.repeat(2 ** 29)`, /out of memory/],
  ['a hoard', 'const hoard = []; for (let n = 0; n < 99; n++) hoard.push(new ArrayBuffer(2 ** 20))', tooGreedy],
  ['a hoard of crumbs', 'let list = new ArrayBuffer(55 * 2 ** 20); for (;;) list = { list }', tooGreedy],
  ['deep recursion', 'const dive = () => dive() + 1; dive()', tooDeep],
  ['deeply nested JSON', `JSON.parse('['.repeat(1e6))`, tooDeep],
  ['deeply nested code', '('.repeat(30_000), tooDeep],
  ['thousands of beats that never end', "say('a')\nfor (;;);\n".repeat(2000), /the drawing took too long/],
  ['a flood of lines', `for (const n of range(2000)) say(n)`, /too many lines/],
  ['a flood of cards', 'for (const n of range(50)) paper({ at: { x: n } })', /too many cards/],
  ['a path without end', 'path(range(400).map((n) => [n % 2 ? 1e300 : 0, n]), { dashed: true })', /too long to draw/],
  ['a drain of its own', `this['__dr' + 'ain']()`, notCallable],
  ['a drain that is no record', forge('7'), /could not be read back/],
  ['a drain that is no text', forge('undefined'), /too big to show/],
  ['a drain that is too big', forge(`'x'.repeat(2_000_001)`), /too big to show|could not be read back/],
  ['a drain that never ends', forge('(() => { for (;;); })()'), /could not be read back/],
  ['a drain past the budget', forge('{ ops: new Array(5000).fill({ op: "clear" }) }'), /size limit/],
  [
    'a drain of nonsense',
    forge(`{ ops: [1, [], null, { op: 'toString' }, { op: 'mark', id: {}, mark: { kind: 'valueOf' } }],
      notes: [{}, 'forged'], kept: JSON.parse('{"__proto__": {"id": "a", "escaped": true}, "b": 5}') }`),
    /^forged$/,
  ],
];

it.each(programs)('%s is stopped, reaches nothing and spares the next turn', async (_name, code, note) => {
  const studio = new DrawingStudio();
  // Whatever a studio does only once happens here, before the measuring starts.
  await studio.draw('');
  const startedMs = processorMs();
  const realClock = Object.values(deafToInterrupts).includes(code) ? useRealClock() : null;
  const { notes } = await studio.draw(code);
  // Restored before the closing draw, which a busy machine could otherwise cut short.
  realClock?.mockRestore();

  // Processor time, so the load of other processes does not count. Running a beat, keeping its
  // names and draining it are given 150, 50 and 300 ms, which leaves room for the work around
  // them.
  expect(processorMs() - startedMs).toBeLessThan(2000);
  expect(notes).toMatch(note);
  // `in` also finds inherited properties, so a changed `Object.prototype` of the host would show
  // here too, as the `__proto__` key in the last program would have it.
  expect('escaped' in globalThis).toBe(false);
  expect(await studio.draw('circle(10, 10)')).toMatchObject({ items: [{ type: 'mark' }], notes: '' });
});

it('goes on in a new engine after one was wrecked, with its kept names and fresh ids', async () => {
  const sandbox = await openSandbox();
  sandbox.run('const first = circle(1, 1)');
  const realClock = useRealClock();
  // The built-in never looks at the interrupt, so the `node:vm` time-out stops it in mid-work and
  // the engine is given up.
  expect(sandbox.run(deafToInterrupts.builtIn).error).toMatch(tooLong);
  realClock.mockRestore();
  // A new context takes its spare engine synchronously and throws when none is ready, so the
  // refill is awaited.
  await loadSpareEngines();
  // The new engine counts from `k1` again; the longer prefix `d1.1` keeps its ids apart from
  // `d1.k1` of the lost one.
  expect(sandbox.run('erase(get("first")); circle(2, 2)').ops).toMatchObject([{ target: 'd1.k1' }, { id: 'd1.1.k1' }]);
});

it('gives all the calls of a reply one budget, with room to try again after a stall', async () => {
  const studio = new DrawingStudio();
  await studio.draw('for (;;);', 'turn');
  expect((await studio.draw('circle(1, 1)', 'turn')).items).toHaveLength(1);
  // Twenty stalls, at 150 ms for each beat, ask for 3000 ms, more than the reply has left.
  await studio.draw("say('a')\nfor (;;);\n".repeat(20), 'turn');
  expect(await studio.draw('circle(1, 1)', 'turn')).toMatchObject({ items: [], notes: expect.stringMatching(tooLong) });
});

it('gives a beat one deadline, however many of its steps stall', async () => {
  const sandbox = await openSandbox();
  const allowanceMs = processorTime.clockAllowanceMs;
  // Each look at the clock moves it by a hundredth of the allowance, so about 100 looks use it up.
  // Processor time stands at 0 and never ends a run.
  let clockMs = 0;
  // A machine so busy that only the clock runs.
  const clocks = [
    vi.spyOn(processorTime, 'processorMs').mockReturnValue(0),
    vi.spyOn(performance, 'now').mockImplementation(() => (clockMs += allowanceMs / 100)),
  ];
  // Three steps stall here: the loop itself, the getter when names are kept, and the forged drain.
  // The loop comes last, since nothing after it would run.
  sandbox.run(`const trap = { get kind() { for (;;); } }; ${forge('(() => { for (;;); })()')}; for (;;);`);
  for (const clock of clocks) clock.mockRestore();
  // Zero digits means within 0.5 of 1. An allowance for each of the three steps would bring this
  // near 3.
  expect(clockMs / allowanceMs).toBeCloseTo(1, 0);
});

it.each(["throw 'a'", "throw new Error('a')", 'a b'])('cuts the error of `%s` outside the sandbox', async (code) => {
  const sandbox = await openSandbox();
  // Replaces `String.prototype.slice` inside the engine, so a cut made in there would give 500,000
  // characters.
  sandbox.run("Object.getPrototypeOf('').slice = () => 'y'.repeat(5e5)");
  // The prefix is added after the cut to 160, so it is taken off before measuring.
  expect(sandbox.run(code).error?.replace('syntax error: ', '').length).toBeLessThanOrEqual(160);
});

it('hands only the latest of a flood of names to the next turn', async () => {
  const studio = new DrawingStudio();
  const flood = "say('a')\nfor (const n of range(600)) keep('n' + count++, ring)\n";
  await studio.draw(`const ring = circle(1, 1); let count = 0\n${flood}${flood}`);
  // Two beats keep 1200 names, `n0` to `n1199`. The latest 1000 begin at `n200`, so only `n199` is
  // missing.
  expect((await studio.draw("get('n199'); get('n200')")).notes).toBe('nothing is kept as "n199"');
});

it('sends the overlay no place that is absurdly far away', async () => {
  const { items } = await new DrawingStudio().draw(`path([[0, 0], [1e300, 0]])
    const p = paper(); p.arrow([0, 0], [1e300, 0]); move(p.node(1, 1, 'a'), { by: [0, -1e300] })`);
  // In order: the path, the card, the arrow, the node and its move. The limit differs by place:
  // 20,000 on the path, 5000 for the arrow and -2000 for the moved node, whose x stays 1.
  expect(items).toMatchObject([
    {
      mark: {
        points: [
          [0, 0],
          [20_000, 0],
        ],
      },
    },
    {},
    { item: { to: [5000, 0] } },
    {},
    { to: [1, -2000] },
  ]);
});

it('tells the brain no half of an emoji', async () => {
  const studio = new DrawingStudio();
  // An emoji takes two UTF-16 units, and the leading `a` puts each pair at an odd offset. A plain
  // cut at 160 would keep the first half of the pair at 159 and 160.
  const long = `a${'👍'.repeat(90)}`;
  const { answer } = await studio.draw(
    `say('${long}')\nkeep('${long}', badge(1, 1, '👍👍')); get('b' + '👍'.repeat(20)); throw '${long}'`,
  );
  expect(answer.text).toContain('badge "👍"');
  expect((answer.text + studio.director.describe()).isWellFormed()).toBe(true);
});

it('lets no work of one beat run on in the next', async () => {
  const sandbox = await openSandbox();
  // The loop uses up the time before the promise job gets its turn, so the job is still pending
  // when the beat ends.
  sandbox.run('Promise.resolve().then(() => say("left over")); for (;;);');
  expect(sandbox.run('circle(1, 1)')).toMatchObject({ ops: [{ op: 'mark' }], error: null });
});

it('lets no turn see what an earlier one did to the language', async () => {
  const studio = new DrawingStudio();
  await studio.draw('Math.max = JSON.stringify = null; var secret = 1');
  // `typeof secret` gives "undefined" and `Math.max` gives 2 again, so neither the global nor the
  // overwritten built-ins came along.
  expect((await studio.draw('say(typeof secret + Math.max(1, 2))')).spoken).toBe('undefined2');
});
