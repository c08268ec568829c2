import type { GlobalRect } from '@common/geometry/spaces';
import type { ConsentRequest } from '@common/screen/consentRequest';
import { loadRendererPage } from '@main/shell/windows/rendererPage';
import { followStealthMode } from '@main/shell/windows/stealth';
import type { DesktopWindow } from '@platform/api/windows';
import { desktop } from '@platform/desktop';

const consentCardWidth = 400;
const consentCardHeight = 204;
const topMargin = 16;
const lineHeight = 18;
const linesThatFit = 2;
/** Few, since a list of addresses may wrap after each one. */
const charactersPerLine = 24;

/** The window of the consent card. It never takes the keyboard from the app that Pavu is about to act in. */
export class ConsentWindowManager {
  private window: DesktopWindow | null = null;

  /** Loads the page ahead of need, so that the card appears at once. */
  prepare(): DesktopWindow {
    if (!this.window || this.window.isDestroyed()) this.window = createCardWindow();
    return this.window;
  }

  show(request: ConsentRequest, displayBounds: GlobalRect | null): void {
    const { displays } = desktop();
    const { workArea } = displayBounds ? displays.matching(displayBounds) : displays.primary();
    const window = this.prepare();
    window.setBounds({
      x: Math.round(workArea.x + (workArea.width - consentCardWidth) / 2),
      y: workArea.y + topMargin,
      width: consentCardWidth,
      height: Math.min(heightFor(request), workArea.height - 2 * topMargin),
    });
    window.showInactive();
  }

  hide(): void {
    this.window?.hide();
  }
}

/** The card is only as tall as its text, and its window leaves it room to name every recipient. */
function heightFor({ kind, summary, details }: ConsentRequest): number {
  const lines = kind === 'outward' ? Math.ceil((summary.length + (details?.to?.length ?? 0)) / charactersPerLine) : 1;
  return consentCardHeight + Math.max(0, lines - linesThatFit) * lineHeight;
}

function createCardWindow(): DesktopWindow {
  const window = desktop().windows.create({
    width: consentCardWidth,
    height: consentCardHeight,
    frame: false,
    transparent: true,
    hasShadow: false,
    resizable: false,
    movable: false,
    skipTaskbar: true,
    focusable: false,
    acceptFirstMouse: true,
    ...(desktop().os === 'darwin' && { type: 'panel' }),
  });
  followStealthMode(window);
  // One above the overlays, which cover every display.
  window.setAlwaysOnTop('screen-saver', 1);
  window.showOnAllWorkspaces();
  loadRendererPage(window, 'consent');
  return window;
}
