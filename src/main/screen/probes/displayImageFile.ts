import { captureDisplayToFile } from '../capture/regionCapture';
import { withScratchFile } from '../capture/scratchFile';
import type { ScreenCapture } from '../capture/screenCapture';

/** Lends the capture's display as a file at native resolution, where small text can still be read. */
export function withDisplayImageFile<Result>(
  capture: ScreenCapture,
  use: (imagePath: string) => Promise<Result>,
): Promise<Result> {
  return withScratchFile({ folderPrefix: 'pavu-screenmap-', fileName: 'screen.png' }, async (imagePath) => {
    await captureDisplayToFile(capture, imagePath);
    return use(imagePath);
  });
}
