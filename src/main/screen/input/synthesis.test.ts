/*
 * Drives typing, chords, clicks and scrolling through their exported functions and checks what
 * reaches a fake desktop. The clock is fake too, so the waits of the typing code and the echo time
 * of sent keys pass only when a test advances it. A test whose work sleeps must therefore run the
 * timers while that work is pending.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { installFakeWindowsPC } from '@dev/testing/fakes/fakeWindowsPC';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { pressKeyChord, typeText } from './keyboard';
import { clickAt, scrollAt } from './mouse';
import { isSendingSyntheticKeys } from './syntheticKeys';

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

/**
 * Both start together: awaiting the work first would hang, since its sleeps end only when the fake
 * timers run.
 */
const finish = (work: Promise<unknown>) => Promise.all([work, vi.runAllTimersAsync()]);

it('types short plain text key by key on macOS', async () => {
  const { synthesis, clipboard } = installFakeDesktop({ os: 'darwin' });
  await finish(typeText('Hello, Ada!'));
  expect(synthesis.type).toHaveBeenCalledWith('Hello, Ada!');
  expect(clipboard.write).not.toHaveBeenCalled();
});

it.each([
  ['darwin', 'café', 'LeftCmd'],
  ['darwin', 'a'.repeat(49), 'LeftCmd'],
  ['win32', 'hi', 'LeftControl'],
] as const)('pastes on %s the text %s and puts the clipboard back', async (os, text, modifier) => {
  const { synthesis, clipboard } = installFakeDesktop({ os });
  // Three formats at once, so that putting back the text alone would not pass.
  const before = { text: 'old', html: '<b>old</b>', png: new Uint8Array([1]) };
  await clipboard.write(before);
  const typing = typeText(text);
  // The paste waits 300 ms before the old clipboard returns. One millisecond earlier the typed
  // text must still be there for the app to take.
  await vi.advanceTimersByTimeAsync(299);
  expect(synthesis.pressKeys).toHaveBeenCalledWith([modifier, 'V']);
  expect(await clipboard.read()).toEqual({ text });
  await finish(typing);
  expect(await clipboard.read()).toEqual(before);
});

it('leaves no key down and no text on the clipboard when the paste fails', async () => {
  const { synthesis, clipboard } = installFakeDesktop({ os: 'win32' });
  synthesis.pressKeys.mockRejectedValue(new Error('refused'));
  // Needs no timers: the refused press skips both sleeps, and the error still passes through the
  // release of the keys and the return of the clipboard.
  await expect(typeText('private')).rejects.toThrow('refused');
  expect(synthesis.releaseKeys).toHaveBeenCalledWith(['LeftControl', 'V']);
  expect(await clipboard.read()).toEqual({});
  // The echo time runs from the end of a send, even one that failed, so 400 ms later the keys
  // count as the user's again.
  vi.advanceTimersByTime(400);
  expect(isSendingSyntheticKeys()).toBe(false);
});

it('counts a pasted text as typed although the clipboard cannot be put back', async () => {
  const { clipboard } = installFakeDesktop({ os: 'win32' });
  // The first write puts the text on the clipboard and the second puts the old contents back. Only
  // a failure of the second is swallowed.
  clipboard.write.mockResolvedValueOnce().mockRejectedValueOnce(new Error('held by another app'));
  await expect(finish(typeText('hi'))).resolves.toBeDefined();
});

it('presses a chord, whose keys count as its own for 400 ms', async () => {
  const { synthesis } = installFakeDesktop({ os: 'win32' });
  // On Windows cmd stands for Control, while win is the Windows key. Spaces around a name are
  // dropped, and a digit takes its Num name.
  await pressKeyChord(['cmd', 'win', ' F5 ', 'PageUp', '1']);
  expect(synthesis.pressKeys).toHaveBeenCalledWith(['LeftControl', 'LeftWin', 'F5', 'PageUp', 'Num1']);
  vi.advanceTimersByTime(399);
  expect(isSendingSyntheticKeys()).toBe(true);
  vi.advanceTimersByTime(1);
  expect(isSendingSyntheticKeys()).toBe(false);
});

// The name constructor is there because a plain object lookup would find it as an inherited
// property. The valid cmd in front shows that no key goes down before all names are resolved.
it.each(['f25', 'Home', 'constructor'])('presses nothing of a chord with the key %s', async (name) => {
  const { synthesis } = installFakeDesktop();
  await expect(pressKeyChord(['cmd', name])).rejects.toThrow(`Unknown key "${name}". Use names like cmd,`);
  expect(synthesis.pressKeys).not.toHaveBeenCalled();
});

it('clicks in physical pixels on Windows and reports the landing in points', async () => {
  const { synthesis, pointer } = installFakeWindowsPC();
  // The point is rounded to -100, 20 and lands at -150, 30 in pixels, which reads back as -100,
  // 20. The pid plays no part on this path.
  const landing = await clickAt({ x: -100.4, y: 20 }, { button: 'right', isDoubleClick: false, activatePid: 4 });
  expect(pointer).toEqual({ x: -150, y: 30 });
  expect(synthesis.click).toHaveBeenCalledWith('right', false);
  expect(landing).toEqual({ landed: { x: -100, y: 20 } });
});

it('scrolls from one to thirty steps', async () => {
  const { synthesis } = installFakeDesktop();
  await scrollAt({ x: 1, y: 1 }, 'up', 0.4);
  await scrollAt({ x: 1, y: 1 }, 'left', 45);
  expect(synthesis.scroll.mock.calls).toEqual([
    ['up', 1],
    ['left', 30],
  ]);
});
