/*
 * Tests the Windows probes, the app starter and the PowerShell runner against a fake PC that
 * records what would have been run. A real PowerShell grammar parses the recorded scripts, so
 * syntax errors show up without Windows. Further tests feed in printed output and check what
 * callers get back: frames in points, failures in short words, and null where nothing was found.
 */
import { createRequire } from 'node:module';
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { installFakeWindowsPC } from '@dev/testing/fakes/fakeWindowsPC';
import { ProcessError } from '@platform/api/processes';
import { describe, expect, it } from 'vitest';
import { Language, Parser } from 'web-tree-sitter';
import { startApp } from '../apps/startApp';
import { readScreenMap } from '../map/readScreenMap';
import { elementAtPoint, pressElementAt } from '../probes/elementHit';
import { getFrontmostAppName, readFocusedElement } from '../probes/frontApp';
import { browserTabWindows } from './browserTab';
import { runPowerShell, runPowerShellJSON } from './powerShell';

// The parser must be initialised before a grammar can be loaded, and both finish before the first
// test is declared.
await Parser.init();
const grammar = createRequire(import.meta.url).resolve('tree-sitter-powershell/tree-sitter-powershell.wasm');
const parser = new Parser().setLanguage(await Language.load(grammar));

/**
 * The cmdlets that scripts may call without defining them; a script that needs another one must
 * have it added here.
 */
const builtInCommands =
  /^(Add-Type|Convert(To|From)-Json|Get-(Process|ChildItem)|(Select|Sort|Where)-Object|Start-Process|Invoke-Item|Test-Path)$/;
const capture = fakeCapture({ displayBounds: { x: 0, y: 0, width: 1440, height: 900 }, screenshotHeightInPixels: 800 });
const timeoutMs = 1000;

/**
 * Fails the test on a syntax error and otherwise returns a lookup of the source texts of all nodes
 * of one type.
 */
function parse(source: string) {
  const root = parser.parse(source)?.rootNode;
  if (!root) throw new Error('The parser gave up.');
  const textsOf = (type: string) => root.descendantsOfType(type).map((node) => node?.text ?? '');
  expect(textsOf('ERROR')).toEqual([]);
  // Checked as well as the ERROR nodes, because the parser also repairs input by inserting missing
  // tokens, which leaves no ERROR node.
  expect(root.hasError).toBe(false);
  return textsOf;
}

it.each<[string, () => Promise<unknown>]>([
  ['the front app', getFrontmostAppName],
  ['the focus', readFocusedElement],
  ['the hit test', () => elementAtPoint({ x: 0, y: 0 })],
  ['the screen map', () => readScreenMap(capture)],
  ['the browser tab', () => browserTabWindows(timeoutMs)],
  ['starting an app', () => expect(startApp('Paint')).rejects.toThrow()],
])('sends well-formed scripts for %s, with all that they call and read', async (_, ask) => {
  const { runs } = installFakeWindowsPC();
  await ask();
  // Without this, a probe that ran nothing would pass, as the loop below would have nothing to
  // check.
  expect(runs).not.toEqual([]);
  for (const { input, script, parameters } of runs) {
    // Both layers are parsed: the one line sent to PowerShell, and the script that it carries
    // encoded.
    parse(input);
    const textsOf = parse(script);
    const defined = textsOf('function_name');
    // What remains is a command neither defined in the joined sources nor listed above, for
    // example when a probe forgets to include a helper script.
    expect(textsOf('command_name').filter((name) => !defined.includes(name) && !builtInCommands.test(name))).toEqual(
      [],
    );
    // Each parameter that a script reads must be passed by its caller, since a misspelt one would
    // merely read as null.
    for (const [, name = ''] of script.matchAll(/\$Parameters\.(\w+)/g)) expect(parameters).toHaveProperty(name);
  }
});

describe('the runner', () => {
  // The limits are the probe's own plus 800 ms for PowerShell to start, so the browser tab's 1000
  // becomes 1800.
  it.each<[string, () => Promise<unknown>, number]>([
    ['the front app', getFrontmostAppName, 2300],
    ['the focus', readFocusedElement, 2000],
    ['the browser tab', () => browserTabWindows(timeoutMs), 1800],
  ])('gives the probe of %s the time to start PowerShell as well', async (_, ask, limitMs) => {
    const { processes } = installFakeWindowsPC();
    await ask();
    expect(processes.run.mock.lastCall?.[2].timeoutMs).toBe(limitMs);
  });

  it('sends one line of ASCII, in which no value is source', async () => {
    const { runs } = installFakeWindowsPC();
    // Mixes what could end a string or break the line: a curly quote, which PowerShell also
    // accepts as a quote, both straight quotes, a line break and a subexpression.
    const name = 'Café’; Remove-Item C:\\ \'\n"$(calc)"';
    await expect(startApp(` ${name} `)).rejects.toThrow('No app named "');
    // Printable ASCII only, so neither the console's code page nor a line break can alter the
    // script.
    expect(runs[0]?.input.trimEnd()).toMatch(/^[ -~]+$/);
    expect(`${runs[0]?.input}${runs[0]?.script}`).not.toContain('Remove-Item');
    // The name arrives whole as data, with only the surrounding spaces trimmed.
    expect(runs[0]?.parameters).toEqual({ name });
  });

  // A stopped process wins over its partial error text, then comes the first line of standard
  // error, then the first line of the error's own message.
  it.each([
    [new ProcessError('killed', 'half a line', true), 'timed out'],
    [new ProcessError('failed', '\r\nAccess is denied.\r\nAt line:1'), 'Access is denied.'],
    [new ProcessError('spawn ENOENT\nmore'), 'spawn ENOENT'],
  ])('words the failure %s', async (error, message) => {
    installFakeWindowsPC().processes.run.mockRejectedValue(error);
    await expect(runPowerShell([''], { timeoutMs })).rejects.toHaveProperty('message', message);
  });

  it('reads no output as nothing found', async () => {
    installFakeWindowsPC(() => undefined);
    expect(await runPowerShellJSON([''], { timeoutMs })).toBeNull();
  });
});

