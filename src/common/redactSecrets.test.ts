import { describe, expect, it } from 'vitest';
import { redactSecrets } from './redactSecrets';

const filler = 'a1B2'.repeat(5);

describe('redactSecrets', () => {
  it.each([
    `sk-ant-api03-${filler}`,
    `sk-proj-${filler}`,
    `rk_live_${filler}`,
    `ghp_${filler}`,
    `github_pat_${filler}`,
    `xoxb-1234-${filler}`,
    `AKIA${filler.toUpperCase()}`,
    `eyJ${filler}.${filler}.${filler}`,
    `-----BEGIN RSA PRIVATE KEY-----\n${filler}\n-----END RSA PRIVATE KEY-----`,
    '4242 4242 4242 4242',
    '1735689600000',
    'password is hunter2',
    'password is: hunter2',
    'PIN=1234',
    'api_key : abc',
  ])('replaces %s', (secret) => {
    expect(redactSecrets(`before ${secret} after`)).toBe('before [redacted] after');
  });

  it.each([
    'there is a token issue',
    "the password isn't working",
    'the spin is fast',
    'call 415 555 0134',
    'a task-management-application-for-teams',
  ])('leaves "%s" alone', (text) => {
    expect(redactSecrets(text)).toBe(text);
  });
});
