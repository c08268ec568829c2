/*
 * Runs the settings store against real files in the fake desktop's user data folder. The store
 * keeps its record per desktop, so a newly installed one makes it load afresh. The first get or
 * set in a test reads the file, so a prepared file has to be written before that.
 */
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { beforeEach, expect, it } from 'vitest';
import { getSetting, isSettingChosenByUser, markSettingChosenByUser, setSetting } from './settingsStore';
import { userDataPath } from './userData';

/**
 * A function, because the folder depends on the desktop installed at the time of the call.
 */
const settingsPath = () => userDataPath('settings.json');
const storedSettings = () => JSON.parse(readFileSync(settingsPath(), 'utf8'));

beforeEach(() => void installFakeDesktop());

it('lays the stored keys over the defaults, keeps unknown ones and drops retired ones', () => {
  writeFileSync(settingsPath(), JSON.stringify({ speechPace: 'slower', fromTheFuture: 1, isShapeLabEnabled: true }));

  // This first read also writes the merged record back, which the checks below rely on.
  expect(getSetting('speechPace')).toBe('slower');
  expect(storedSettings()).toMatchObject({
    isOrbEnabled: true,
    fromTheFuture: 1,
    analyticsDistinctId: getSetting('analyticsDistinctId'),
  });
  expect(storedSettings()).not.toHaveProperty('isShapeLabEnabled');
});

// The first text is cut off and fails to parse; the other two are valid JSON but hold no record.
it.each(['{"speechPace": "slo', '[]', 'null'])('moves the damaged file %s aside and starts afresh', (damaged) => {
  writeFileSync(settingsPath(), damaged);

  expect(getSetting('speechPace')).toBe('normal');
  const [aside = ''] = readdirSync(userDataPath()).filter((name) => name.includes('damaged'));
  expect(readFileSync(userDataPath(aside), 'utf8')).toBe(damaged);
});

it('records each choice once, in order', () => {
  for (const key of ['areCaptionsEnabled', 'shouldAskBeforeActing', 'areCaptionsEnabled'] as const) {
    markSettingChosenByUser(key);
  }
  // The third mark finds its key already listed and changes nothing, so the first position stays.
  expect(storedSettings().userChosenSettingKeys).toEqual(['areCaptionsEnabled', 'shouldAskBeforeActing']);
  expect(isSettingChosenByUser('selectedSpeechProviderId')).toBe(false);
});

it('keeps a value whose write failed, and stores it with the next one', () => {
  setSetting('isOrbEnabled', false);
  rmSync(settingsPath());
  // A folder in the file's place makes the next write fail, while the new value stays in memory.
  mkdirSync(settingsPath());
  setSetting('speechPace', 'slower');
  rmSync(settingsPath(), { recursive: true });
  setSetting('isMemoryEnabled', false);

  // Each write stores the whole record, so the last one also brings "slower" to the disk.
  expect(storedSettings()).toMatchObject({ isOrbEnabled: false, speechPace: 'slower', isMemoryEnabled: false });
});
