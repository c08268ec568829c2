import type { Locator } from 'playwright-core';
import type { RunningPavu } from './runningPavu';

/** The division skips no frames, so without a GPU and on a busy machine it takes many times its own length. */
const openingTimeoutMs = 60_000;

/** The box, once its content takes clicks. */
export function controlCenter(pavu: RunningPavu): Locator {
  return pavu.overlay.locator('[role=dialog][aria-label="Control center"]:not([inert])');
}

/** Clicks the orb, and goes on to the tab of that name. With `isReducedMotion` the box is there at once. */
export async function openControlCenter(pavu: RunningPavu, tab?: string): Promise<Locator> {
  const box = controlCenter(pavu);
  await pavu.clickOrb();
  await box.waitFor({ timeout: openingTimeoutMs });
  await pavu.pointAt(box);
  if (tab) await box.getByRole('tab', { name: tab }).click();
  return box;
}

/** Opens the box if it is closed, and goes to the section of the settings page that has this label. */
export async function openSettingsSection(pavu: RunningPavu, label: string): Promise<Locator> {
  const box = controlCenter(pavu);
  if ((await box.count()) === 0) await openControlCenter(pavu);
  const sections = box.getByRole('navigation', { name: 'Settings' });
  if ((await sections.count()) === 0) await pavu.click(box.getByRole('button', { name: 'Settings', exact: true }));
  await pavu.click(sections.getByRole('button', { name: label, exact: true }));
  return box;
}
