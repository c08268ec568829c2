import { errorMessage } from '@common/errors';
import type { ScreenCapture } from '../capture/screenCapture';
import { screenProbes } from '../probes/screenProbes';
import type { ScreenMap } from './screenMap';
import { screenMapItemsOf } from './screenMapItems';

/** Takes about a second and never fails. Without the controls there is still a map; without the text there is none. */
export async function readScreenMap(capture: ScreenCapture): Promise<ScreenMap | null> {
  const probes = screenProbes();
  if (!probes) return null;

  const startedAt = Date.now();
  const controls = probes.readControls(capture).catch((error) => {
    console.warn("⚠️ Could not read the front window's controls:", errorMessage(error));
    return [];
  });
  try {
    const text = await probes.readText(capture);
    if (!text?.width || !text.height) return null;
    const items = screenMapItemsOf(capture, text, await controls);
    return { capture, items, readMs: Date.now() - startedAt };
  } catch (error) {
    console.warn('⚠️ Could not read the screen map:', errorMessage(error));
    return null;
  }
}
