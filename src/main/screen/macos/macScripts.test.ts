/*
 * Exercises the macOS automation scripts through the functions that the rest of the app calls,
 * against a fake Mac described by its apps, windows, accessibility elements and recognized text.
 * Each test installs its own Mac, calls a probe or the mouse, and compares the answer or the
 * journal of pointer actions. The last test makes the process runs themselves go wrong and expects
 * empty answers instead of errors.
 */
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { installFakeMac, type MacElement } from '@dev/testing/fakes/fakeMac';
import { ProcessError } from '@platform/api/processes';
import { describe, expect, it, vi } from 'vitest';
import { clickAt, moveMouseTo } from '../input/mouse';
import { readScreenMap } from '../map/readScreenMap';
import { getMenuBarItems } from '../pointing/menuBarItems';
import { elementAtPoint, pressElementAt } from '../probes/elementHit';
import {
  findFrontmostWindow,
  findSystemSettingsWindow,
  getFrontmostAppName,
  readFocusedElement,
} from '../probes/frontApp';

const box = (x: number, y: number, width = 100, height = 20) => ({ x, y, width, height });
const mail = (element: MacElement = {}) => ({ name: 'Mail', pid: 7, hasDockIcon: true, element });
/**
 * The window reaches from x -200 to 1400, so points left of the main display's origin fall inside
 * it too.
 */
const mailShowing = (...children: MacElement[]) =>
  mail({ children: [{ AXRole: 'AXWindow', frame: box(-200, 0, 1600, 900), children }] });
/**
 * Screenshot pixels are 800/900 of a point here, so that a mix-up of the two units shows in the
 * numbers.
 */
const capture = fakeCapture({ displayBounds: box(0, 0, 1440, 900), screenshotHeightInPixels: 800 });

/**
 * Has no label at all, so its value is the only text that could be taken for a name.
 */
const passwordField = { AXRole: 'AXTextField', AXSubrole: 'AXSecureTextField', AXValue: 'hunter2', frame: box(0, 300) };
const keyField = {
  AXRole: 'AXTextField',
  AXTitleUIElement: { AXValue: 'API key' },
  AXValue: 'sk-1',
  frame: box(0, 400),
};

describe('the screen map', () => {
  it('holds the text in screen order and the named controls, without the contents of secret fields', async () => {
    installFakeMac({
      textLines: [{ text: 'Send', box: { x: 0.5, y: 0.75, width: 0.125, height: 0.125 } }],
      apps: [
        mailShowing(
          { AXRole: 'AXGroup', children: [{ AXRole: 'AXButton', AXTitle: 'send', frame: box(720, 120) }] },
          { AXRole: 'AXTextField', AXSubrole: 'AXSearchField', AXPlaceholderValue: 'Search', frame: box(-50, 50) },
          { AXRole: 'AXButton', frame: box(0, 100) },
          { AXRole: 'AXButton', AXTitle: 'Collapsed', frame: box(0, 200, 0, 0) },
          passwordField,
          keyField,
        ),
      ],
    });
    // Recognized boxes are fractions measured from the bottom left: x is 0.5 × 1440 = 720 and y is
    // (1 - 0.75 - 0.125) × 900 = 112.5, which is 640 and 100 in the screenshot. The button named
    // send lies inside that box, so the two merge into one item with the text's spelling and the
    // button's role. The nameless button, the one without size and the password field are left
    // out, and the key field shows only its label.
    expect((await readScreenMap(capture))?.items).toMatchObject([
      { id: 1, text: 'Send', role: 'button', local: box(720, 112.5, 180, 112.5), screenshot: box(640, 100, 160, 100) },
      { id: 2, text: 'Search', role: 'search field', local: box(-50, 50) },
      { id: 3, text: 'API key', role: 'field' },
    ]);
  });

  it('does not walk below the sixteenth level', async () => {
    // Nests twenty buttons, four more than the walk may reach, so the last item shows where it
    // stopped.
    const nested = (depth: number): MacElement => ({
      AXRole: 'AXButton',
      AXTitle: `Level ${depth}`,
      frame: box(0, 0),
      children: depth < 20 ? [nested(depth + 1)] : [],
    });
    installFakeMac({ apps: [mailShowing(nested(1))] });
    expect((await readScreenMap(capture))?.items.at(-1)?.text).toBe('Level 16');
  });
});

