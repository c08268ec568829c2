/*
 * Runs in a window's frame and exchanges notices with the display page around it. It reports the
 * page's colour scheme and each release of the pointer, and replays pointer positions that the
 * display sends as move events.
 */
import type { FrameNotice } from '../pageProtocol';

const tellDisplay = (notice: FrameNotice) => parent.postMessage(notice, '*');

export function installFrameNotices(): void {
  // A frame is transparent only while its element and its page have the same colour scheme.
  for (const type of ['DOMContentLoaded', 'load']) {
    addEventListener(type, () =>
      tellDisplay({ notice: 'colorScheme', colorScheme: getComputedStyle(document.documentElement).colorScheme }),
    );
  }
  addEventListener('pointerup', () => tellDisplay({ notice: 'released' }), { capture: true });
  addEventListener('message', ({ source, data }: MessageEvent<FrameNotice>) => {
    if (source !== parent || data.notice !== 'pointerMoved') return;
    const position = { clientX: data.point.x, clientY: data.point.y, bubbles: true };
    // Scripted events are not trusted, so the input reports skip them and the desktop does not
    // hear of the same movement twice.
    document.body?.dispatchEvent(new PointerEvent('pointermove', position));
    document.body?.dispatchEvent(new MouseEvent('mousemove', position));
  });
}
