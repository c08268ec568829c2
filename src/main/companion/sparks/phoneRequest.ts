import { minuteMs, secondMs } from '@common/durations';
import type { CompanionParts } from '../companionParts';

const phoneRequestPatienceMs = minuteMs;
const pauseCheckStepMs = 2 * secondMs;

/** Handles a request from the phone as if it were said here. False when no pause comes for it in time. */
export async function takePhoneRequest(
  { store, announcer, overlay, turns }: CompanionParts<'store' | 'announcer' | 'overlay' | 'turns'>,
  text: string,
): Promise<boolean> {
  if (!announcer.canSpeak) return false;
  return announcer.atNextPause({ waitMs: phoneRequestPatienceMs, stepMs: pauseCheckStepMs }, () => {
    if (store.getState().allPermissionsGranted) overlay.showForInteraction();
    console.log('📱 Pavu takes the request from the phone');
    void turns.runUserTurn(text, { kind: 'user', trigger: 'phone' });
  });
}
