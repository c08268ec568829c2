import { oncePerDesktop } from '@main/shell/oncePerDesktop';
import { desktop } from '@platform/desktop';

/** The machine's mouse and keyboard, set to Pavu's pace. */
export const synthesis = oncePerDesktop(() => {
  desktop().synthesis.configure({ pointerPixelsPerSecond: 2400, mousePauseMs: 40, keyPauseMs: 18 });
  return desktop().synthesis;
});
