/*
 * Runs the real recorder on a fake clock, with a fake input hook and mocked screenshots, screen
 * maps and probes. startRecording returns the controls: tests emit clicks and keys, change what
 * has the focus or how slowly it is read, then stop and compare the events. Time moves only
 * through wait, so the gaps between inputs decide what is merged, throttled or timed out. The
 * password tests depend on when the focus changes relative to the keys and to the slow read.
 */
import { minuteMs } from '@common/durations';
import { fakeCapture } from '@dev/testing/fakes/fakeCapture';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { captureAllScreensAsJPEG } from '@main/screen/capture/screenshots';
import { readScreenMap } from '@main/screen/map/readScreenMap';
import type { ScreenMapItem } from '@main/screen/map/screenMap';
import { getFrontmostAppName, readFocusedElement } from '@main/screen/probes/frontApp';
import type { FocusedElement } from '@main/screen/probes/probeRecords';
import { sleep } from '@main/shell/timing';
import type { Modifiers } from '@platform/api/input';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { DemonstrationRecorder } from './demonstrationRecorder';
import { labelClick } from './labelClick';

// Vitest hoists these calls above the imports, so the recorder's own imports are mocked as well;
// startRecording supplies the answers.
vi.mock('@main/screen/capture/screenshots');
vi.mock('@main/screen/map/readScreenMap');
vi.mock('@main/screen/probes/frontApp');

const noModifiers = { ctrlKey: false, altKey: false, shiftKey: false, metaKey: false };
const field = (label: string, value: string | null): FocusedElement => ({
  ...{ appName: 'Mail', role: 'Edit', isEditable: true },
  ...{ label, value, isSecure: label === 'Password' },
});

function item(text: string, x: number, y: number, size: number, role?: string): ScreenMapItem {
  const rect = { x, y, width: size, height: size };
  return { id: 1, text, role, local: rect, screenshot: rect };
}

async function startRecording() {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const hook = installFakeDesktop().inputHook.events;
  const screen: { focused: FocusedElement | null; probeMs: number } = { focused: null, probeMs: 0 };
  vi.mocked(getFrontmostAppName).mockResolvedValue('Mail');
  vi.mocked(captureAllScreensAsJPEG).mockResolvedValue([fakeCapture()]);
  vi.mocked(readScreenMap).mockResolvedValue({
    capture: fakeCapture(),
    items: [item('Save', 0, 0, 5000, 'button')],
    readMs: 1,
  });
  // The focus is looked up when the sleep ends, so a slow probe answers for wherever the focus has
  // gone by then.
  vi.mocked(readFocusedElement).mockImplementation(() => sleep(screen.probeMs).then(() => screen.focused));

  const recorder = new DemonstrationRecorder();
  recorder.start(null);
  const wait = (durationMs: number) => vi.advanceTimersByTimeAsync(durationMs);
  // Lets the first screenshot and the first app read settle. That read logs the switch to Mail,
  // the event that stop() slices off.
  await wait(0);
  return {
    ...{ recorder, hook, screen, wait },
    click: () => hook.emit('mousedown', { ...noModifiers, button: 'left', clicks: 1 }),
    async press(keys: string, modifiers: Partial<Modifiers> = {}, gapMs = 50) {
      for (const key of keys.split(' ')) {
        await wait(gapMs);
        hook.emit('keydown', { ...noModifiers, ...modifiers, key });
      }
    },
    async stop() {
      const stopped = recorder.stop();
      // As long as finish() waits for pending reads, so stopping resolves even if a probe hangs.
      await wait(3500);
      const demonstration = await stopped;
      return { actions: demonstration?.events.slice(1), labels: demonstration?.captures.map(({ label }) => label) };
    },
  };
}

