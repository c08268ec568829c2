/*
 * Checks that a desktop with an inspector feeds the screen map, the focus reader and the hit test,
 * and that without one no process is started. The last test pins down where a control's slack
 * ends.
 */
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, it } from 'vitest';
import { readScreenMap } from '../map/readScreenMap';
import { elementAtPoint, isOnControl } from './elementHit';
import { getFrontmostAppName, readFocusedElement } from './frontApp';

const displayBounds = { x: -2560, y: 0, width: 2560, height: 1440 };
const frame = { x: -2460, y: 40, width: 200, height: 20 };
/**
 * The inspector calls this field plain and gives its value, so the label alone must make it
 * secure.
 */
const field = { role: 'Edit', label: 'API key', frame, value: 'sk-1', isEditable: true, isSecure: false };

it('asks a desktop that describes itself, under the same rules as any other', async () => {
  installFakeDesktop().inspector = {
    frontWindow: async () => ({ appName: 'Notes', title: 'Notes', bounds: displayBounds }),
    focusedElement: async () => field,
    elementAt: async () => field,
    controls: async () => [field],
    textLines: async () => [{ text: 'API key', frame }],
  };
  // The text line and the control share a name and a frame and come out as one item. It lies 100
  // points from the display's left edge, which is 50 pixels in a screenshot of half the size.
  expect((await readScreenMap(fakeCapture({ displayBounds })))?.items).toMatchObject([
    { text: 'API key', role: 'field', screenshot: { x: 50, y: 20, width: 100, height: 10 } },
  ]);
  expect(await readFocusedElement()).toMatchObject({ appName: 'Notes', isSecure: true, value: null });
  expect(await elementAtPoint(frame)).toMatchObject({ appName: 'Notes', control: { name: 'API key', frame } });
});

it('has no answers, and runs nothing, on any other system', async () => {
  const { processes } = installFakeDesktop();
  expect([await getFrontmostAppName(), await readScreenMap(fakeCapture())]).toEqual([null, null]);
  // A failed probe also reads as null, so this shows that none was tried.
  expect(processes.run).not.toHaveBeenCalled();
});

it('counts the edge of the slack as on a control', () => {
  // The frame ends at x -2260 and y 60, so a slack of 24 reaches exactly to (-2236, 84).
  expect(isOnControl({ frame }, { x: -2236, y: 84 }, 24)).toBe(true);
  expect(isOnControl({ frame }, { x: -2235, y: 50 }, 24)).toBe(false);
});
