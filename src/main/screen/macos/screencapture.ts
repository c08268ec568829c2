/*
 * Captures a region of the Mac's screen by having screencapture write it to a file. The image
 * variant does this with a scratch file and reads the picture back from it.
 */
import { roundRect } from '@common/geometry/rect';
import type { GlobalRect } from '@common/geometry/spaces';
import type { DesktopImage } from '@platform/api/displays';
import { desktop } from '@platform/desktop';
import { type ScratchFile, withScratchFile } from '../capture/scratchFile';

export interface ScreencaptureRun extends ScratchFile {
  timeoutMs: number;
}

/** Writes a region of the screen to a PNG file, silently and at native resolution. */
export async function screencaptureToFile(region: GlobalRect, path: string, timeoutMs: number): Promise<void> {
  // The region goes over as one argument, x,y,width,height, so it is brought to whole numbers
  // first.
  const { x, y, width, height } = roundRect(region);
  await desktop().processes.run('screencapture', ['-x', '-R', [x, y, width, height].join(','), path], { timeoutMs });
}

export function screencaptureImage(region: GlobalRect, run: ScreencaptureRun): Promise<DesktopImage | null> {
  return withScratchFile(run, async (path) => {
    await screencaptureToFile(region, path, run.timeoutMs);
    // Loaded inside the callback, because the path is only lent to it by withScratchFile.
    return desktop().images.fromFile(path);
  });
}