it('turns keys and the wheel into typing, shortcuts, counted keys and scrolls', async () => {
  const { recorder, hook, screen, press, wait, stop } = await startRecording();
  screen.focused = field('Subject', 'Re: hello!');
  // The first Backspace has no typing to edit and is ignored; the second turns "helo" into "hel"
  // before "lo" follows. Shift and 1 add the "!", and the pause of 700 ms then ends the run.
  await press('Backspace H E L O Backspace L O');
  await press('Shift 1', { shiftKey: true });
  await wait(700);
  await press('Z Space', { metaKey: true, shiftKey: true });
  await press('K', { ctrlKey: true, altKey: true });
  // Repeats fold into the first press for up to 1000 ms after it: those at 300, 600 and 900 ms
  // make a count of 4, and the one at 1200 ms starts a new event.
  await press('ArrowDown ArrowDown ArrowDown ArrowDown ArrowDown ArrowDown', {}, 300);
  for (const rotation of [1, 3, -1]) hook.emit('wheel', { direction: 'vertical', rotation });
  recorder.addNarration(' my pin is 1234 ');
  vi.mocked(getFrontmostAppName).mockResolvedValue('Notes');
  await wait(1000);

  expect((await stop()).actions).toMatchObject([
    { kind: 'typed', text: 'hello!', fieldLabel: 'Subject', fieldValue: 'Re: hello!', appName: 'Mail' },
    { keys: 'cmd+shift+z' },
    { keys: 'cmd+shift+space' },
    { key: 'down', count: 4 },
    { key: 'down', count: 2 },
    { direction: 'down' },
    { direction: 'up' },
    { kind: 'said', text: 'my [redacted]' },
    { kind: 'app', appName: 'Notes' },
  ]);
});

describe('a password', () => {
  const secret = { text: '[typed a password]', isSecret: true, fieldLabel: 'Password', fieldValue: null };

  it('is kept out although Tab and Enter have moved the focus, and the name before it is kept in', async () => {
    const { screen, press, stop } = await startRecording();
    screen.focused = field('Name', 'rob');
    await press('R O B Tab');
    // The focus changes without a wait after Tab. Tab has already ended the run, so the name keeps
    // its label but is expected without a final value.
    screen.focused = field('Password', null);
    await press('H U N T E R 2 Enter');
    screen.focused = field('Search', 'unrelated');

    expect((await stop()).actions).toMatchObject([
      { text: 'rob', isSecret: false, fieldLabel: 'Name', fieldValue: null },
      { key: 'tab' },
      secret,
      { key: 'enter' },
    ]);
  });

  it('is kept out when the form moves on to its field by itself', async () => {
    const { screen, press, wait, stop } = await startRecording();
    screen.focused = field('Name', 'rob');
    await press('R O B');
    screen.focused = field('Password', null);
    // No key or click marks the move, so the name and the password form one run, and all of it has
    // to be withheld.
    await press('H U N T E R 2');
    await wait(700);

    expect((await stop()).actions).toMatchObject([secret]);
  });

  it('is kept out when the field takes longer to read than stopping waits', async () => {
    const { screen, press, stop } = await startRecording();
    // The probe's 8000 ms outlast the 3500 ms that stopping waits, so the text is still withheld
    // when the events are copied.
    Object.assign(screen, { focused: field('Password', null), probeMs: 8000 });
    await press('H U N T E R 2');

    expect((await stop()).actions).toMatchObject([{ text: null }]);
  });

  it.each([
    ['is sent before its field has been read', 1000, field('Password', null)],
    ['goes to a field that can not be read', 0, null],
    ['goes to an app that names no fields', 0, { ...field('Code', null), role: null }],
  ])('is kept out when it %s', async (_case, probeMs, focused) => {
    const { screen, press, stop } = await startRecording();
    Object.assign(screen, { focused, probeMs });
    // Enter comes after 400 ms, before the slow probe of the first case can answer. From then on
    // the focused field says nothing about where the text went.
    await press('H U N T E R 2 Enter');
    screen.focused = field('Search', 'unrelated');

    expect((await stop()).actions).toMatchObject([
      { text: null, fieldLabel: null, fieldValue: null },
      { key: 'enter' },
    ]);
  });

  it('is not suspected where a slow read finds the words in the field, or the user has only paused', async () => {
    const { screen, press, wait, stop } = await startRecording();
    Object.assign(screen, { focused: field('Search', 'tea'), probeMs: 1000 });
    await press('T E A Enter');
    // The probe must answer while Search still has the focus, where the value "tea" matches what
    // was typed.
    await wait(1000);
    screen.focused = field('Inbox', null);
    await press('C');
    // The pause ends the run after 700 ms, before a read of 1000 ms can answer. Nothing has moved
    // the focus, so the late answer still counts.
    await wait(2000);

    expect((await stop()).actions).toMatchObject([
      { text: 'tea' },
      { key: 'enter' },
      { text: 'c', fieldLabel: 'Inbox' },
    ]);
  });
});

