import { isWhisperPanelShown } from '@common/whisper/whisperState';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { WhisperOffer } from './panel/WhisperOffer';
import { WhisperPanel } from './panel/WhisperPanel';

/** What Whisper shows over the screen. The offer for the next call can stand beside the end card of the last. */
export function WhisperSurfaces() {
  const isPanelShown = useCompanionStore(
    ({ companionState }) => companionState && isWhisperPanelShown(companionState.whisper),
  );
  const offeredAppName = useCompanionStore(({ companionState }) =>
    companionState?.whisper.phase === 'off' ? companionState.whisper.offer?.appName : undefined,
  );
  return (
    <>
      {isPanelShown && <WhisperPanel />}
      {offeredAppName && <WhisperOffer appName={offeredAppName} />}
    </>
  );
}
