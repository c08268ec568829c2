/*
 * Holds the windows that are open and answers for them as a group: which frames they have, which
 * one a reporting frame belongs to, and what their pages are permitted. Windows enter the set in
 * `create` and leave it on their own 'closed' event. The stage has to be open before a tray is
 * made or a rule that permits media is set, as both reach into Chromium.
 */
import type { Frame } from 'playwright-core';
import type { DisplayMediaGrant, DisplayMediaRequest, TrayOptions, WindowOptions, Windows } from '../../api/windows';
import { ignoreClosedPage } from '../displayPage';
import type { Stage } from '../stage';
import { FrameWindow, type KeyboardFocus } from './frameWindow';

export class BrowserWindows implements Windows {
  /**
   * One object shared by the windows made here, so that giving the keyboard to one takes it from
   * the one before.
   */
  readonly keyboardFocus: KeyboardFocus = { window: null };
  private isPermitted: Parameters<Windows['setPagePermissionRule']>[0] = () => false;
  private displayMediaHandler: Parameters<Windows['setDisplayMediaHandler']>[0] = async () => null;
  private readonly open = new Set<FrameWindow>();

  constructor(private readonly stage: Stage) {}

  get frames(): Frame[] {
    return [...this.open].flatMap(({ frame }) => frame ?? []);
  }

  owning(frame: Frame): FrameWindow | undefined {
    // Undefined for a display's own page, which is how `FrameMessages` tells its clicks from those
    // in a window.
    return [...this.open].find((window) => window.owns(frame));
  }

  create(options: WindowOptions): FrameWindow {
    const window = new FrameWindow(options, this.stage, this.keyboardFocus);
    this.open.add(window);
    window.events.once('closed', () => this.open.delete(window));
    return window;
  }

  createTray({ icon, tooltip, menu }: TrayOptions) {
    const items = menu
      .filter((item) => item !== 'separator')
      .map(({ label, onClick }) => {
        // Made from the label, so the labels in a menu must differ for their actions to stay
        // apart.
        const actionId = `tray ${label}`;
        this.stage.actions.set(actionId, onClick);
        return { label, actionId };
      });
    const primary = this.stage.pageOf(this.stage.layout.primary());
    primary.tell('showTray', {
      tooltip,
      menu: items,
      iconURL: `data:image/png;base64,${icon.toPNG().toString('base64')}`,
    });
    return { destroy: () => primary.tell('showTray', null) };
  }

  setPagePermissionRule(isAllowed: BrowserWindows['isPermitted']): void {
    this.isPermitted = isAllowed;
    // The rule is asked about media once, here, with no page named; the grant then holds for the
    // whole browser context.
    if (isAllowed('media', null)) this.stage.context.grantPermissions(['microphone']).catch(ignoreClosedPage);
  }

  setDisplayMediaHandler(decide: BrowserWindows['displayMediaHandler']): void {
    this.displayMediaHandler = decide;
  }

  /** As under Electron, the handler hears only of requests that the permission rule has let through. */
  async decideDisplayMedia(request: DisplayMediaRequest): Promise<DisplayMediaGrant | null> {
    return this.isPermitted('display-capture', request.sender) ? this.displayMediaHandler(request) : null;
  }
}