it('does not take a slow answer about the front app for a switch back', async () => {
  const { wait, stop } = await startRecording();
  // The poll at 500 ms answers only at 1700, and those at 1000 and 1500 are skipped meanwhile.
  // Were they not, Notes would be logged first and the late Mail would look like a switch back.
  vi.mocked(getFrontmostAppName)
    .mockImplementationOnce(() => sleep(1200).then(() => 'Mail'))
    .mockResolvedValue('Notes');
  await wait(3000);

  expect((await stop()).actions).toMatchObject([{ kind: 'app', appName: 'Notes' }]);
});

describe('clicks', () => {
  it('share a fresh screen map, and go without one right after another screenshot', async () => {
    const { click, wait, stop } = await startRecording();
    // The clicks fall at 200, 500, 3000 and 3001 ms. The first is within 400 ms of the opening
    // screenshot and gets none; the third is exactly 2500 ms after the second and shares its map;
    // the fourth is 1 ms too late for that.
    for (const gapMs of [200, 300, 2500, 1]) {
      await wait(gapMs);
      click();
    }

    const { actions, labels } = await stop();
    const target = 'Save (button)';
    expect(actions).toMatchObject([
      { target: null, captureIndex: null },
      { target, captureIndex: 1 },
      { target, captureIndex: 1 },
      { target, captureIndex: 2 },
    ]);
    expect(labels).toEqual(['at the start', 'before click 2', 'before click 4', 'at the end']);
  });

  it('keep the screenshot at or before their own when the screenshots are thinned', async () => {
    const { click, wait, stop } = await startRecording();
    for (let count = 0; count < 40; count++) {
      await wait(3000);
      click();
    }

    const { actions = [], labels = [] } = await stop();
    const shown = actions.map((action) => action.kind === 'click' && labels[action.captureIndex ?? -1]);
    // The start and 40 clicks make 41 screenshots, thinned to 21, and the one at the end makes 22.
    // Click 5 had index 5, now 2, which is the screenshot of click 4.
    expect(labels).toHaveLength(22);
    expect([shown[0], shown[4], shown[39]]).toEqual(['at the start', 'before click 4', 'before click 40']);
  });

  it.each([
    [15, { target: 'Save (button)', nearby: ['Toolbar'] }],
    [130, { target: 'Toolbar', nearby: ['Save'] }],
    [150, { target: null, nearby: ['Toolbar', 'Save'] }],
    [300, { target: null, nearby: [] }],
  ])('are named by what lies around x = %i', (x, label) => {
    // At 15 the point lies in both boxes and the smaller one wins. At 130 the toolbar is 30 away,
    // inside the snap radius of 40; at 150 it is 50 away and only nearby. The blank item is never
    // named, even when in range.
    const items = [item('Toolbar', 0, 0, 100), item('Save', 10, 10, 20, 'button'), item(' ', 0, 110, 10)];
    expect(labelClick({ x, y: 15 }, items)).toEqual(label);
  });
});

it('warns and times out, and leaves no timer, listener or late screenshot to the next recording', async () => {
  const { recorder, hook, click, press, wait, stop } = await startRecording();
  const signals: string[] = [];
  recorder.on('warning', () => signals.push('warning')).on('timeUp', () => signals.push('timeUp'));
  await wait(9 * minuteMs);
  expect(signals).toEqual(['warning']);
  await wait(minuteMs);
  expect(signals).toEqual(['warning', 'timeUp']);

  // This screenshot arrives 100 ms after the click, but the recording is cancelled after 50, so it
  // comes in while the next one is running.
  vi.mocked(captureAllScreensAsJPEG).mockImplementationOnce(() => sleep(100).then(() => [fakeCapture()]));
  click();
  await press('A');
  recorder.cancel();
  expect(hook.eventNames()).toEqual([]);
  recorder.start(null);
  await wait(1000);

  expect(await stop()).toEqual({ actions: [], labels: ['at the start', 'at the end'] });
  expect(vi.getTimerCount()).toBe(0);
});
