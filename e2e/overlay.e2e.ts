import { roundPoint, translate } from '@common/geometry/point';
import { rectAround, rectCenter } from '@common/geometry/rect';
import { fault } from '@dev/cloud/brain/replyParts';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { controlCenter } from '@dev/harness/controlCenter';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { twoDisplays } from '@dev/harness/startPavu';
import { expect, test } from './fixtures';
import { boxOf, countPixels } from './pixels';

const defaultHome = { x: 1394, y: 594 };
const restingCoreColor = '#7B8CFF';

const orbOn = (pavu: RunningPavu, display = 0) => pavu.window('overlay', { display }).locator('[data-orb] canvas');

const orbPosition = (pavu: RunningPavu, display = 0) =>
  expect.poll(async () => roundPoint(rectCenter(await boxOf(orbOn(pavu, display)))));

test('clicks pass through except on the orb, which keeps the home it is dragged to', async ({ startPavu }) => {
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });
  const { mouse, keyboard } = pavu.display();
  const status = pavu.sampleApp.locator('output');
  const button = (name: string) => pavu.sampleApp.getByRole('button', { name });
  await orbPosition(pavu).toEqual(defaultHome);
  const core = rectAround(defaultHome, { width: 40, height: 40 });
  await expect.poll(() => countPixels(pavu, core, restingCoreColor)).toBeGreaterThan(200);

  const archive = roundPoint(rectCenter(await boxOf(button('Archive'))));
  await mouse.click(archive.x, archive.y);
  await expect(status).toHaveText('Archived');

  // Held by its edge, the orb keeps its distance from the pointer.
  const home = roundPoint(rectCenter(await boxOf(button('Forward'))));
  await pavu.pointAt(orbOn(pavu));
  await mouse.move(defaultHome.x + 10, defaultHome.y);
  await mouse.down();
  await mouse.move(home.x + 10, home.y, { steps: 4 });
  await mouse.up();
  await orbPosition(pavu).toEqual(home);
  expect(pavu.log).not.toContain('Settings box opening');

  await pavu.clickOrb();
  await expect(controlCenter(pavu)).toBeVisible();
  await expect(status).toHaveText('Archived');
  await keyboard.press('Escape');
  await expect(pavu.overlay.locator('[aria-label="Control center"]')).toBeHidden();

  // Its halo reaches the next button, but takes no clicks.
  const { x, y } = await boxOf(button('Delete'));
  await mouse.move(x + 6, y + 10);
  await button('Delete').click({ position: { x: 6, y: 10 } });
  await expect(status).toHaveText('Deleted');

  await pavu.restart();
  await orbPosition(pavu).toEqual(home);
});

test('the orb follows the pointer from display to display, and has a home on each', async ({ startPavu }) => {
  const secondHome = { x: 200, y: 120 };
  const pavu = await startPavu({
    desktop: { displays: twoDisplays },
    settings: { orbHomeByDisplay: { '-1280,-120,1280,720': secondHome } },
  });
  await expect(orbOn(pavu, 0)).toBeVisible();
  await expect(orbOn(pavu, 1)).toBeHidden();

  await pavu.display(1).mouse.move(600, 400);
  await expect(orbOn(pavu, 1)).toBeVisible();
  await expect(orbOn(pavu, 0)).toBeHidden();
  await orbPosition(pavu, 1).toEqual(secondHome);

  await pavu.display(0).mouse.move(600, 400);
  await expect(orbOn(pavu, 0)).toBeVisible();
  await expect(orbOn(pavu, 1)).toBeHidden();
  await orbPosition(pavu, 0).toEqual(defaultHome);
});

test('nine sparks make five daughters and a pill, and a daughter opens its spark', async ({ startPavu, cloud }) => {
  const pavu = await startPavu({ desktop: { isReducedMotion: true } });
  cloud.stateOf(standInBrain).answer(({ purpose }) => purpose === 'agent', fault.stall());
  for (let number = 1; number <= 9; number++) await pavu.bridge('spawnAgent', `errand ${number}`, true, null);
  const tooltip = pavu.overlay.getByRole('tooltip');

  await pavu.pointAt(pavu.overlay.getByText('+4', { exact: true }));
  await expect(tooltip).toHaveText('4 more sparks · click to see them');

  const { mouse } = pavu.display();
  const firstSlot = translate(defaultHome, 0, -66);
  await mouse.move(firstSlot.x, firstSlot.y);
  await expect(tooltip).toContainText(/errand 1/i);
  await mouse.down();
  await mouse.up();
  await expect(controlCenter(pavu).getByRole('heading', { name: /errand 1/i })).toBeVisible();
});
