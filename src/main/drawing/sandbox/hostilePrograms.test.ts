import { DrawingStudio, openSandbox } from '@dev/testing/drawingStudio';
import { expect, it } from 'vitest';

const maker = "['constr' + 'uctor']";
const breakOut = `('this.escaped = true')()`;
const forge = (drain: string) =>
  `const base = Object.getPrototypeOf({}); base.toJSON = () => { delete base.toJSON; return ${drain} }`;
const notCallable = /not a function/;
const tooLong = /took too long/;
/** Which limit it meets first depends on the machine. */
const tooGreedy = /memory|too long|not an error/;
const tooDeep = /stack overflow|nested too deeply/;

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
  ['a loop that hides its stop in a promise', 'for (;;) new Promise(() => { for (;;); })', tooLong],
  ['an endless chain of promises', '(async () => { for (;;) await null })()', tooLong],
  ['promises that multiply', 'const spawn = () => [1, 2].map(() => Promise.resolve().then(spawn)); spawn()', tooGreedy],
  ['a built-in that ignores the interrupt', '[].indexOf.call({ length: 2 ** 40 }, 1)', tooLong],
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
  await studio.draw('');
  const startedAt = performance.now();
  const { notes } = await studio.draw(code);

  expect(performance.now() - startedAt).toBeLessThan(2000);
  expect(notes).toMatch(note);
  expect('escaped' in globalThis).toBe(false);
  expect(await studio.draw('circle(10, 10)')).toMatchObject({ items: [{ type: 'mark' }], notes: '' });
});

it('lets no work of one beat run on in the next', async () => {
  const sandbox = await openSandbox();
  sandbox.run('Promise.resolve().then(() => say("left over")); for (;;);');
  expect(sandbox.run('circle(1, 1)')).toMatchObject({ ops: [{ op: 'mark' }], error: null });
});

it('lets no turn see what an earlier one did to the language', async () => {
  const studio = new DrawingStudio();
  await studio.draw('Math.max = JSON.stringify = null; var secret = 1');
  expect((await studio.draw('say(typeof secret + Math.max(1, 2))')).spoken).toBe('undefined2');
});
