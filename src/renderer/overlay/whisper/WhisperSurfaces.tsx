import { isWhisperPanelShown } from '@common/whisper/whisperState';
import { useCompanionState } from '@renderer/shared/companionStore';
import { WhisperOffer } from './panel/WhisperOffer';
import { WhisperPanel } from './panel/WhisperPanel';

/** What Whisper shows over the screen. The offer for the next call can stand beside the end card of the last. */
export function WhisperSurfaces() {
  const isPanelShown = useCompanionState((state) => isWhisperPanelShown(state.whisper));
  const offeredAppName = useCompanionState((state) =>
    state.whisper.phase === 'off' ? state.whisper.offer?.appName : undefined,
  );
  return (
    <>
      {isPanelShown && <WhisperPanel />}
      {offeredAppName && <WhisperOffer appName={offeredAppName} />}
    </>
  );
}
