/*
 * Checks which front apps, page addresses and window titles detectCall takes for a call. A fake
 * Mac answers the commands that the probes run, so the real probes and patterns are exercised
 * together. The tables cover a readable tab, where the address decides, and an unreadable one,
 * where the app's name or the window's title does.
 */
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { installFakeMac } from '@dev/testing/fakes/fakeMac';
import { readWindowTitle } from '@main/screen/probes/frontPage';
import { ProcessError } from '@platform/api/processes';
import { expect, test } from 'vitest';
import { detectCall } from './detectCall';

/** Without an address the browser refuses to be asked. */
function showOnMac(appName: string, url: string | null, windowTitle = '') {
  const fake = installFakeDesktop({ os: 'darwin' });
  fake.permissions.isAccessibilityTrusted.mockReturnValue(true);
  fake.processes.run.mockImplementation(async (file, args) => {
    // The order matters: the front app is asked for first, a JavaScript script is the one for the
    // window's title, and whatever is left is taken as the question for the tab.
    if (file === 'lsappinfo') return `"name"="${appName}"`;
    if (args.includes('JavaScript')) return JSON.stringify(windowTitle);
    // Also refuses a script that addresses another app, so the tab is only read if the right
    // browser is asked.
    if (!url || !args[1]?.includes(`tell application "${appName}"`)) throw new ProcessError('Not authorized');
    return `${url}\nA title\n`;
  });
}

// The refused addresses pin down the host: "notzoom.us" lacks the dot of a subdomain, and a call
// link inside a query does not stand at the start.
test.each([
  ['https://meet.google.com/abc-defg-hij?authuser=1', true],
  ['https://us02web.zoom.us/j/8123', true],
  ['https://teams.microsoft.com/v2/?meetingjoin=true', true],
  ['https://teams.live.com/meet/93', true],
  ['https://acme.whereby.com/room', true],
  ['https://app.around.co/r/team', true],
  ['https://acme.webex.com/wbxmjs/joinservice', true],
  ['https://meet.google.com/', false],
  ['https://zoom.us/pricing', false],
  ['https://notzoom.us/j/1', false],
  ['https://zoom.us.example.com/j/1', false],
  ['https://zoom.us@example.com/j/1', false],
  ['https://example.com/a.zoom.us/j/1', false],
  ['https://example.com/?next=https://meet.google.com/abc-defg-hij', false],
])('the page %s is a call: %s', async (url, isCall) => {
  // This title would pass as a call by itself, so the refused pages also show that a readable
  // address has the last word.
  showOnMac('Safari', url, 'Meet – a title that is not consulted');
  expect(await detectCall()).toEqual(isCall ? { appName: 'Safari', url, title: 'A title' } : null);
});

// A title counts only in a browser, which "Notes" is not, and an app's name must fit as a whole,
// which "Zoom Notes" does not.
test.each([
  ['Google Chrome', 'Meet – abc-defg-hij', true],
  ['Arc', 'Microsoft Teams | Meeting with Maya', true],
  ['Google Chrome', 'Meet the team', false],
  ['Notes', 'Zoom meeting', false],
  ['Zoom Notes', '', false],
  ['Zoom Meetings', '', true],
  ['FaceTime', '', true],
])('%s with no tab to read and the title "%s" is a call: %s', async (appName, title, isCall) => {
  showOnMac(appName, null, title);
  expect((await detectCall()) !== null).toBe(isCall);
});

test("the window's title is read through accessibility, and only with its permission", async () => {
  const element = { AXFocusedWindow: { AXTitle: ' Zoom Meeting ' } };
  const { permissions } = installFakeMac({ apps: [{ name: 'Arc', pid: 7, element }] });
  // Granted for the first read and refused for the second, which must then give null although the
  // title is there.
  permissions.isAccessibilityTrusted.mockReturnValueOnce(true).mockReturnValueOnce(false);
  expect([await readWindowTitle(), await readWindowTitle()]).toEqual(['Zoom Meeting', null]);
});