// The blank name is turned down before any process runs, hence the single run for two calls.
it('starts an app, but not whichever one matches a blank name', async () => {
  const { processes } = installFakeWindowsPC();
  processes.run.mockResolvedValue('started\r\n');
  await startApp('Paint');
  await expect(startApp(' ')).rejects.toThrow('No app named " "');
  expect(processes.run).toHaveBeenCalledOnce();
});

// A list of one may arrive from PowerShell as a bare object, so lines and controls are both given
// that way. The image is 2160 pixels wide on a display of 1440 points, a factor of 1.5: the text's
// x of 15 becomes 10, and the button's 300 becomes 200.
it('reads a map from lists of one, with frames in points', async () => {
  installFakeWindowsPC((script) =>
    script.includes('OcrEngine')
      ? { width: 2160, height: 1350, lines: { text: 'Inbox', confidence: 1, x: 15, y: 30, w: 90, h: 15 } }
      : { role: 'button', name: 'New', x: 300, y: 150, w: 150, h: 30 },
  );
  expect((await readScreenMap(capture))?.items).toMatchObject([
    { text: 'Inbox', local: { x: 10, y: 20, width: 60, height: 10 } },
    { text: 'New', role: 'button', local: { x: 200, y: 100, width: 100, height: 20 } },
  ]);
});

// Unreadable controls cost only the controls, and an image without lines gives an empty map. A
// size of zero stands for a missing text engine and gives no map at all.
it('keeps the text when the controls cannot be read, and has no map without an engine', async () => {
  installFakeWindowsPC((script) => (script.includes('OcrEngine') ? { width: 10, height: 10 } : 'garbage'));
  expect((await readScreenMap(capture))?.items).toEqual([]);
  installFakeWindowsPC(() => ({ width: 0, height: 0, lines: [] }));
  expect(await readScreenMap(capture)).toBeNull();
});

// At a scale of 1.5, the point (120, 30) is tested at pixel (180, 45), and the control's x of 150
// comes back as 100. A pid of 0 is read as unknown. Looking up and pressing differ only in
// shouldPress.
it('tests a hit in physical pixels and answers in points', async () => {
  const control = { role: 'Button', name: 'OK', frame: { x: 150, y: 30, width: 150, height: 45 }, canPress: true };
  const { runs } = installFakeWindowsPC(() => ({ appName: null, pid: 0, hit: control, control, pressed: true }));
  expect(await elementAtPoint({ x: 120, y: 30 })).toMatchObject({
    pid: null,
    control: { frame: { x: 100, y: 20, width: 100, height: 30 } },
  });
  expect(await pressElementAt({ x: 120, y: 30 })).toBe(true);
  expect(runs.map(({ parameters }) => parameters)).toEqual([
    { x: 180, y: 45, shouldPress: false },
    { x: 180, y: 45, shouldPress: true },
  ]);
});

// Containers and an empty role count as no focus, unless the element is editable, as the Document
// is. A field labelled as a PIN is marked secure and loses its value, even though the script
// reported it as not secure.
it.each([
  [{ role: 'Pane' }, null],
  [{ role: '' }, null],
  [{ role: 'Button' }, { role: 'Button', isEditable: false }],
  [{ role: 'Document', isEditable: true, value: 'Dear' }, { value: 'Dear' }],
  [
    { role: 'Edit', isEditable: true, label: 'Card PIN', value: '1234' },
    { isSecure: true, value: null },
  ],
])('reads the focus %j', async (printed, expected) => {
  installFakeWindowsPC(() => ({
    appName: 'Word',
    isEditable: false,
    value: null,
    label: null,
    isSecure: false,
    ...printed,
  }));
  expect(await readFocusedElement()).toEqual(expected && expect.objectContaining(expected));
});

// A missing scheme becomes https, while an http address is kept. Text with spaces is taken for a
// search, and a file address or a null one gives no tab. The browser's name is cut from the title,
// along with a suffix such as "(InPrivate)".
it.each([
  [' meet.example.com/a ', 'Inbox - Google Chrome', { url: 'https://meet.example.com/a', title: 'Inbox' }],
  ['http://a.test', 'Docs — Microsoft\u200b Edge (InPrivate)', { url: 'http://a.test', title: 'Docs' }],
  ['a.test', '', { url: 'https://a.test', title: null }],
  ['how to cook', 'Search', null],
  ['file:///C:/a.pdf', 'a.pdf', null],
  [null, 'Notepad', null],
])('reads the address bar %j', async (url, title, tab) => {
  installFakeWindowsPC(() => ({ url, title }));
  expect(await browserTabWindows(timeoutMs)).toEqual(tab);
});
