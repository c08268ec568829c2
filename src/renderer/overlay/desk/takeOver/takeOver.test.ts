import { type DeskLiveState, idleDeskLiveState } from '@common/desk/deskLive';
import { expect, it } from 'vitest';
import { keyInput, mouseInput, pasteInput, positionOn, valueInput } from './liveInputs';
import { headingOf, sublineOf } from './takeOverWords';

const plain = { altKey: false, ctrlKey: false, metaKey: false, shiftKey: false };

it('holds the pointer to the picture and the clicks to three', () => {
  const pointer = { clientX: 150, clientY: 900 };
  expect(positionOn({ x: 100, y: 100, width: 200, height: 100 }, pointer)).toEqual({ x: 0.25, y: 1 });
  expect(positionOn({ x: 0, y: 0, width: 0, height: 100 }, pointer)).toBeNull();
  const press = mouseInput('down', { x: 0, y: 0 }, { ...plain, altKey: true, shiftKey: true, button: 2, detail: 4 });
  expect(press).toMatchObject({ button: 'right', clicks: 3, modifiers: 9 });
});

it('leaves Command-V to paste, and sends every other key', () => {
  expect(keyInput('down', { ...plain, metaKey: true, key: 'V', code: 'KeyV' })).toBeNull();
  expect(keyInput('down', { ...plain, ctrlKey: true, key: 'v', code: 'KeyV' })).toMatchObject({
    text: 'v',
    modifiers: 2,
  });
  expect(keyInput('up', { ...plain, key: 'Enter', code: 'Enter' })).not.toHaveProperty('text');
  expect(pasteInput('x'.repeat(5000))).toEqual({ type: 'text', text: 'x'.repeat(4000) });
});

it('trims every value but a password', () => {
  expect(valueInput('password', ' two words ', true)).toMatchObject({ text: ' two words ' });
  expect(valueInput('email', ` ${'x'.repeat(600)}`, true)).toMatchObject({ text: 'x'.repeat(512) });
  expect(valueInput('otp', '  ', true)).toBeNull();
});

const running = { state: 'running', step: 4, of: 4, note: 'Code', instruction: null } as const;
const recipe = { id: 'shop', name: 'Shop' };

it.each<[Partial<DeskLiveState>, string, string]>([
  [{ status: 'live', recipe, progress: running }, 'Signing in to Shop', 'Step 4 of 4 · Code'],
  [
    { status: 'live', recipe, progress: { ...running, step: 0, instruction: 'Tap' } },
    'Signing in to Shop',
    'Step 1 of 4 · your move',
  ],
  [{ status: 'error', recipe, progress: running, message: 'Gone.' }, "Couldn't open a.example", 'Gone.'],
  [{ status: 'ended', signedIn: false }, 'Not signed in to a.example', 'Pavu’s Desk keeps'],
  [{ status: 'ended', signedIn: false, page: true }, 'Back to your Desk', 'The page is as you left it.'],
])('words the state %j', (state, heading, subline) => {
  const live = { ...idleDeskLiveState, site: 'a.example', ...state };
  expect([headingOf(live), sublineOf(live)]).toEqual([heading, expect.stringContaining(subline)]);
});
