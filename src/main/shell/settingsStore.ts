import { randomUUID } from 'node:crypto';
import { existsSync, readFileSync, renameSync } from 'node:fs';
import { isRecord } from '@common/json';
import { defaultSettings, type SettingKey, type Settings } from '@common/shell/settings';
import { writeFileAtomically } from './atomicFile';
import { oncePerDesktop } from './oncePerDesktop';
import { userDataPath } from './userData';

const retiredKeys = ['selectedProviderId', 'selectedClaudeModel', 'isShapeLabEnabled'];

const settingsPath = () => userDataPath('settings.json');

const loadSettings = oncePerDesktop((): Settings => {
  // The file is the app's own, so its values are trusted. Keys of a newer version are carried along.
  const settings = { ...defaultSettings, analyticsDistinctId: randomUUID(), ...readStoredSettings() };
  saveSettings(settings);
  return settings;
});

/** The record's own value: copy it before changing it, and hand the copy to `setSetting`. */
export function getSetting<Key extends SettingKey>(key: Key): Settings[Key] {
  return loadSettings()[key];
}

export function setSetting<Key extends SettingKey>(key: Key, value: Settings[Key]): void {
  const settings = loadSettings();
  settings[key] = value;
  saveSettings(settings);
}

/** The cloud's defaults apply only to what the user has not chosen. */
export function isSettingChosenByUser(key: SettingKey): boolean {
  return getSetting('userChosenSettingKeys').includes(key);
}

export function markSettingChosenByUser(key: SettingKey): void {
  if (!isSettingChosenByUser(key)) setSetting('userChosenSettingKeys', [...getSetting('userChosenSettingKeys'), key]);
}

function readStoredSettings(): Record<string, unknown> {
  if (!existsSync(settingsPath())) return {};
  try {
    const stored: unknown = JSON.parse(readFileSync(settingsPath(), 'utf8'));
    if (!isRecord(stored)) throw new Error('The file holds no record.');
    for (const key of retiredKeys) delete stored[key];
    return stored;
  } catch (error) {
    console.warn('⚠️ Failed to read settings, using defaults:', error);
    moveSettingsAside();
    return {};
  }
}

function moveSettingsAside(): void {
  try {
    renameSync(settingsPath(), `${settingsPath()}.damaged-${Date.now()}`);
  } catch (error) {
    console.warn('⚠️ Could not move the damaged settings aside:', error);
  }
}

function saveSettings(settings: Settings): void {
  try {
    writeFileAtomically(settingsPath(), JSON.stringify(settings, null, 2));
  } catch (error) {
    console.warn('⚠️ Failed to write settings:', error);
  }
}
