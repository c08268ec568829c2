/*
 * Shows the onboarding page in a window that the user cannot resize, and lets callers hide it,
 * close it or find its display.
 */
import type { GlobalRect } from '@common/geometry/spaces';
import { desktop } from '@platform/desktop';
import { AppWindow } from './appWindow';

const onboardingWindowWidth = 920;
const onboardingWindowHeight = 620;

export class OnboardingWindowManager extends AppWindow {
  constructor() {
    super('onboarding', {
      title: 'Welcome to Pavu',
      width: onboardingWindowWidth,
      height: onboardingWindowHeight,
      resizable: false,
      maximizable: false,
    });
  }

  /** Also while it is hidden. */
  isOpen(): boolean {
    return this.window !== null;
  }

  /** The page keeps its place. */
  hide(): void {
    this.window?.hide();
  }

  close(): void {
    // The reference is cleared by the `closed` handler in `AppWindow`, not here.
    this.window?.close();
  }

  displayBounds(): GlobalRect | null {
    // Null without a window; otherwise a copy, so changing it leaves the display's own bounds
    // alone.
    return this.window && { ...desktop().displays.matching(this.window.getBounds()).bounds };
  }
}
