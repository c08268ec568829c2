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
    ...['AIza', 'glpat-', 'hf_', 'npm_', 'ghu_', 'ghr_', 'xapp-1-', `SG.${filler}.`].map((prefix) => prefix + filler),
    'password for Netflix is Tulip42',
    'password for sam@example.com at Barnes and Noble is p@ssword',
    'passphrase that I use at work, by the way, is "open the door"',
    'passcode (iPad) was 123456',
    'password for Netflix: Tulip42',
    "password for Netflix, it's Tulip42",
    'password’s Tulip42',
    'PIN is 4 7 1 1',
    'PIN 4 7 1 1',
    'password for work and home is now $ecret42',
    'pin number for the Visa card is four, seven, one, one',
    'DB_PASSWORD=tulip',
    'PGPASSWORD="two words"',
    'AWS_SECRET_ACCESS_KEY = wJal/r9',
    'client_secret=tulip',
    'db_password: tulip42',
    'password for Netflix is, uh, Tulip42',
    'password for Netflix and Disney Plus is Tulip42',
    'password right now is Tulip42',
    'secret is tulip',
  ])('replaces %s', (secret) => {
    expect(redactSecrets(`before ${secret} after`)).toBe('before [redacted] after');
  });

  it.each([
    ['my password for Netflix is sunshine', 'my [redacted]'],
    [
      "Remember that the user's password at work is tulip forty two, please",
      "Remember that the user's [redacted] please",
    ],
    ["my password's t u l i p and it works", 'my [redacted] and it works'],
    ['my password for work is one time 42', 'my [redacted]'],
    ['my password is Tulip 42', 'my [redacted]'],
    ['I told you the password to the safe is swordfish with a capital S', 'I told you the [redacted] with a capital S'],
    ['I changed my password for Netflix to Tulip42', 'I changed my [redacted]'],
    ['my password for Netflix is sunshine lowercase', 'my [redacted] lowercase'],
    ['the pin I use is 4711', 'the [redacted]'],
    ['the pin for the door is 4711 write it down', 'the [redacted] write it down'],
    ['my passphrase is correct horse battery staple', 'my [redacted]'],
    ['my password for work is old but my PIN for the door is 4711', 'my password for work is old but my [redacted]'],
    ['https://example.com/feed?access_token=tulip', 'https://example.com/feed?[redacted]'],
    ['postgres://sam:tu@lip@db.example.com/shop', 'postgres://sam:[redacted]@db.example.com/shop'],
    [
      '{"user":"sam","password": "tu\\"lip 42","pin":4711}',
      '{"user":"sam","password": "[redacted]","pin":"[redacted]"}',
    ],
    ["{'accessToken': 'tulip'}", `{'accessToken': "[redacted]"}`],
    ['"{\\"client_secret\\":\\"tulip\\"}"', '"{\\"client_secret\\":"[redacted]"}"'],
  ])('cuts the secret from %s, and nothing more the second time', (text, expected) => {
    expect(redactSecrets(text)).toBe(expected);
    expect(redactSecrets(expected)).toBe(expected);
  });

  it.each([
    'there is a token issue',
    "the password isn't working",
    'the spin is fast',
    'call 415 555 0134',
    'a task-management-application-for-teams',
    'the secret to good bread is time',
    'the secret is to keep stirring',
    'the pin is on the map',
    'the password to her heart is chocolate',
    'the passcode on my phone is Face ID only',
    'the password for the wifi is staff only',
    'my password for work is murder to type',
    'my password for work is brand new',
    'my password for work is one I never use',
    'the password for the wifi is one word',
    "my password for Netflix is someone else's",
    'the password I use is muscle memory',
    'the password on my laptop is Windows Hello',
    'the password for the site is Google sign-in',
    'the password for the portal is one-time',
    "my password's first letter is a capital",
    'the password for the network is WPA2 protected',
    'I sent my password to Office365',
    'I changed jobs and my password to Netflix expired',
    'the pin I bought was 1999',
    'the pin for the restaurant is 1200 Main Street',
    'my password manager is 1Password',
    'the password for the wifi is on the fridge',
    'my password for Netflix is wrong again',
    'my password at work is expiring tomorrow',
    'my password for the bank is twelve characters long',
    "my password for the bank is Sam's idea",
    'resetting my password on Windows is torture',
    'I changed my password for work and the meeting is B12a',
    'I need the password for this. Which one is v2beta?',
    "my password's too short, so check the password's strength",
    'the best place for a password at work is 1Password',
    'the password on the sticker is microscopic',
    'a passphrase is longer than a password',
    'the pin on the map is 1200 metres away',
    'the pin for the LED is GPIO17',
    'hf_hub_download reads npm_config_registry',
    'http://localhost:8080?mail=sam@example.com',
    '{"max_tokens": 2048, "token_type": "bearer", "isSecret": true}',
    'access_token: the token to use',
  ])('leaves "%s" alone', (text) => {
    expect(redactSecrets(text)).toBe(text);
  });

  // A pattern that went back over the text would take minutes here.
  it.each(['eyJ-', '-----BEGIN PRIVATE KEY-----', 'password for ', 'set password ', 'a_', '://a:', '"token', ' '])(
    'gets through a megabyte of "%s"',
    (piece) => {
      const text = piece.repeat(1_000_000 / piece.length);
      expect(redactSecrets(text) === text).toBe(true);
    },
  );
});
