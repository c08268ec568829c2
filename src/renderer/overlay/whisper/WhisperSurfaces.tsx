import { isWhisperOfferShown, isWhisperPanelShown } from '@common/whisper/whisperState';
import { useCompanionState } from '@renderer/shared/companionStore';
import { WhisperOffer } from './panel/WhisperOffer';
import { WhisperPanel } from './panel/WhisperPanel';

/** What Whisper shows over the screen. The offer for the next call can stand beside the end card of the last. */
export function WhisperSurfaces() {
  const isPanelShown = useCompanionState((state) => isWhisperPanelShown(state.whisper));
  const offeredAppName = useCompanionState(({ whisper }) => isWhisperOfferShown(whisper) && whisper.offer.appName);
  return (
    <>
      {isPanelShown && <WhisperPanel />}
      {offeredAppName && <WhisperOffer appName={offeredAppName} />}
    </>
  );
}
