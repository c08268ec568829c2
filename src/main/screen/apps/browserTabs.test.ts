import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, it } from 'vitest';
import { addressedTo } from '../macos/osascript';
import { closePageTab, replacePageInTab } from './browserTabs';

const otherTabs = 'missing value\nhttps://box.com/\nhttps://search.test/?q=x.com\nhttps://x.com.evil.test/\n';

it.each([
  ['Safari', 'set current tab'],
  ['Brave Browser', 'set active tab index'],
])('replaces the first tab of the host in %s, with the addresses as arguments', async (browser, showsTab) => {
  const { run } = installFakeDesktop({ os: 'darwin' }).processes;
  run.mockResolvedValueOnce(`${otherTabs}https://WWW.x.com/a\nhttps://x.com/b\n`).mockResolvedValueOnce('replaced\n');
  expect(await replacePageInTab(browser, 'x.com', 'https://new.test/"quoted"')).toBe(true);

  const [, script, ...values] = run.mock.lastCall?.[1] ?? [];
  expect(values).toEqual(['--', 'https://WWW.x.com/a', 'https://new.test/"quoted"']);
  expect(script).toContain(`tell application "${browser}"`);
  expect(script).toContain(showsTab);
  expect(script).not.toMatch(/BROWSER|new\.test/);
});

it('closes a tab of that very host and no other', async () => {
  const { run } = installFakeDesktop({ os: 'darwin' }).processes;
  run.mockResolvedValueOnce(otherTabs);
  expect(await closePageTab('Safari', 'x.com')).toBe(false);
  expect(run).toHaveBeenCalledOnce();

  run.mockResolvedValueOnce(otherTabs).mockResolvedValueOnce('closed\n');
  expect(await closePageTab('Safari', 'box.com')).toBe(true);
  run.mockRejectedValue(new Error('Not authorized to send Apple events'));
  expect(await closePageTab('Safari', 'box.com')).toBe(false);
});

it.each([
  ['darwin', 'Firefox'],
  ['win32', 'Google Chrome'],
] as const)('scripts nothing on %s for %s', async (os, browser) => {
  const { run } = installFakeDesktop({ os }).processes;
  expect(await replacePageInTab(browser, 'x.com', 'https://x.com/')).toBe(false);
  expect(run).not.toHaveBeenCalled();
});

it('keeps a name inside its string literal', () => {
  expect(addressedTo('a\\" & $& "', 'tell application BROWSER')).toBe('tell application "a\\\\\\" & $& \\""');
});
