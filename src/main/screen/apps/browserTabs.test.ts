/*
 * Checks how browser tabs are scripted through a faked process runner: which script a browser
 * gets, how addresses travel, and how the outcome becomes a boolean or null.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, it } from 'vitest';
import { addressedTo } from '../macos/osascript';
import { closePageTab, listTabs, replacePageInTab } from './browserTabs';

it.each([
  ['Safari', 'set current tab'],
  ['Brave Browser', 'set active tab index'],
])('replaces a tab in %s, with the addresses as arguments', async (browser, showsTab) => {
  const { run } = installFakeDesktop({ os: 'darwin' }).processes;
  // The output ends in a newline, which has to be gone before it is compared with the expected
  // word.
  run.mockResolvedValueOnce('replaced\n');
  expect(await replacePageInTab(browser, 'https://WWW.x.com/a', 'https://new.test/"quoted"')).toBe(true);

  const [, script, ...values] = run.mock.lastCall?.[1] ?? [];
  // Addresses follow "--" as plain arguments, so the quotes in one can't end a string in the
  // script.
  expect(values).toEqual(['--', 'https://WWW.x.com/a', 'https://new.test/"quoted"']);
  expect(script).toContain(`tell application "${browser}"`);
  expect(script).toContain(showsTab);
  expect(script).not.toMatch(/BROWSER|new\.test/);
});

it('says whether a tab was closed', async () => {
  const { run } = installFakeDesktop({ os: 'darwin' }).processes;
  run.mockResolvedValueOnce('none\n').mockResolvedValueOnce('closed\n');
  expect(await closePageTab('Safari', 'https://box.com/')).toBe(false);
  expect(await closePageTab('Safari', 'https://box.com/')).toBe(true);
  // A refused permission counts as "not closed" instead of being thrown.
  run.mockRejectedValue(new Error('Not authorized to send Apple events'));
  expect(await closePageTab('Safari', 'https://box.com/')).toBe(false);
});

// Firefox isn't among the known browsers, and Chrome is, but not on Windows. Either reason alone
// is enough.
it.each([
  ['darwin', 'Firefox'],
  ['win32', 'Google Chrome'],
] as const)('scripts nothing on %s for %s', async (os, browser) => {
  const { run } = installFakeDesktop({ os }).processes;
  expect(await listTabs(browser)).toBeNull();
  expect(run).not.toHaveBeenCalled();
});

it('keeps a name inside its string literal', () => {
  // The backslash and the quotes must come out escaped. "$&" must stay as it is, although
  // String.replace would read it in a replacement string as the matched text.
  expect(addressedTo('a\\" & $& "', 'tell application BROWSER')).toBe('tell application "a\\\\\\" & $& \\""');
});
