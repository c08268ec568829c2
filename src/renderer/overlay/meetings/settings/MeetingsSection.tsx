/*
 * Lays out the settings page for meeting notes: a toggle for keeping the audio, the voice profile
 * and a closing note on telling others. It holds no state of its own: what it shows comes from the
 * companion state, and a turn of the toggle is described as an action rather than written into
 * that state.
 */
import { GroupLabel } from '../../controlCenter/blocks/labels';
import { SectionHeading } from '../../controlCenter/blocks/SectionHeading';
import { SettingCard } from '../../controlCenter/blocks/SettingCard';
import { Toggle } from '../../controlCenter/blocks/Toggle';
import type { SectionProps } from '../../controlCenter/viewProps';
import { VoiceProfileGroup } from './VoiceProfileGroup';

export function MeetingsSection({ companionState }: SectionProps) {
  // The toggle's action names only keepAudio in its changes, so it says nothing about any other
  // setting.
  return (
    <>
      <SectionHeading
        eyebrow="Meetings"
        title="Meeting notes"
        subtitle="Start notes when a call begins. Pavu records your mic and your Mac's audio, then writes the summary, the decisions and who's doing what."
      />
      <GroupLabel>Recordings</GroupLabel>
      <SettingCard
        title="Keep recordings"
        hint="Off: the audio is deleted as soon as it's transcribed. Transcripts are encrypted on Pavu Cloud."
      >
        <Toggle
          isOn={companionState.meetings.settings.keepAudio}
          action={(keepAudio) => ({ type: 'setMeetingsSettings', changes: { keepAudio } })}
        />
      </SettingCard>
      <VoiceProfileGroup companionState={companionState} />
      <p className="mt-6 border-white/6 border-t pt-4 text-balance text-[12px] text-pavu-text-secondary leading-[18px]">
        Let people know when you're taking notes. Pavu only records when you start it, and stops when you do.
      </p>
    </>
  );
}
