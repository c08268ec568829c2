/*
 * Runs the opening tools on a fake Mac whose default browser is Safari. Tab scripts are answered
 * by queued process outputs, so the tests can tell a reused tab from a new one by the wording, the
 * number of script runs and the number of links opened.
 */
import { hourMs } from '@common/durations';
import { toolkitUnderTest } from '@dev/testing/underTest/toolkitUnderTest';
import { expect, it, vi } from 'vitest';

function macWithSafari() {
  const setup = toolkitUnderTest({ os: 'darwin' });
  setup.fake.links.appNameFor.mockReturnValue('Safari');
  // Reusing or closing a tab takes two script runs: the first lists the open tabs, the second acts
  // on one and reports the outcome.
  const tabsAnswer = (tabs: string, outcome: string) =>
    setup.fake.processes.run.mockResolvedValueOnce(tabs).mockResolvedValueOnce(outcome);
  const open = async (url: string, options = {}) => (await setup.run('open_url', { url, ...options })).text;
  return { ...setup, tabsAnswer, open };
}

it('reuses its own tab for two hours, unless a new one is asked for or the tab is gone', async () => {
  const { fake, open, tabsAnswer } = macWithSafari();
  expect(await open('https://WWW.One.test')).toBe('Opened https://www.one.test/ in a new tab in Safari.');
  tabsAnswer('https://one.test/later', 'replaced');
  expect(await open('https://two.test/')).toContain('in the tab you had open in Safari');
  expect(await open('https://three.test/', { new_tab: true })).toContain('in a new tab');
  // At exactly two hours the page is already too old, so no tab script runs and the count below
  // stays at two.
  vi.advanceTimersByTime(2 * hourMs);
  expect(await open('https://four.test/')).toContain('in a new tab');
  expect(fake.processes.run).toHaveBeenCalledTimes(2);

  // An empty list means that the tab is gone. The four links opened are one, three, four and five;
  // two went into the tab of one.
  fake.processes.run.mockResolvedValueOnce('');
  expect(await open('https://five.test/')).toContain('in a new tab');
  expect(fake.links.openExternal).toHaveBeenCalledTimes(4);
});

// Opening the second page replaces the memory of the first, so one.test stays open although its
// tab is listed too.
it('closes only the page that it opened last, and only once', async () => {
  const { run, open, tabsAnswer } = macWithSafari();
  await open('https://one.test/');
  await open('https://two.test/', { new_tab: true });
  tabsAnswer('https://one.test/\nhttps://two.test/', 'closed');
  expect((await run('close_page')).text).toContain('Closed your two.test tab');
  expect(await run('close_page')).toMatchObject({ isError: true, text: expect.stringContaining('No page of yours') });
});

it('opens no other scheme, and words an app that does not start', async () => {
  const { fake, run, open } = macWithSafari();
  // The error thrown by the tool reaches the model as the text of its result.
  expect(await open('file:///etc/passwd')).toBe('Only http and https links can be opened.');
  expect(fake.links.openExternal).not.toHaveBeenCalled();
  expect(await run('open_app', { name: 'Nope' })).toEqual({ text: 'Couldn\'t open "Nope".', isError: true });
});
