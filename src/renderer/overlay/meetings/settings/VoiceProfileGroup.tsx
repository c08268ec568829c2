/*
 * Shows whether the user's voice is enrolled, and lets them record it, record it again or delete
 * it. One local flag swaps the card between the profile row and the recording steps. The profile
 * is read from the companion state and never changed here: deletion goes out as an action, and the
 * row follows when a new state arrives.
 */
import { monthAndDay } from '@common/dates';
import type { VoiceProfile } from '@common/meetings/meetingsState';
import { Button } from '@renderer/shared/controls/Button';
import { bringIntoView } from '@renderer/shared/dom/scrolling';
import { CheckIcon, MicrophoneIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { VoiceEnrollment } from '@renderer/shared/voicePrint/VoiceEnrollment';
import clsx from 'clsx';
import { useState } from 'react';
import { GlassCard } from '../../controlCenter/blocks/GlassCard';
import { GroupLabel } from '../../controlCenter/blocks/labels';
import { SettingText } from '../../controlCenter/blocks/SettingCard';
import type { SectionProps } from '../../controlCenter/viewProps';
import { ConfirmButton } from '../parts/ConfirmButton';

export function VoiceProfileGroup({ companionState: { meetings, selectedMicrophoneLabel } }: SectionProps) {
  // Both ways out of the enrolment, cancelling and continuing, just clear this flag. Whether a
  // voice was saved is told by the profile in the companion state, not by which of the two was
  // called.
  const [isEnrolling, setIsEnrolling] = useState(false);
  return (
    <section className="mt-6">
      <GroupLabel>Your voice</GroupLabel>
      <GlassCard className="rounded-2xl px-4.5 py-4">
        {isEnrolling ? (
          <div ref={bringIntoView} className="scroll-mb-10">
            <VoiceEnrollment
              microphoneLabel={selectedMicrophoneLabel}
              cancelLabel="Close"
              onCancel={() => setIsEnrolling(false)}
              continueLabel="Close"
              onContinue={() => setIsEnrolling(false)}
            />
          </div>
        ) : (
          <ProfileRow profile={meetings.voiceProfile} onEnroll={() => setIsEnrolling(true)} />
        )}
      </GlassCard>
      <p className="relative mt-2 text-balance text-[12px] text-pavu-text-tertiary leading-[18px]">
        Only your own voice is saved, as a voice print on your Pavu account. Without one, Pavu goes by your microphone.
      </p>
    </section>
  );
}

/**
 * One flag, isEnrolled, picks the icon, the texts and the buttons. Deleting is offered only when
 * there is a profile.
 */
function ProfileRow({ profile: { isEnrolled, enrolledAt }, onEnroll }: { profile: VoiceProfile; onEnroll(): void }) {
  return (
    <div className="flex items-center gap-3.5">
      <span
        className={clsx(
          'grid size-9 shrink-0 place-items-center rounded-full',
          isEnrolled ? 'bg-pavu-success/15 text-pavu-success' : 'bg-pavu-indigo/18 text-pavu-periwinkle',
        )}
      >
        {isEnrolled ? <CheckIcon size={16} /> : <MicrophoneIcon size={16} />}
      </span>
      <SettingText
        title={isEnrolled ? 'Pavu knows your voice' : 'Teach Pavu your voice'}
        hint={
          isEnrolled
            ? `${savedOn(enrolledAt)}. Your lines show up as "You" in meetings.`
            : 'Read a short passage (30 s) so meetings can tell you apart, even when you join from a room with others.'
        }
      />
      <div className="flex shrink-0 gap-1">
        <Button variant={isEnrolled ? 'secondary' : 'primary'} size="sm" onClick={onEnroll}>
          {isEnrolled ? 'Record again' : 'Teach Pavu your voice'}
        </Button>
        {isEnrolled && (
          <ConfirmButton
            label="Delete voice"
            armedLabel="Delete it?"
            onConfirm={() => sendAction({ type: 'deleteVoiceProfile' })}
          />
        )}
      </div>
    </div>
  );
}

function savedOn(enrolledAt: string | null): string {
  // A null must become NaN here: new Date(null) is a valid date at the start of 1970, and the row
  // would show it.
  const date = new Date(enrolledAt ?? Number.NaN);
  // Missing and unreadable dates both end here, and the hint then starts with a plain "Saved."
  if (Number.isNaN(date.getTime())) return 'Saved';
  // The empty list of locales stands for the default one.
  return `Saved ${date.toLocaleDateString([], { ...monthAndDay, year: 'numeric' })}`;
}