// A secret field, by its subrole or by its label, gives no value. A text that is too long is
// withheld whole and not cut. A selection range makes even a plain group editable, whereas a
// button's value is not reported. With nothing focused there is still a record that names the app.
it.each<[string, MacElement | undefined, object]>([
  ['a field', { AXRole: 'AXTextArea', AXDescription: 'Pinned notes', AXValue: 'hi' }, { value: 'hi', isSecure: false }],
  ['a password field', passwordField, { isEditable: true, isSecure: true, value: null }],
  ['a field labelled as a secret', keyField, { label: 'API key', isSecure: true, value: null }],
  ['a very long text', { AXRole: 'AXTextArea', AXValue: 'a'.repeat(2001) }, { isEditable: true, value: null }],
  ['an editor with a selection', { AXRole: 'AXGroup', AXSelectedTextRange: {} }, { isEditable: true }],
  ['a button', { AXRole: 'AXButton', AXValue: '1' }, { isEditable: false, value: null }],
  ['nothing', undefined, { appName: 'Mail', role: null, isEditable: false }],
])('reads the focus on %s', async (_, focused, expected) => {
  installFakeMac({ apps: [mail({ AXFocusedUIElement: focused })] });
  expect(await readFocusedElement()).toMatchObject(expected);
});

describe('the hit test', () => {
  it('climbs from a label to the control with a frame, and presses only when asked', async () => {
    const onPress = vi.fn();
    const label = { AXRole: 'AXStaticText', AXValue: ' Save ', frame: box(-90, 12, 40, 10) };
    // Lies between the label and the button but has no frame, so the climb must pass over it,
    // although a link is a control as well.
    const framelessLink = { AXRole: 'AXLink', children: [label] };
    const frame = box(-100, 10);
    installFakeMac({
      apps: [mailShowing({ AXRole: 'AXButton', AXTitle: 'Save', frame, children: [framelessLink], onPress })],
    });

    expect(await elementAtPoint({ x: -80, y: 15 })).toEqual({
      appName: 'Mail',
      pid: 7,
      hit: { role: 'AXStaticText', name: 'Save' },
      control: { role: 'AXButton', name: 'Save', frame, canPress: true },
      pressed: null,
    });
    // This point is inside the window but on no button, so there is nothing to press. The check
    // after it also covers the plain look above, which must not press either.
    expect(await pressElementAt({ x: 500, y: 500 })).toBe(false);
    expect(onPress).not.toHaveBeenCalled();
    expect(await pressElementAt({ x: -80, y: 15 })).toBe(true);
    expect(onPress).toHaveBeenCalledOnce();
  });

  it('never names a field by the secret that it holds', async () => {
    installFakeMac({ apps: [mailShowing(passwordField, keyField)] });
    // The password field has no label to fall back on, so its name stays empty and does not become
    // its value.
    expect(await elementAtPoint({ x: 5, y: 305 })).toMatchObject({ hit: { name: '' }, control: { name: '' } });
    // Here the label comes from the separate title element, and it is given in place of the
    // field's value.
    expect(await elementAtPoint({ x: 5, y: 405 })).toMatchObject({ hit: { name: 'API key' } });
  });
});

it('finds the front window and the largest of System Settings', async () => {
  const settings = { name: 'System Settings', pid: 9, element: {} };
  installFakeMac({
    apps: [mail(), settings],
    windows: [
      { owner: settings, bounds: box(1, 0, 400, 300) },
      { owner: mail(), bounds: box(2, 0, 900, 900), layer: 3 },
      { owner: mail(), bounds: box(3, 0, 299, 900) },
      { owner: mail(), bounds: box(4, 0, 300, 200) },
      { owner: settings, bounds: box(5, 0, 700, 600) },
    ],
  });
  // The first window belongs to another app than the front one, the second is not on the normal
  // layer and the third is one point too narrow at 299. The fourth, 300 wide, is the first that
  // counts.
  expect(await findFrontmostWindow()).toEqual(box(4, 0, 300, 200));
  // Size decides here and not the order: 700 by 600 wins over the 400 by 300 window listed before
  // it.
  expect(await findSystemSettingsWindow()).toEqual(box(5, 0, 700, 600));
});

