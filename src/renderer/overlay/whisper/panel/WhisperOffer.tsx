/*
 * Draws the offer to start Whisper during a call, with its shortcut and two buttons. It follows
 * the orb using the same placement function as the meeting recording pill. Both buttons just send
 * an action; the offer disappears once the store's state no longer asks for it.
 */
import { useCompanionState } from '@renderer/shared/companionStore';
import { Button } from '@renderer/shared/controls/Button';
import { sendAction } from '@renderer/shared/pavuBridge';
import { isRecordingPillShown } from '../../notices/MeetingRecordingPill';
import { recordingPillTransform } from '../../notices/placement';
import { useFrameTransform, useMouseClaim, useOverlayPage } from '../../page/overlayHooks';
import { chordKeys, whisperHotkeys } from '../labels';
import { Chord } from '../parts/Chord';
import { WhisperDot } from '../parts/WhisperDot';

/** Rides under the orb for a few seconds when a call has been noticed. */
export function WhisperOffer({ appName }: { appName: string }) {
  const { orb, display } = useOverlayPage();
  const isRecording = useCompanionState((state) => isRecordingPillShown(state.meetings.recording));
  // The last argument is the offer's place in the row of pills: 1 when the recording pill is
  // shown, so that the two do not share a spot, and otherwise 0.
  const offerRef = useFrameTransform(() => recordingPillTransform(orb.motion.position, display, isRecording ? 1 : 0));
  useMouseClaim(offerRef);

  return (
    <div ref={offerRef} data-covers-orb className="pointer-events-auto absolute top-0 left-0">
      <div className="overlay-glass flex h-10 items-center gap-2.5 whitespace-nowrap rounded-full pr-1.5 pl-4 motion-safe:animate-pavu-rise">
        <WhisperDot size={9} />
        <span role="status" title={`A call in ${appName}`} className="font-medium text-[13px]">
          In a call? Whisper
        </span>
        <Chord keys={chordKeys(whisperHotkeys.toggle)} size="xs" />
        <span className="flex gap-0.5">
          <Button size="sm" onClick={() => sendAction({ type: 'startWhisper' })}>
            Whisper
          </Button>
          <Button size="sm" variant="ghost" onClick={() => sendAction({ type: 'dismissWhisperOffer' })}>
            Not now
          </Button>
        </span>
      </div>
    </div>
  );
}
