import { installFakeAudioPage } from '@dev/testing/fakes/fakeAudioPage';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { plainImage } from '@dev/testing/fakes/fakeImages';
import { integrationManager } from '@main/integrations/integrationManager';
import * as frontApp from '@main/screen/probes/frontApp';
import type { MediaAccessStatus } from '@platform/api/system';
import type { OperatingSystem } from '@platform/desktop';
import { expect, it, onTestFinished, vi } from 'vitest';
import { CompanionManager } from '../companionManager';

/**
 * Long enough for a poll to notice the grant and for the thanks to pass, so that the next step is
 * up.
 */
const pollAndThanksMs = 2500;

/** Nothing is granted yet, and the onboarding window is up. */
function guideOn(os: OperatingSystem, isPackaged = true) {
  const fake = installFakeDesktop({ os, isPackaged });
  installFakeAudioPage();
  // Set before the companion is built, so that timers it starts are under the test's control from
  // the beginning.
  vi.useFakeTimers();
  // The mocks read this record at each call, so a test can grant something midway by changing a
  // field.
  const granted: { isTrusted: boolean; microphone: MediaAccessStatus; screen: MediaAccessStatus } = {
    isTrusted: false,
    microphone: 'not-determined',
    screen: 'denied',
  };
  fake.permissions.isAccessibilityTrusted.mockImplementation(() => granted.isTrusted);
  fake.permissions.mediaAccessStatus.mockImplementation((kind) => granted[kind]);
  // Starts with no settings window found; a test that needs one gives its bounds later.
  const settingsWindow = vi.spyOn(frontApp, 'findSystemSettingsWindow').mockResolvedValue(null);

  const companion = new CompanionManager();
  const onboarding = { isOpen: vi.fn(() => true), hide: vi.fn(), show: vi.fn(), displayBounds: () => null };
  companion.onboardingVisibility = onboarding;
  // The integration manager is shared by the whole module, so listeners left on it would carry
  // over into the next test.
  onTestFinished(() => {
    companion.stop();
    integrationManager.removeAllListeners('change');
    vi.useRealTimers();
  });
  // Destroyed windows are skipped, so undefined means that no such window is open now, even if
  // there once was one.
  const windowOf = (role: string) =>
    fake.windows.created.find((window) => window.source?.query?.role === role && !window.isDestroyed());
  return { fake, companion, guide: companion.permissionGuide, granted, onboarding, settingsWindow, windowOf };
}

it('leads a Mac through all three permissions and ends in a relaunch', async () => {
  const { fake, companion, guide, granted, onboarding, windowOf } = guideOn('darwin');
  guide.startSequence();
  expect(onboarding.hide).toHaveBeenCalled();
  expect(windowOf('panel')?.bounds).toEqual({ x: 460, y: 34, width: 520, height: 236 });

  // A refused prompt leaves the step at "ask" and counts one attempt. The count is back at 0 once
  // the next step begins.
  fake.permissions.askForMicrophone.mockResolvedValue(false);
  await guide.proceed();
  expect(guide.state).toMatchObject({ step: 'microphone', phase: 'ask', attempts: 1 });
  granted.microphone = 'granted';
  await vi.advanceTimersByTimeAsync(pollAndThanksMs);
  expect(guide.state).toMatchObject({ step: 'accessibility', phase: 'ask', attempts: 0 });

  await guide.proceed();
  // The argument true is what makes macOS show its own prompt, where a plain check would stay
  // silent.
  expect(fake.permissions.isAccessibilityTrusted).toHaveBeenCalledWith(true);
  granted.isTrusted = true;
  await vi.advanceTimersByTimeAsync(pollAndThanksMs);
  // The bar belongs to the step that has just ended and must be gone before the next one.
  expect(windowOf('bar')).toBeUndefined();

  await guide.proceed();
  // Set as soon as the user goes on to screen recording, before anything is granted, because the
  // grant takes effect only after a relaunch.
  expect(companion.getState().needsRelaunchForScreenRecording).toBe(true);
  granted.screen = 'granted';
  await vi.advanceTimersByTimeAsync(pollAndThanksMs);
  expect(companion.getState().permissionGuide.phase).toBe('needs-relaunch');
  await guide.proceed();
  expect(fake.app.relaunch).toHaveBeenCalled();
});

// The sequence has a single step here: after the grant the guide is over, its panel is closed and
// onboarding is shown again once.
it('asks Windows for the microphone alone, in its settings', async () => {
  const { fake, guide, granted, onboarding, windowOf } = guideOn('win32');
  guide.startSequence();
  await guide.proceed();
  expect(fake.links.openExternal).toHaveBeenCalledWith('ms-settings:privacy-microphone');
  granted.microphone = 'granted';
  await vi.advanceTimersByTimeAsync(pollAndThanksMs);
  expect([guide.isActive, windowOf('panel'), onboarding.show.mock.calls.length]).toEqual([false, undefined, 1]);
});

