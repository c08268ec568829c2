/*
 * Runs the app's own account service, request and socket clients against a cloud on this computer.
 * Each test starts its cloud through a helper, then judges by what the client ends up with: a
 * state, a token, an error or a socket's protocol.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { AccountService, accountService } from '@main/shell/cloud/accountService';
import { cloudWrite } from '@main/shell/cloud/cloudRequest';
import { openCloudSocket } from '@main/shell/cloud/cloudSocket';
import { expect, it } from 'vitest';
import { signedInCloud, testCloud } from '../testing/signedInCloud';
import { temporaryFolder } from '../testing/temporaryFolder';
import { approveSignIn } from './signIn/approveSignIn';

/**
 * Never rejects, so an accepted and a refused socket can be compared as plain strings.
 */
function outcomeOf(socket: WebSocket): Promise<string> {
  return new Promise((resolve) => {
    socket.onopen = () => resolve(socket.protocol);
    socket.onerror = () => resolve('refused');
  });
}

it('redeems a code only with the verifier whose challenge it was given', async () => {
  const { fake } = await testCloud();
  // The replacement has 43 characters, the length of a real SHA-256 challenge, so the request
  // keeps its form and only the match with the verifier is broken.
  fake.links.openExternal.mockImplementation((url) =>
    approveSignIn(url.replace(/code_challenge=[^&]+/, `code_challenge=${'A'.repeat(43)}`)),
  );
  await accountService.signIn();
  expect(accountService.currentState.isSignedIn).toBe(false);
});

it('takes a refresh token once, also after a restart, and does not keep it readable', async () => {
  const folder = temporaryFolder();
  const { fake, user } = await signedInCloud({ way: 'personal', folder });
  const kept = readdirSync(join(folder, user.id)).map((name) => readFileSync(join(folder, user.id, name), 'utf8'));
  expect(kept.join()).not.toContain('refresh_');

  // A second cloud on the same folder stands for the restart: it knows only what the first one
  // saved.
  await testCloud({ way: 'personal', folder, fake });
  const copy = new AccountService();
  await copy.load();
  // The order matters. The copy spends the saved refresh token first, which leaves the original
  // service holding a used one, so its forced refresh has to come back empty.
  expect(await copy.getAccessToken()).not.toBeNull();
  expect(await accountService.getAccessToken({ forceRefresh: true })).toBeNull();
});

it('names the fields of a wrong body', async () => {
  await signedInCloud();
  await expect(cloudWrite('/me/turns', { method: 'POST', body: { turns: 'none' } })).rejects.toMatchObject({
    code: 'VALIDATION_FAILED',
    message: expect.stringContaining('turns: '),
  });
});

it('opens a socket only for a valid token and its own protocol, and lets a test refuse it', async () => {
  const { traffic } = await signedInCloud();
  const token = String(await accountService.getAccessToken());
  const open = (protocol: string, bearer: string) => outcomeOf(openCloudSocket('/voice/speech/live', protocol, bearer));

  expect(await open('pavu-speech', token)).toBe('pavu-speech');
  expect(await open('pavu-speech', 'forged')).toBe('refused');
  expect(await open('pavu-listen', token)).toBe('refused');
  // Token and protocol are those of the first case, so only the scripted failure can explain the
  // refusal.
  traffic.fail('GET /voice/*', 503);
  expect(await open('pavu-speech', token)).toBe('refused');
});
