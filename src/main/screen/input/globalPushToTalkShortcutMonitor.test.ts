/*
 * Plays strings of key strokes into a fake input hook and compares what the shortcut monitor
 * reports, in order, with a line of words. The strokes carry their own modifier flags, because the
 * hook's flags can lag behind the keys or outlive them, and the monitor has to weigh both. The
 * later tests mix in keys that Pavu sends itself, which are told apart by time, so the fake clock
 * matters.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import type { OperatingSystem } from '@platform/desktop';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { GlobalPushToTalkShortcutMonitor } from './globalPushToTalkShortcutMonitor';
import { pressKeyChord, typeText } from './keyboard';
import { sendingSyntheticKeys } from './syntheticKeys';

// Pavu's own keys are remembered for a moment, so the clock must not go back between tests.
beforeAll(() => vi.useFakeTimers());
afterAll(() => vi.useRealTimers());

function watchKeys(os: OperatingSystem = 'darwin') {
  // Long enough for keys sent by the test before to be forgotten; otherwise the first strokes here
  // could pass for Pavu's own.
  vi.advanceTimersByTime(400);
  const { inputHook } = installFakeDesktop({ os });
  const monitor = new GlobalPushToTalkShortcutMonitor();
  const heard: string[] = [];
  monitor.on('transition', (transition) => heard.push(transition));
  monitor.on('chord', (chord) => heard.push(chord));
  monitor.on('escapePressed', () => heard.push('escape'));
  /** "+Key" goes down and "-Key" comes up; ⌃ and ⌥ after it are the event's flags. */
  const play = (strokes: string) => {
    for (const stroke of strokes.split(' ')) {
      const flags = { ctrlKey: stroke.includes('⌃'), altKey: stroke.includes('⌥'), shiftKey: false, metaKey: false };
      inputHook.events.emit(stroke.startsWith('+') ? 'keydown' : 'keyup', { key: stroke.replace(/\W/g, ''), ...flags });
    }
  };
  return { inputHook, monitor, heard, play };
}

// In the first row Alt comes up with its own flag still set, and that must count as a release all
// the same. In the fourth, S arrives without flags: the two keys noted as held still make the
// chord, and the missing flags then end the press.
it.each([
  ['+Ctrl +Alt⌃ +Alt⌃⌥ -Alt⌃⌥ -Ctrl', 'pressed released'],
  ['+AltRight +CtrlRight⌥ -CtrlRight⌥', 'pressed released'],
  ['+Ctrl +Alt⌃ +W⌃⌥ -W⌃⌥ +NumpadEnter⌃⌥ +Escape⌃⌥', 'pressed w enter escape'],
  ['+Ctrl +Alt⌃ +S', 'pressed s released'],
  ['+Alt -Alt +Ctrl +W⌃', ''],
  ['+Ctrl⌃ +Alt⌃⌥ +Delete⌃⌥ +Delete⌃⌥ -Delete⌃⌥ -Alt⌃ -Ctrl', 'pressed cancelled'],
  // The key-ups are lost, and the hook goes on setting both flags.
  ['+Ctrl⌃ +Alt⌃⌥ +NumpadDelete⌃⌥ +W⌃⌥ +Ctrl⌃⌥ +C⌃⌥ +Alt⌃⌥', 'pressed cancelled pressed'],
])('hears in %s: %s', (strokes, expected) => {
  const { heard, play } = watchKeys();
  play(strokes);
  expect(heard.join(' ')).toBe(expected);
});

// The right Alt alone never completes the shortcut here, even with both flags set; the left one
// does, also while the right one is down.
it.each([
  ['+Ctrl⌃ +AltRight⌃⌥ +Q⌃⌥ -Q⌃⌥ +W⌃⌥ -W⌃⌥ -Ctrl⌥ -AltRight', ''],
  ['+Ctrl +AltRight⌃ +Ctrl⌃⌥ +W⌃⌥ -AltRight⌃⌥ +Alt⌃⌥ +W⌃⌥ -Alt⌃', 'pressed w released'],
  ['+AltRight⌥ +CtrlRight⌃⌥ +Enter⌃⌥', ''],
  ['+CtrlRight⌃ +Alt⌃⌥ +AltRight⌃⌥ -AltRight⌃⌥ +S⌃⌥ -Alt⌃', 'pressed s released'],
])('on Windows, where the right Alt may be AltGr, hears in %s: %s', (strokes, expected) => {
  const { heard, play } = watchKeys('win32');
  play(strokes);
  expect(heard.join(' ')).toBe(expected);
});

it('starts again after a refusal, and cancels the shortcut when it stops', () => {
  const { inputHook, monitor, heard, play } = watchKeys();
  const refuse = () => {
    throw new Error('refused');
  };
  inputHook.start.mockImplementationOnce(refuse);
  inputHook.stop.mockImplementation(refuse);
  // Nothing is running yet, so this must not start the hook. Of the three attempts below, the
  // first is refused, the second succeeds and the third finds it running: two calls.
  monitor.restart();
  for (let attempt = 0; attempt < 3; attempt++) monitor.start();
  expect(inputHook.start).toHaveBeenCalledTimes(2);

  play('+Ctrl +Alt⌃');
  // The hook's stop throws here, yet the shortcut is still cancelled and the hook started a third
  // time. The N that follows makes no chord, as the held modifiers were forgotten.
  monitor.restart();
  play('+N');
  expect(heard).toEqual(['pressed', 'cancelled']);
  expect(inputHook.start).toHaveBeenCalledTimes(3);
});

it("ignores Pavu's own keys, but not the user letting go meanwhile", async () => {
  const { heard, play } = watchKeys();
  play('+Ctrl +Alt⌃');
  // Delete is announced as Pavu's own, so it does not cancel. Control coming up leaves Option
  // held, which is not yet a release.
  await sendingSyntheticKeys(async () => play('+Delete⌃⌥ +Ctrl⌥ +V⌃⌥ -V⌃⌥ -Ctrl⌥'), ['Delete']);
  expect(heard).toEqual(['pressed']);

  // Now neither modifier is held, which counts as letting go even while Pavu's keys are
  // remembered.
  play('-Ctrl⌥ -Alt');
  expect(heard).toEqual(['pressed', 'released']);
  vi.advanceTimersByTime(400);
  play('+W +Escape');
  expect(heard).toEqual(['pressed', 'released', 'escape']);
});

it('hears Escape while Pavu types, unless Pavu has just pressed Escape itself', async () => {
  const { heard, play } = watchKeys();
  await pressKeyChord(['esc']);
  const typing = typeText('a long text'.repeat(9));
  play('+Escape');
  expect(heard).toEqual([]);

  await vi.advanceTimersByTimeAsync(400);
  play('+Escape');
  expect(heard).toEqual(['escape']);
  // The typing waits on the fake clock, so awaiting it without running the timers would hang.
  await vi.runAllTimersAsync();
  await typing;
});