it.each([
  ['"LSDisplayName"="Visual Studio Code"\n', 'Visual Studio Code'],
  ['"pid"="7"', null],
])('takes the front app from %j', async (info, name) => {
  const { processes } = installFakeMac();
  // Answers the two runs in turn: the serial number with its line break, then the app's
  // information.
  processes.run.mockResolvedValueOnce('ASN:0x0-0x1:\n').mockResolvedValueOnce(info);
  expect(await getFrontmostAppName()).toBe(name);
  // The serial number must arrive in the second run without the line break.
  expect(processes.run.mock.lastCall?.[1]).toEqual(['info', '-only', 'name', 'ASN:0x0-0x1:']);
});

it('merges the menu bar icons of the system and of apps with no Dock icon', async () => {
  const bar = (...children: MacElement[]) => ({ AXExtrasMenuBar: { children } });
  // An icon without width is not visible, so Hidden must not be listed.
  const icons = bar({ AXDescription: 'Wi-Fi', frame: box(1200, 0) }, { AXDescription: 'Hidden', frame: box(0, 0, 0) });
  installFakeMac({
    apps: [
      mail(bar({ frame: box(900, 0) })),
      { name: 'Backup', pid: 2, element: bar({ frame: box(1000, 0) }) },
      { name: 'Control Center', pid: 3, bundleIdentifier: 'com.apple.controlcenter', element: icons },
    ],
  });
  // Mail has a Dock icon, so its extra is skipped. Backup's icon has no description and takes the
  // app's name. Wi-Fi comes first although Backup stands earlier in the list of apps.
  expect(await getMenuBarItems(10_000)).toEqual([
    { name: 'Wi-Fi', ...box(1200, 0) },
    { name: 'Backup', ...box(1000, 0) },
  ]);
});

describe('the mouse', () => {
  it('glides, brings the app forward and double-clicks', async () => {
    const { journal } = installFakeMac({ apps: [mail(), { name: 'Notes', pid: 8, element: {} }] });
    const landing = await clickAt({ x: -50.2, y: 100 }, { button: 'left', isDoubleClick: true, activatePid: 8 });
    expect(landing).toEqual({ landed: { x: -50, y: 100 } });
    // The first step, -10,20, is a fifth of the way from 0,0 to -50,100.
    expect(journal.slice(0, 2)).toEqual(['move -10,20', 'wait 12']);
    // From entry 8 on the pointer is at its target. The app comes forward only then, and the wait
    // of 180 stands before the first press. The second press carries count 2, by which macOS tells
    // a double click from two single ones.
    expect(journal.slice(8).join('; ')).toBe(
      'move -50,100; wait 12; wait 50; activate Notes; wait 180; ' +
        'left down -50,100 #1; wait 45; left up -50,100 #1; wait 60; left down -50,100 #2; wait 45; left up -50,100 #2',
    );
  });

  it('jumps when it cannot tell where the pointer is, and does not click on a move', async () => {
    const { journal, synthesis } = installFakeMac();
    // Without a position there is no start for the glide, so one move goes straight to the target.
    // The journal holds no button entry, since a move ends there.
    synthesis.pointerPosition.mockRejectedValue(new Error('no driver'));
    await moveMouseTo({ x: 5, y: 6 });
    expect(journal).toEqual(['move 5,6', 'wait 12', 'wait 50']);
  });
});

// The three cases fail at different points: the process rejects, the output does not parse as
// JSON, or the record does not fit what was asked for.
it.each([
  ['fails', () => Promise.reject(new ProcessError('timed out', '', true))],
  ['prints no JSON', async () => 'execution error'],
  ['prints another record', async () => '{"unexpected":1}'],
])('has no answer when a script %s', async (_, run) => {
  // Replaces the answer of every process run, so each call below meets the same failure.
  installFakeMac().processes.run.mockImplementation(run);
  const point = { x: 1, y: 1 };
  expect(await readFocusedElement()).toBeNull();
  expect(await elementAtPoint(point)).toBeNull();
  expect(await findFrontmostWindow()).toBeNull();
  expect(await readScreenMap(capture)).toBeNull();
  // The record with an unexpected key is no error for the mouse: its missing landing is read as
  // null, the same answer that a failed run gives.
  expect(await moveMouseTo(point)).toEqual({ landed: null });
  expect(await getMenuBarItems()).toEqual([]);
});
