/*
 * Checks which tab a page opens in or is closed from, against a pretend Safari whose tabs are a
 * plain array. The tools change that array through the faked script runner, and the tests change
 * it directly to play the user. Most cases ask one question: can the tool tell its own tab from
 * the user's, and does it leave theirs alone when it can't?
 */
import { hourMs } from '@common/durations';
import { toolkitUnderTest } from '@dev/testing/underTest/toolkitUnderTest';
import { expect, it, vi } from 'vitest';

/** A Mac whose Safari has these tabs open, and does to them what the scripts ask. */
function macWithSafari(...tabs: string[]) {
  const setup = toolkitUnderTest({ os: 'darwin' });
  setup.fake.links.appNameFor.mockReturnValue('Safari');
  setup.fake.links.openExternal.mockImplementation(async (address) => void tabs.push(address));
  // The values after the script tell the calls apart: none lists the tabs, one closes that tab,
  // and two put the second address in place of the first.
  setup.fake.processes.run.mockImplementation(async (file, [, , , earlier, next]) => {
    if (file !== 'osascript') throw new Error('Not found');
    if (!earlier) return tabs.join('\n');
    tabs.splice(tabs.indexOf(earlier), 1, ...(next ? [next] : []));
    return next ? 'replaced' : 'closed';
  });
  const open = async (url: string, options = {}) => (await setup.run('open_url', { url, ...options })).text;
  return { ...setup, tabs, open };
}

it('reuses its own tab for two hours, unless a new one is asked for or the tab is gone', async () => {
  const { open, tabs } = macWithSafari();
  expect(await open('https://WWW.One.test')).toBe('Opened https://www.one.test/ in a new tab in Safari.');
  // The page has moved on within its own host, and the www form it was opened with counts as the
  // same host, so the tab is still recognised.
  tabs[0] = 'https://one.test/later';
  expect(await open('https://one.test/other')).toContain('in the tab you had open in Safari');
  tabs[0] = 'https://one.test/later';
  expect(await open('https://two.test/')).toContain('in the tab you had open in Safari');
  expect(await open('https://three.test/', { new_tab: true })).toContain('in a new tab');
  // The age must be below two hours for a tab to be reused, so reaching the limit is enough to get
  // a new one.
  vi.advanceTimersByTime(2 * hourMs);
  expect(await open('https://four.test/')).toContain('in a new tab');
  // The four.test tab is closed by hand here, which is why it is missing from the final list and
  // five.test can't take its place.
  tabs.pop();
  expect(await open('https://five.test/')).toContain('in a new tab');
  expect(tabs).toEqual(['https://two.test/', 'https://three.test/', 'https://five.test/']);
});

it('closes only the page that it opened last, and only once', async () => {
  const { run, open, tabs } = macWithSafari();
  await open('https://one.test/');
  await open('https://two.test/', { new_tab: true });
  expect((await run('close_page')).text).toContain('Closed your two.test tab');
  expect(await run('close_page')).toMatchObject({ isError: true, text: expect.stringContaining('No page of yours') });
  expect(tabs).toEqual(['https://one.test/']);
});

/**
 * Both addresses share a host, so the host alone can't settle whose tab is whose.
 */
const theirs = 'https://git.test/issues/new';
const ours = 'https://git.test/trending';

// The columns are the tabs before the page is opened, the tabs found later, and what should remain
// once the own tab is taken. Null means that no tab can be told to be the own one, so all of the
// later ones must stay.
it.each([
  ['is found behind theirs', [theirs], [theirs, ours], [theirs]],
  ['was sent on to its www form', [theirs], [theirs, 'https://www.git.test/trending/'], [theirs]],
  ['is found beside one that they opened later', [], [theirs, ours], [theirs]],
  ['was closed', [theirs], [theirs], null],
  ['has moved on', [theirs], [theirs, `${ours}/go`], null],
  ['has moved on, beside one that they opened later', [], [theirs, `${ours}/go`], null],
  ['has the address of theirs', [ours], [ours, ours], null],
  ['had the address of theirs and was closed', [ours], [ours], null],
  ['was closed, and other hosts look alike', [], ['missing value', 'https://legit.test/?q=git.test'], null],
])("leaves the user's tabs alone when its own %s", async (_, before, later, without) => {
  for (const tool of ['open_url', 'close_page']) {
    const { run, open, tabs } = macWithSafari(...before);
    await open(ours);
    // Changed in place, because the faked browser reads this very array.
    tabs.splice(0, tabs.length, ...later);
    const result = await run(tool, tool === 'open_url' ? { url: 'https://video.test/' } : {});
    expect(tabs.filter((tab) => tab !== 'https://video.test/')).toEqual(without ?? later);
    // Opening falls back to a new tab and so succeeds in each case, while closing has to fail when
    // the own tab is not recognised.
    expect(result.isError ?? false).toBe(tool === 'close_page' && !without);
  }
});

it('goes by the address alone when the tabs could not be listed beforehand', async () => {
  const { fake, run, open, tabs } = macWithSafari(theirs);
  // Only the first listing fails, the one made before opening, so there is no record of which tabs
  // were already there.
  fake.processes.run.mockRejectedValueOnce(new Error('timed out'));
  await open(ours);
  tabs.pop();
  expect((await run('close_page')).text).toContain("Couldn't find your git.test tab");
  expect(tabs).toEqual([theirs]);
});

it('opens a first page without waiting long for a browser that does not list its tabs', async () => {
  const { fake, open } = macWithSafari();
  await open(ours);
  // A single script call with a one-second limit: the listing before opening. A second entry would
  // mean that opening waits on the browser again.
  expect(fake.processes.run.mock.calls.map(([, , options]) => options?.timeoutMs)).toEqual([1000]);
});

it('opens no other scheme, and words an app that does not start', async () => {
  const { fake, run, open } = macWithSafari();
  expect(await open('file:///etc/passwd')).toBe('Only http and https links can be opened.');
  expect(fake.links.openExternal).not.toHaveBeenCalled();
  // The exact match also shows that the underlying error stays out of the answer.
  expect(await run('open_app', { name: 'Nope' })).toEqual({ text: 'Couldn\'t open "Nope".', isError: true });
});
