/*
 * Runs a whole companion from the test harness and checks when its overlay comes up, stays, moves
 * to another display and goes again. Tests that depend on delays go through onFakeClock, which
 * adds spies and a fake clock to that companion; the two about displays run on the real clock and
 * replace what the desktop reports about its displays. The results are read from the companion's
 * state, the stored settings and the spies.
 */
import { fakeDisplay } from '@dev/testing/fakes/fakeDesktop';
import { companionUnderTest } from '@dev/testing/underTest/companionUnderTest';
import { getSetting } from '@main/shell/settingsStore';
import { desktop } from '@platform/desktop';
import { expect, it, onTestFinished, vi } from 'vitest';

async function onFakeClock(isOrbEnabled: boolean) {
  const test = await companionUnderTest({ isOrbEnabled });
  // The clock is swapped after the companion has been built, so the awaited setup still runs on
  // real timers.
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { companion } = test;
  // No card is open unless a test flips this getter, as the last one does.
  const hasStage = vi.spyOn(companion.toolkit.drawing, 'hasStage', 'get').mockReturnValue(false);
  const forgetDrawings = vi.spyOn(companion.toolkit, 'forgetDrawings');
  return {
    ...test,
    hasStage,
    forgetDrawings,
    isVisible: () => companion.getState().isOverlayVisible,
    // Closing is only a request. The event that says the box has folded away is emitted by hand,
    // and until then the overlay has to stay.
    foldBoxAway(): void {
      companion.settingsBox.closeSettingsBox();
      companion.overlayWindowManager.emit('settingsBoxClosed');
    },
  };
}

it('shows the overlay for the settings box alone, and keeps it for a line that is still spoken', async () => {
  const { companion, isVisible, foldBoxAway, finishSpeaking } = await onFakeClock(false);
  companion.settingsBox.openSettingsBox({ view: 'settings' });
  expect(isVisible()).toBe(true);
  foldBoxAway();
  expect(isVisible()).toBe(false);

  companion.settingsBox.openSettingsBox({ view: 'settings' });
  companion.speaker.speakStandalone('one moment.');
  foldBoxAway();
  expect(isVisible()).toBe(true);
  finishSpeaking();
  // Four seconds after the last word the overlay must be gone, as the orb is off and nothing else
  // holds it.
  vi.advanceTimersByTime(4000);
  expect(isVisible()).toBe(false);
});

it('turns the orb off only once the box has folded away, and takes its drawings along', async () => {
  const { companion, isVisible, foldBoxAway, forgetDrawings } = await onFakeClock(true);
  companion.settingsBox.openSettingsBox({ view: 'settings' });
  // With the box open this only makes the overlay transient, so it is still visible on the next
  // line.
  companion.preferences.setOrbEnabled(false);
  expect(isVisible()).toBe(true);
  foldBoxAway();
  expect(isVisible()).toBe(false);

  companion.preferences.setOrbEnabled(true);
  // Folding the box away has already used the spy. Wiped here, it can only be satisfied by the
  // switch-off that follows, which happens with no box open.
  forgetDrawings.mockClear();
  companion.preferences.setOrbEnabled(false);
  expect(isVisible()).toBe(false);
  expect(forgetDrawings).toHaveBeenCalled();
});

it('brings the orb to a display that was attached while it showed', async () => {
  const { companion } = await companionUnderTest();
  const { displays } = desktop();
  const attached = fakeDisplay(2, { x: 1440, y: 0, width: 1920, height: 1080 });
  vi.spyOn(displays, 'all').mockReturnValue([displays.primary(), attached]);
  vi.spyOn(displays, 'nearestPoint').mockReturnValue(attached);

  // The test fires no display event. It polls until the companion has noticed the new display by
  // itself and has two overlay windows.
  await expect.poll(() => companion.overlayWindowManager.allWebContents).toHaveLength(2);
  expect(companion.getState()).toMatchObject({ homeDisplayBounds: attached.bounds, isOverlayVisible: true });
});

it('rests a dropped orb inside the nearest display, in the points of that display', async () => {
  const { companion } = await companionUnderTest();
  const second = fakeDisplay(2, { x: 1440, y: -100, width: 1920, height: 1080 });
  vi.spyOn(desktop().displays, 'nearestPoint').mockReturnValue(second);
  companion.orbHome.handleOrbDropped({ x: 3390, y: 200.4 });
  // The key is the display's x, y, width and height. Across, 3390 - 1440 = 1950 lies past the
  // right edge and is held at 1920; down, 200.4 + 100 = 300.4 is rounded to 300.
  expect(getSetting('orbHomeByDisplay')).toEqual({ '1440,-100,1920,1080': { x: 1920, y: 300 } });
  expect(companion.getState().homeDisplayBounds).toEqual(second.bounds);
});

it('clears marks ten seconds after the last word, and never from under a card', async () => {
  const { companion, hasStage, forgetDrawings, finishSpeaking } = await onFakeClock(true);
  const showMarks = () => companion.drawings.handleDrawingMoved('mark', 0, 0, false);
  companion.speaker.speakStandalone('look here.');
  showMarks();
  // Half a minute of speech does not count towards the ten seconds, which start when the speaking
  // ends.
  vi.advanceTimersByTime(30_000);
  finishSpeaking();
  vi.advanceTimersByTime(10_000);
  expect(forgetDrawings).not.toHaveBeenCalled();
  vi.advanceTimersByTime(1000);
  expect(forgetDrawings).toHaveBeenCalledOnce();

  // With a card open, even a whole minute adds no second call.
  hasStage.mockReturnValue(true);
  showMarks();
  vi.advanceTimersByTime(60_000);
  expect(forgetDrawings).toHaveBeenCalledOnce();
});
