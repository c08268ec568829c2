/*
 * Gives the window-bound actions of one page a common forwarder to the manager. The sender is
 * bound in here because the manager uses it to find the overlay that an action is about.
 */
import type { OverlayWindowAction } from '@common/actions/overlayAction';
import type { Handlers } from '@common/handlers';
import type { WindowPage } from '@platform/api/windows';
import type { OverlayWindowManager } from './overlayWindowManager';

/** The overlay actions that concern only the window that sent them. */
export function overlayWindowActions(sender: WindowPage, manager: OverlayWindowManager): Handlers<OverlayWindowAction> {
  const forward = (action: OverlayWindowAction) => manager.handleRendererAction(sender, action);
  return {
    overlayReady: forward,
    setMouseInteractive: forward,
    setKeyboardWanted: forward,
    settingsBoxClosed: forward,
  };
}
