import { existsSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import { type FakeDesktop, installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { lacks } from '@dev/testing/machineNeeds';
import { beforeEach, expect, it, vi } from 'vitest';
import { clearApiKey, describeApiKeys, getApiKey, loadApiKeys, setApiKey } from './apiKeyStore';
import { seal } from './sealedText';
import { userDataPath } from './userData';

const keysPath = () => userDataPath('api-keys.json');
const storedKeys = () => JSON.parse(readFileSync(keysPath(), 'utf8'));

let fake: FakeDesktop;
beforeEach(() => {
  fake = installFakeDesktop();
});

it('lets only its owner read the file', async ({ skip }) => {
  skip(...lacks('fileModes'));
  await setApiKey('openai', 'sk-5678');
  expect(statSync(keysPath()).mode & 0o777).toBe(0o600);
});

it('stores keys sealed, shows only their ends, and removes the file with the last one', async () => {
  const log = vi.spyOn(console, 'log');
  await Promise.all([setApiKey('anthropic', 'sk-ant-1234'), setApiKey('openai', 'sk-5678')]);

  expect(storedKeys()).toEqual({ anthropic: await seal('sk-ant-1234'), openai: await seal('sk-5678') });

  clearApiKey('openai');
  expect(describeApiKeys()).toEqual({
    anthropic: { isSet: true, lastFour: '1234' },
    openai: { isSet: false, lastFour: null },
  });
  clearApiKey('anthropic');
  expect(existsSync(keysPath())).toBe(false);
  expect(log.mock.calls.join()).not.toContain('sk-');
});

it('does not lose one key because the other no longer decrypts', async () => {
  writeFileSync(keysPath(), JSON.stringify({ anthropic: 'AAAA', openai: await seal('sk-5678') }));
  await loadApiKeys();
  expect([getApiKey('anthropic'), getApiKey('openai')]).toEqual([null, 'sk-5678']);
});

it('names only the kind of failure when the file is damaged', async () => {
  const warn = vi.spyOn(console, 'warn');
  writeFileSync(keysPath(), 'sk-pasted-by-hand');
  await loadApiKeys();
  expect(warn.mock.calls).toEqual([['⚠️ Could not read saved API keys:', 'SyntaxError']]);
});

it('without encryption saves nothing, and clears one key without losing the other', async () => {
  const openai = await seal('sk-5678');
  writeFileSync(keysPath(), JSON.stringify({ anthropic: await seal('sk-ant-1234'), openai }));
  fake.secrets.isAvailable.mockResolvedValue(false);
  await loadApiKeys();

  expect(getApiKey('openai')).toBeNull();
  await expect(setApiKey('openai', 'sk-new')).rejects.toThrow("can't encrypt the key");
  clearApiKey('anthropic');
  expect(storedKeys()).toEqual({ openai });
});

it('does not use a key that it could not write', async () => {
  mkdirSync(keysPath());
  await expect(setApiKey('openai', 'sk-5678')).rejects.toThrow();
  expect(getApiKey('openai')).toBeNull();
});
