import { type OverlayAction, overlayActionSchema } from '@common/actions/overlayAction';
import { dispatch, type Handlers } from '@common/handlers';
import { companionOverlayActions } from '@main/companion/companionRequests';
import { overlayWindowActions } from '@main/overlay/overlayWindowActions';
import type { WindowPage } from '@platform/api/windows';
import type { AppWindows } from '../appWindows';

export function handleOverlayAction(sender: WindowPage, sent: unknown, { companionManager }: AppWindows): void {
  const action = overlayActionSchema.safeParse(sent).data;
  if (!action) return;
  const handlers: Handlers<OverlayAction> = {
    ...companionOverlayActions(companionManager),
    ...overlayWindowActions(sender, companionManager.overlayWindowManager),
  };
  dispatch(handlers, action);
}
