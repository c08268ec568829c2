/*
 * Lets the user pick a speech provider and, for kokoro, one of its voices. A provider row sends
 * setSpeechProvider, and the voice chips appear once the companion state reports kokoro as
 * selected. What is marked as selected comes from that state and not from the tap, so a choice
 * shows after the new state arrives.
 */
import { isExpressiveSpeechProvider, kokoroVoiceOptions, speechProviderOptions } from '@common/voice/voices';
import { Chip } from '@renderer/shared/controls/Chip';
import { PlayCircleIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { ChoiceRow } from '../../blocks/ChoiceRow';
import { GroupLabel } from '../../blocks/labels';
import { SectionHeading } from '../../blocks/SectionHeading';
import { CardStack } from '../../blocks/SettingCard';
import type { SectionProps } from '../../viewProps';

export function VoiceSection({ companionState }: SectionProps) {
  return (
    <>
      <SectionHeading eyebrow="Voice" title="How Pavu sounds" subtitle="Tap a voice to hear it." />
      <VoiceChoices companionState={companionState} />
    </>
  );
}

function VoiceChoices({ companionState }: SectionProps) {
  const { selectedSpeechProviderId, cloud } = companionState;
  // Providers that are not expressive pass without a further test. An expressive one passes if it
  // is the one the cloud names: given expressive providers A and B with B named, the list holds B
  // and the ordinary ones. If the cloud names neither, just the ordinary ones remain.
  const offeredVoices = speechProviderOptions.filter(
    ({ providerId }) => !isExpressiveSpeechProvider(providerId) || providerId === cloud.expressiveSpeechProviderId,
  );

  return (
    <>
      <GroupLabel>Voice</GroupLabel>
      <CardStack>
        {offeredVoices.map(({ providerId, label, description }) => (
          <ChoiceRow
            key={providerId}
            title={label}
            description={description}
            isSelected={providerId === selectedSpeechProviderId}
            onSelect={() => sendAction({ type: 'setSpeechProvider', providerId })}
          />
        ))}
      </CardStack>
      {selectedSpeechProviderId === 'kokoro' && <SpeakerChips companionState={companionState} />}
    </>
  );
}

/**
 * A chip sends previewVoice and no separate selection, so the selected mark moves only if
 * selectedVoiceId changes in the companion state. The preparing note is added after the chips and
 * does not disable them, so another voice can be tapped meanwhile.
 */
function SpeakerChips({ companionState: { selectedVoiceId, isVoicePreparing } }: SectionProps) {
  return (
    <div className="mt-4 flex flex-wrap items-center gap-2">
      {kokoroVoiceOptions.map(({ voiceId, label, description }) => (
        <Chip
          key={voiceId}
          accent="cyan"
          title={description}
          isSelected={voiceId === selectedVoiceId}
          onClick={() => sendAction({ type: 'previewVoice', voiceId })}
        >
          <PlayCircleIcon size={13} /> {label}
        </Chip>
      ))}
      {isVoicePreparing && (
        <span role="status" className="text-[12px] text-pavu-text-tertiary">
          Preparing voice… (first time only)
        </span>
      )}
    </div>
  );
}
