/*
 * Creates, places and removes the two floating windows of the permission guide. The panel stays in
 * place under the menu bar and is reused from step to step, while the bar checks on a timer where
 * the System Settings window is and moves along with it. Each field holds its window only while
 * that window is wanted, and the closed handlers compare against it to tell a deliberate removal
 * from a window closed in some other way.
 */
import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import { roundRect, type Size } from '@common/geometry/rect';
import type { GlobalRect } from '@common/geometry/spaces';
import { findSystemSettingsWindow } from '@main/screen/probes/frontApp';
import { Timer } from '@main/shell/timing';
import { loadRendererPage } from '@main/shell/windows/rendererPage';
import { followStealthMode } from '@main/shell/windows/stealth';
import type { DesktopImage } from '@platform/api/displays';
import type { DesktopWindow, WindowPage } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { menuBarHeightOf } from '../menuBar';
import { runningAppBundlePath } from './appBundle';

const panelSize: Size = { width: 520, height: 236 };
const panelTopMargin = 10;
const barSize: Size = { width: 600, height: 132 };
const barBottomInset = 48;
const barFallbackBottomGap = 40;
const barFollowIntervalMs = 800;
/**
 * In pixels on either axis; a smaller shift is not worth moving the bar for.
 */
const barFollowTolerance = 2;
const dragIconSize: Size = { width: 64, height: 64 };

/** The panel under the menu bar that says what is needed, and the bar from which Pavu is dragged into a list. */
export class PermissionGuideWindows extends EventEmitter<{ panelDismissed: [] }> {
  private panel: DesktopWindow | null = null;
  private bar: DesktopWindow | null = null;
  private dragIcon: DesktopImage | null = null;
  private readonly barFollowTimer = new Timer();

  showPanel(displayBounds: GlobalRect): void {
    const bounds = centeredIn(
      displayBounds,
      panelSize,
      displayBounds.y + menuBarHeightOf(displayBounds) + panelTopMargin,
    );
    if (this.panel) {
      this.panel.setBounds(bounds);
      this.panel.showInactive();
      return;
    }
    const panel = createGuideWindow('panel', bounds);
    this.panel = panel;
    panel.events.once('closed', () => {
      // closeAll clears the field before it destroys the panel, so only a panel closed in another
      // way is reported as dismissed.
      if (this.panel !== panel) return;
      this.panel = null;
      this.emit('panelDismissed');
    });
  }

  showBar(): void {
    if (this.bar) {
      this.bar.showInactive();
      return;
    }
    // Finding the settings window takes an await, so the bar opens at its fallback place and is
    // corrected by the first follow below.
    const bar = createGuideWindow('bar', barBoundsOver(null));
    this.bar = bar;
    bar.events.once('closed', () => {
      // Goes through hideBar so that the follow timer stops along with the window.
      if (this.bar === bar) this.hideBar();
    });
    // Loaded ahead, so that the picture is normally at hand when a drag begins.
    this.loadDragIcon();
    void followSystemSettings(bar);
    this.barFollowTimer.repeat(barFollowIntervalMs, () => void followSystemSettings(bar));
  }

  hideBar(): void {
    const { bar } = this;
    // Cleared before destroy, so the closed handler finds another value and does not call back in
    // here.
    this.bar = null;
    this.barFollowTimer.stop();
    bar?.destroy();
  }

  closeAll(): void {
    const { panel } = this;
    this.panel = null;
    this.hideBar();
    panel?.destroy();
  }

  /** A page cannot drag a file, so the bar hands its drag over. */
  startAppDrag(sender: WindowPage): void {
    // Only the bar's own page may start the drag; with no bar open the comparison fails for any
    // sender.
    if (sender !== this.bar?.webContents) return;
    const bundlePath = runningAppBundlePath();
    const icon = this.loadDragIcon();
    if (!bundlePath || !icon) return;
    console.log(`🔑 Dragging ${bundlePath} toward System Settings`);
    sender.startFileDrag(bundlePath, icon);
  }

  /** Our own picture: asking macOS 26 for the bundle's file icon has crashed the process. */
  private loadDragIcon(): DesktopImage | null {
    const { app, images } = desktop();
    // A loaded picture is kept, while a failed load leaves null and is tried again on the next
    // call.
    this.dragIcon ??= images.fromFile(join(app.folder('resources'), 'icon.png'))?.resize(dragIconSize, 'best') ?? null;
    return this.dragIcon;
  }
}

/**
 * Centers across the area only; the caller gives the top. A panel 520 wide in an area that starts
 * at 0 and is 1440 wide gets x = 460.
 */
function centeredIn(area: GlobalRect, size: Size, top: number): GlobalRect {
  return roundRect({ ...size, x: area.x + (area.width - size.width) / 2, y: top });
}

/**
 * Sits inside the lower edge of the settings window, or of the work area under the cursor when
 * there is none. For a window at y 100 with height 700 the top is 100 + 700 - 132 - 48 = 620.
 */
function barBoundsOver(settingsWindow: GlobalRect | null): GlobalRect {
  const { displays } = desktop();
  const area = settingsWindow ?? displays.nearestPoint(displays.cursorPoint()).workArea;
  const gap = settingsWindow ? barBottomInset : barFallbackBottomGap;
  return centeredIn(area, barSize, area.y + area.height - barSize.height - gap);
}

async function followSystemSettings(bar: DesktopWindow): Promise<void> {
  const settingsWindow = await findSystemSettingsWindow();
  // The bar can be hidden while the search is under way, and a destroyed window must not be
  // measured or moved.
  if (bar.isDestroyed()) return;
  const target = barBoundsOver(settingsWindow);
  const { x, y } = bar.getBounds();
  // The larger of the two shifts decides: 2 pixels off leaves the bar where it is, 3 moves it.
  if (Math.max(Math.abs(target.x - x), Math.abs(target.y - y)) > barFollowTolerance) bar.setBounds(target);
}

function createGuideWindow(role: 'panel' | 'bar', bounds: GlobalRect): DesktopWindow {
  const window = desktop().windows.create({
    ...bounds,
    frame: false,
    transparent: true,
    hasShadow: false,
    resizable: false,
    movable: role === 'bar',
    minimizable: false,
    maximizable: false,
    fullscreenable: false,
    skipTaskbar: true,
    // System Settings is the front app meanwhile, and a window that cannot take the focus would get no clicks.
    focusable: true,
    acceptFirstMouse: true,
  });
  followStealthMode(window);
  window.setAlwaysOnTop('floating');
  window.showOnAllWorkspaces();
  // Shown only once its page can be drawn, and without taking the focus from the app in front.
  window.events.once('readyToShow', () => window.showInactive());
  // Both windows load the same page, and the role tells it which of the two it is.
  loadRendererPage(window, 'permissionGuide', { role });
  return window;
}
