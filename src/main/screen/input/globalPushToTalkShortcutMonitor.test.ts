import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { GlobalPushToTalkShortcutMonitor } from './globalPushToTalkShortcutMonitor';
import { sendingSyntheticKeys } from './syntheticKeys';

// Pavu's own keys are remembered for a moment, so the clock must not go back between tests.
beforeAll(() => vi.useFakeTimers());
afterAll(() => vi.useRealTimers());

function watchKeys() {
  const { inputHook } = installFakeDesktop();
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

it.each([
  ['+Ctrl +Alt⌃ +Alt⌃⌥ -Alt⌃⌥ -Ctrl', 'pressed released'],
  ['+AltRight +CtrlRight⌥ -CtrlRight⌥', 'pressed released'],
  ['+Ctrl +Alt⌃ +W⌃⌥ -W⌃⌥ +NumpadEnter⌃⌥ +Escape⌃⌥', 'pressed w enter escape'],
  ['+Ctrl +Alt⌃ +S', 'pressed s released'],
  ['+Alt -Alt +Ctrl +W⌃', ''],
])('hears in %s: %s', (strokes, expected) => {
  const { heard, play } = watchKeys();
  play(strokes);
  expect(heard.join(' ')).toBe(expected);
});

it('starts again after a refusal, and lets go of the shortcut when it stops', () => {
  const { inputHook, monitor, heard, play } = watchKeys();
  const refuse = () => {
    throw new Error('refused');
  };
  inputHook.start.mockImplementationOnce(refuse);
  inputHook.stop.mockImplementation(refuse);
  monitor.restart();
  for (let attempt = 0; attempt < 3; attempt++) monitor.start();
  expect(inputHook.start).toHaveBeenCalledTimes(2);

  play('+Ctrl +Alt⌃');
  monitor.restart();
  play('+N');
  expect(heard).toEqual(['pressed', 'released']);
  expect(inputHook.start).toHaveBeenCalledTimes(3);
});

it("ignores Pavu's own keys, but not the user letting go meanwhile", async () => {
  const { heard, play } = watchKeys();
  play('+Ctrl +Alt⌃');
  await sendingSyntheticKeys(async () => play('+Escape +Ctrl⌥ +V⌃⌥ -V⌃⌥ -Ctrl⌥'));
  expect(heard).toEqual(['pressed']);

  play('-Ctrl⌥ -Alt');
  expect(heard).toEqual(['pressed', 'released']);
  vi.advanceTimersByTime(400);
  play('+W +Escape');
  expect(heard).toEqual(['pressed', 'released', 'escape']);
});
