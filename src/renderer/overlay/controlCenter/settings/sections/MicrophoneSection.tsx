/*
 * Lists Auto and the available microphones, and sends setMicrophone for the one picked. The choice
 * and the microphone in use are separate values: selectedMicrophoneLabel marks the row, while
 * activeMicrophoneLabel sets the subtitle and the badge.
 */
import { sendAction } from '@renderer/shared/pavuBridge';
import { ChoiceRow } from '../../blocks/ChoiceRow';
import { GroupLabel } from '../../blocks/labels';
import { SectionHeading } from '../../blocks/SectionHeading';
import { CardStack } from '../../blocks/SettingCard';
import type { SectionProps } from '../../viewProps';

/**
 * Null stands for Auto and must stay null on the way, since the Auto row is selected by a strict
 * comparison with it.
 */
const choose = (microphoneLabel: string | null) => sendAction({ type: 'setMicrophone', microphoneLabel });

export function MicrophoneSection({ companionState }: SectionProps) {
  // With Auto chosen and "USB Mic" active, Auto is the selected row and "USB Mic" carries the
  // badge. Microphones are told apart by label, which is also the React key, so labels need to be
  // unique.
  const { availableMicrophoneLabels, selectedMicrophoneLabel, activeMicrophoneLabel } = companionState;
  const subtitle = activeMicrophoneLabel
    ? `Listening with ${activeMicrophoneLabel}.`
    : 'Auto picks your Mac’s default, and switches if it goes silent.';

  return (
    <>
      <SectionHeading eyebrow="Microphone" title="What Pavu listens with" subtitle={subtitle} />
      <GroupLabel>Input</GroupLabel>
      <CardStack>
        <ChoiceRow
          title="Auto"
          description="The system default, rescued automatically if it's silent"
          isSelected={selectedMicrophoneLabel === null}
          onSelect={() => choose(null)}
        />
        {availableMicrophoneLabels.map((label) => (
          <ChoiceRow
            key={label}
            title={label}
            isSelected={label === selectedMicrophoneLabel}
            onSelect={() => choose(label)}
            trailing={label === activeMicrophoneLabel && <InUseBadge />}
          />
        ))}
      </CardStack>
    </>
  );
}

function InUseBadge() {
  return (
    <span className="shrink-0 rounded-full bg-pavu-success/12 px-2 py-0.5 font-semibold text-[11px] text-pavu-success">
      In use
    </span>
  );
}
