/*
 * Exercises the window managers, page loading, state pushes and the audio bridge against a fake
 * desktop. A test installs the fake first, then drives a window by hand with events such as a
 * crash or a finished load, and reads what was loaded or sent. The tests about crashes and endless
 * waiting run on fake timers, so minutes pass at once.
 */
import { operations } from '@bridge/operations';
import { emptyCompanionState } from '@common/companion/companionState';
import { minuteMs } from '@common/durations';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { FakeWindow } from '@dev/testing/fakes/fakeWindow';
import { afterEach, describe, expect, it, vi } from 'vitest';
import { AudioWindowBridge } from './audioWindowBridge';
import { MemoryWindowManager } from './memoryWindowManager';
import { OnboardingWindowManager } from './onboardingWindowManager';
import { loadRendererPage } from './rendererPage';
import { broadcastCompanionState } from './stateBroadcast';

const looseWindow = () => new FakeWindow({ width: 1, height: 1 });

afterEach(() => void vi.useRealTimers());

it('opens each ordinary window once, and stays in the dock until the last one closes', () => {
  const { app, windows } = installFakeDesktop({ os: 'darwin' });
  const [memory, onboarding] = [new MemoryWindowManager(), new OnboardingWindowManager()];
  memory.show();
  memory.show();
  onboarding.show();
  // Three calls to show give two windows, because the second call for memory reuses the open one.
  // toMatchObject also compares the length of an array, so a third window would fail here.
  expect(windows.created).toMatchObject([{ isProtected: true }, { isProtected: true, state: 'hidden' }]);

  onboarding.close();
  // The memory window is still open, so closing onboarding must not take the dock icon away.
  expect(app.setDockIconVisible).toHaveBeenLastCalledWith(true);
  expect(onboarding.isOpen()).toBe(false);
  windows.created[0]?.close();
  expect(app.setDockIconVisible).toHaveBeenLastCalledWith(false);
});

// The variable is set in both cases, so the packaged case shows that it is ignored. Its closing
// slash is gone from the expected address.
it.each([
  [false, 'http://localhost:5173'],
  [true, undefined],
])('with isPackaged %s, pages come from %s', (isPackaged, serverURL) => {
  installFakeDesktop({ isPackaged });
  vi.stubEnv('PAVU_PAGE_SERVER_URL', 'http://localhost:5173/');
  const window = looseWindow();
  loadRendererPage(window, 'permissionGuide', { role: 'bar' });
  expect(window.source).toEqual({ page: 'permissionGuide', query: { role: 'bar' }, serverURL });
});

// With no time between them, crashes one to three reload the page, and the fourth makes a list of
// four, over the limit of three. An hour apart, each crash finds the one before it older than ten
// minutes, so the list holds one time and all ten reload.
it.each([
  [0, 3],
  [60, 10],
])('of ten crashes %i minutes apart, loads the page again after %i', (minutesApart, reloads) => {
  vi.useFakeTimers();
  installFakeDesktop();
  const window = looseWindow();
  const load = vi.spyOn(window, 'load');
  loadRendererPage(window, 'audio');
  for (let crash = 0; crash < 10; crash++) {
    window.events.emit('crashed', 'oom');
    vi.advanceTimersByTime(minutesApart * minuteMs);
  }
  // The extra one is the first load, which loadRendererPage does itself.
  expect(load).toHaveBeenCalledTimes(1 + reloads);
});

it('sends the state to every page but the audio page', () => {
  installFakeDesktop();
  // Two overlay windows show that a push reaches every window of a page, not just the first one
  // found.
  const windows = (['overlay', 'overlay', 'consent', 'audio'] as const).map((page) => {
    const window = looseWindow();
    loadRendererPage(window, page);
    return window;
  });
  broadcastCompanionState(emptyCompanionState);
  expect(windows.map((window) => window.sentOn(operations.onCompanionState.channel).length)).toEqual([1, 1, 1, 0]);
});

describe('the audio window', () => {
  function startBridge() {
    const fake = installFakeDesktop();
    const bridge = new AudioWindowBridge();
    // Not awaited, because the tests need the window while its page is still loading.
    const ready = bridge.start();
    return { fake, bridge, ready, window: fake.windows.created[0] ?? expect.unreachable() };
  }

  it('holds commands until its page has loaded, and drops them once it is destroyed', async () => {
    const { fake, bridge, window } = startBridge();
    const sent = bridge.send({ type: 'listMicrophones' });
    // Gives a command that did not wait for the page the chance to show up in the check below.
    await Promise.resolve();
    expect(window.sent).toEqual([]);
    window.finishLoading();
    await sent;

    bridge.destroy();
    await bridge.send({ type: 'listMicrophones' });
    expect(window.sentOn(operations.onAudioCommand.channel)).toEqual([{ type: 'listMicrophones' }]);
    expect(fake.windows.created).toHaveLength(1);
  });

  it('keeps for a page that loads again only the commands sent since it last crashed', async () => {
    const { bridge, window } = startBridge();
    window.finishLoading();
    window.events.emit('crashed', 'oom');
    // Sent between two crashes, so it was meant for a page that is gone: its promise resolves, yet
    // the command is not delivered.
    const stale = bridge.send({ type: 'holdSpeech' });
    window.events.emit('crashed', 'oom');
    const fresh = bridge.send({ type: 'listMicrophones' });
    await Promise.resolve();
    expect(window.sent).toEqual([]);
    window.finishLoading();
    await Promise.all([stale, fresh]);
    expect(window.sentOn(operations.onAudioCommand.channel)).toEqual([{ type: 'listMicrophones' }]);
  });

  it('takes audio events from its own page only', () => {
    const { fake, bridge, window } = startBridge();
    const heard = vi.fn();
    bridge.on('audioEvent', heard);
    window.finishLoading();
    for (const { webContents } of [looseWindow(), window]) {
      fake.messaging.send(webContents, operations.sendAudioEvent.channel, { type: 'voiceReady' });
    }
    expect(heard).toHaveBeenCalledOnce();
  });

  it('lets nobody wait for ever for a page that never loads', async () => {
    vi.useFakeTimers();
    const warn = vi.spyOn(console, 'warn');
    const { bridge, ready } = startBridge();
    // Runs out the wait for the page, as finishLoading is not called here. The start must then
    // resolve and not reject.
    vi.runAllTimers();
    await ready;
    expect(warn).toHaveBeenCalledWith(expect.stringContaining('audio page did not load'));

    const onCrash = vi.fn();
    await bridge.on('crashed', onCrash).send({ type: 'listMicrophones' });
    expect(onCrash).toHaveBeenCalledOnce();
  });
});