// The poll finds the grant within the first second while the prompt is still open. Its late
// "false" must not turn the thanks back into a question.
it('does not take back its thanks when the prompt answers late', async () => {
  const { fake, guide, granted } = guideOn('darwin');
  const prompt = Promise.withResolvers<boolean>();
  fake.permissions.askForMicrophone.mockReturnValue(prompt.promise);
  guide.startSingle('microphone');
  const pressed = guide.proceed();
  granted.microphone = 'granted';
  await vi.advanceTimersByTimeAsync(1000);
  prompt.resolve(false);
  await pressed;
  expect(guide.state.phase).toBe('granted');
});

it('brings back the onboarding window that it hid however it ends, and no other', () => {
  const { guide, onboarding, windowOf } = guideOn('darwin');
  // A single step doesn't hide the onboarding window, so closing it has nothing to bring back.
  guide.startSingle('accessibility');
  guide.close();
  expect(onboarding.show).not.toHaveBeenCalled();

  guide.startSequence();
  // Changing to a single step midway must not lose the fact that the sequence hid the window.
  // Closing the panel by its own button counts as an end too.
  guide.startSingle('accessibility');
  windowOf('panel')?.close();
  expect(onboarding.show).toHaveBeenCalledOnce();

  // Nothing was open to hide this time, so the count of show calls stays at one.
  onboarding.isOpen.mockReturnValue(false);
  guide.startSequence();
  guide.close();
  expect(onboarding.show).toHaveBeenCalledOnce();
});

it('keeps the bar on System Settings, and drags the app from the bar alone', async () => {
  const { fake, companion, guide, settingsWindow, windowOf } = guideOn('darwin');
  // The executable lies in a bundle nested inside another. The drag must carry the outer one, as
  // checked below.
  fake.app.executablePath = '/Applications/Pavu.app/Contents/Helper.app/Pavu';
  fake.images.fromFile = () => plainImage({ width: 128, height: 128 });
  guide.startSingle('accessibility');
  await guide.proceed();
  const bar = windowOf('bar');
  // No settings window has been found yet, so this is the bar's place without one.
  expect(bar?.bounds).toMatchObject({ x: 420, y: 728 });

  // The settings window moves by two points, from 100 to 102, but the bar stays at 200 and doesn't
  // follow to 202. Such small shifts are ignored.
  for (const x of [100, 102]) {
    settingsWindow.mockResolvedValue({ x, y: 100, width: 800, height: 600 });
    await vi.advanceTimersByTimeAsync(800);
    expect(bar?.bounds).toMatchObject({ x: 200, y: 520 });
  }

  // Each window asks for a drag in turn, and only the bar is given one, though the panel is one of
  // the guide's own windows.
  for (const window of fake.windows.created) companion.permissionGuideWindows.startAppDrag(window.webContents);
  expect(bar?.draggedFiles).toEqual(['/Applications/Pavu.app']);
  expect(windowOf('panel')?.draggedFiles).toEqual([]);
});

// The step still waits for the grant as usual, only without a bar.
it('offers nothing to drag in a run from the source, which has the permissions of its terminal', async () => {
  const { companion, guide, windowOf } = guideOn('darwin', false);
  guide.startSingle('accessibility');
  await guide.proceed();
  expect([companion.getState().isPackaged, guide.state.phase, windowOf('bar')]).toEqual([false, 'waiting', undefined]);
});

it('folds away the settings box that it was started from, which would cover it', () => {
  const { companion, guide } = guideOn('darwin');
  // Opened first and checked, so that the closed box at the end is the guide's doing.
  companion.settingsBox.openSettingsBox({ view: 'settings' });
  expect(companion.overlayWindowManager.isSettingsBoxOpen).toBe(true);
  guide.startSingle('accessibility');
  expect(companion.overlayWindowManager.isSettingsBoxOpen).toBe(false);
});

it('brings out the orb when the last permission comes after onboarding', async () => {
  const { companion, guide, granted } = guideOn('win32');
  // Puts the companion past onboarding with the screen content already allowed, which leaves the
  // microphone as the last thing missing.
  companion.store.updateState({ hasCompletedOnboarding: true, hasScreenContentPermission: true });
  guide.startSingle('microphone');
  expect(companion.getState().isOverlayVisible).toBe(false);
  granted.microphone = 'granted';
  await vi.advanceTimersByTimeAsync(pollAndThanksMs);
  expect(companion.getState().isOverlayVisible).toBe(true);
});
