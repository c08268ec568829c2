/*
 * Checks that a secret survives a round trip through the key file, that another key file cannot
 * open it, and that the file's mode is 0600.
 */
import { statSync } from 'node:fs';
import { join } from 'node:path';
import { lacks } from '@dev/testing/machineNeeds';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { expect, test } from 'vitest';
import { keyFileSecrets } from './keyFileSecrets';

test('a secret opens only with the same key file, which only its owner can read', async ({ skip }) => {
  const keyFile = join(temporaryFolder(), 'secrets.key');
  const encrypted = await keyFileSecrets(() => keyFile).encrypt('sk-sécret');

  expect(encrypted.includes('sk-')).toBe(false);
  expect(await keyFileSecrets(() => keyFile).decrypt(encrypted)).toBe('sk-sécret');
  await expect(keyFileSecrets(() => `${keyFile}.other`).decrypt(encrypted)).rejects.toThrow();
  // Comes after the encryption checks, so they run even on machines without file modes.
  skip(...lacks('fileModes'));
  expect(statSync(keyFile).mode & 0o777).toBe(0o600);
});
