/*
 * Checks an action sent by a page against the schema and hands a valid one to `dispatchOrWarn`,
 * with handlers built for that sender.
 */
import { type OverlayAction, overlayActionSchema } from '@common/actions/overlayAction';
import type { Handlers } from '@common/handlers';
import type { WindowPage } from '@platform/api/windows';
import type { AppWindows } from '../appWindows';
import { dispatchOrWarn } from './missingHandlers';

export function handleOverlayAction(sender: WindowPage, sent: unknown, appWindows: AppWindows): void {
  // `data` is undefined when the check fails, so a malformed action is dropped without an
  // exception.
  const action = overlayActionSchema.safeParse(sent).data;
  if (action) dispatchOrWarn(overlayActionHandlers(sender, appWindows), action);
}

function overlayActionHandlers(_sender: WindowPage, _appWindows: AppWindows): Partial<Handlers<OverlayAction>> {
  return {};
}
