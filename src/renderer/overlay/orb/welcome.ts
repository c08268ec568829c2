/*
 * Plays the greeting as a chain of waits: the orb's growth is started but not awaited, so a wait
 * of 400 + 900 = 1300 ms stands in for it before the caption is typed. An abort ends the chain at
 * its current wait, with the caption left as it is.
 */
import type { OverlayViewStore } from '../page/overlayView';
import { wait } from '../page/wait';
import type { ScaleChange } from './orbScaleAnimation';
import type { OverlayOrb } from './overlayOrb';

const welcomeText = "hey, i'm pavu";
const growIn = { to: 1, durationMs: 900, delayMs: 400, overshoot: 0.25 } satisfies ScaleChange;
const characterMs = 38;
const readingMs = 1400;

/** The orb's first appearance: it grows out of nothing and types its greeting. */
export async function playWelcome(orb: OverlayOrb, view: OverlayViewStore, signal: AbortSignal): Promise<void> {
  orb.animateOrbScale(growIn);
  await wait(growIn.delayMs + growIn.durationMs, signal);
  for (let length = 1; length <= welcomeText.length; length++) {
    view.setState({ welcomeCaption: welcomeText.slice(0, length) });
    await wait(characterMs, signal);
  }
  await wait(readingMs, signal);
  view.setState({ welcomeCaption: '' });
}
