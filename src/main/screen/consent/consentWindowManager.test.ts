/*
 * Checks where the consent card's window appears, that it takes no focus, and that a destroyed
 * window is replaced on the next show.
 */
import { fakeDisplay, installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, it } from 'vitest';
import { ConsentWindowManager } from './consentWindowManager';

it("shows the card at the top of the given display's work area, unfocused, in a window made anew when lost", () => {
  const left = fakeDisplay(2, { x: -1000, y: -200, width: 1000, height: 800 });
  // Starts 25 below the display's top, so placing the card by the bounds would fail: x is -1000 +
  // (1000 - 400) / 2 = -700 and y is -175 + 16 = -159.
  left.workArea = { x: -1000, y: -175, width: 1000, height: 775 };
  const { created } = installFakeDesktop({
    displays: [fakeDisplay(1, { x: 0, y: 0, width: 1440, height: 900 }), left],
  }).windows;
  const request = { requestId: 1, kind: 'outward', summary: 'Mail · Send' } as const;
  const manager = new ConsentWindowManager();

  const window = manager.prepare();
  expect(window.isVisible()).toBe(false);
  manager.show(request, left.bounds);
  expect(window.getBounds()).toEqual({ x: -700, y: -159, width: 400, height: 204 });
  expect([window.isVisible(), window.isFocused()]).toEqual([true, false]);

  window.destroy();
  // 3000 characters make 125 lines and would need 2418 in height, so the card is capped at 900 -
  // 32 = 868.
  manager.show({ ...request, summary: 'a@example.com, '.repeat(200) }, null);
  expect(created).toHaveLength(2);
  expect(created[1]?.getBounds()).toMatchObject({ x: 520, y: 16, height: 868 });
});
