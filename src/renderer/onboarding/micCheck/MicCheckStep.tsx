/*
 * Runs the microphone check and, once a phrase was heard, may lead on to teaching the companion
 * the user's voice. MicCheckStep switches between two views that both need the microphone, so only
 * one is mounted at a time. Mounting CheckView starts the check and unmounting it stops the check.
 * Results come back through companionState, which feeds the orb, the status card and the choice of
 * microphones; local state holds only which view is open and whether the offer was dismissed.
 */
import type { CompanionState } from '@common/companion/companionState';
import { Button } from '@renderer/shared/controls/Button';
import { Chip } from '@renderer/shared/controls/Chip';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { MicrophoneIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { VoiceEnrollment } from '@renderer/shared/voicePrint/VoiceEnrollment';
import { useEffect, useState } from 'react';
import { StepHeading } from '../StepHeading';
import type { StepProps } from '../stepProps';
import { ListeningOrb } from './ListeningOrb';
import { MicCheckStatus } from './MicCheckStatus';
import { chooseMicrophone, startMicCheck } from './micCheckRequests';

/**
 * Used both in the offer and under the heading of the view that it opens, so the reason reads the
 * same in both.
 */
const voicePrintPurpose = 'So meeting notes know which lines are yours.';

/**
 * Nothing sets isTeachingVoice back to false, so the voice view is left only through onContinue,
 * whether the user finishes or skips. Either way the wizard moves on rather than returning to the
 * check.
 */
export function MicCheckStep({ companionState, onGoToPermissions, onContinue }: StepProps) {
  const [isTeachingVoice, setIsTeachingVoice] = useState(false);
  if (!isTeachingVoice) {
    return (
      <CheckView
        companionState={companionState}
        onGoToPermissions={onGoToPermissions}
        onTeachVoice={() => setIsTeachingVoice(true)}
      />
    );
  }
  return (
    <div className="flex w-[600px] flex-col gap-5 motion-safe:animate-pavu-rise">
      <StepHeading eyebrow="Your voice" title="Teach Pavu your voice" subtitle={voicePrintPurpose} />
      <VoiceEnrollment
        microphoneLabel={companionState.selectedMicrophoneLabel}
        cancelLabel="Skip for now"
        onCancel={onContinue}
        onContinue={onContinue}
      />
    </div>
  );
}

/** The check runs for as long as this is shown, so the voice print's recorder finds the microphone free. */
function CheckView(props: Omit<StepProps, 'onContinue'> & { onTeachVoice(): void }) {
  const { companionState, onGoToPermissions, onTeachVoice } = props;
  // The check's progress, the voice profile and the selection all come from the shared state, so a
  // change there redraws this view without local copies.
  const { micCheck, meetings, selectedMicrophoneLabel } = companionState;
  // Kept in this view only, so the dismissal is forgotten once the view unmounts, and the offer
  // can appear again on a later visit.
  const [isOfferDismissed, setIsOfferDismissed] = useState(false);
  // A missing voice profile counts as not enrolled, so a new user gets the offer, provided that
  // meetings are available at all.
  const canTeachVoice = meetings.isAvailable && !meetings.voiceProfile?.isEnrolled;
  // Depends on the current phase, so starting another check hides the offer until the phrase is
  // heard again. While it is shown it takes the place of the microphone choice.
  const isOfferShown = micCheck.phase === 'heard' && canTeachVoice && !isOfferDismissed;

  // Choosing another microphone restarts the check.
  useEffect(startMicCheck, [selectedMicrophoneLabel]);
  // Separate from the effect above, with no dependencies, so that the stop is sent on unmount
  // alone. As a cleanup of the other effect it would also be sent at each change of microphone,
  // just before the new start. React runs this cleanup before the effects of the view that
  // replaces this one.
  useEffect(() => () => sendAction({ type: 'stopMicCheck' }), []);

  return (
    // Held at the top, so that the phrase stays where it is while the card under it grows and shrinks.
    <div className="flex h-full gap-14">
      <ListeningOrb micCheck={micCheck} />
      <div className="flex w-[440px] flex-col pt-10">
        <StepHeading
          eyebrow="Mic check"
          title="Can Pavu hear you?"
          subtitle={
            <>
              Say: <strong className="font-semibold text-pavu-text-primary">“Hey Pavu, can you hear me?”</strong>
            </>
          }
          isCentered={false}
        />
        <div role="status" className="mt-5 min-h-[92px] shrink-0 pb-4">
          <MicCheckStatus companionState={companionState} onGoToPermissions={onGoToPermissions} />
        </div>
        {isOfferShown ? (
          <VoicePrintOffer onStart={onTeachVoice} onDismiss={() => setIsOfferDismissed(true)} />
        ) : (
          <MicrophoneChoice companionState={companionState} />
        )}
      </div>
    </div>
  );
}

/**
 * Start unmounts CheckView and so ends the check before the voice is recorded. Skipping only hides
 * the offer and brings the microphone choice back; it doesn't leave the step.
 */
function VoicePrintOffer({ onStart, onDismiss }: { onStart(): void; onDismiss(): void }) {
  return (
    <section
      aria-label="Teach Pavu your voice"
      className="flex items-center gap-3 rounded-2xl border border-pavu-violet/30 bg-pavu-violet/9 p-3.5 motion-safe:animate-pavu-rise"
    >
      <span className="grid size-9 shrink-0 place-items-center rounded-xl bg-pavu-violet/20 text-pavu-lilac">
        <MicrophoneIcon size={17} />
      </span>
      <div className="min-w-0 flex-1">
        <h2 className="font-semibold text-[13px]">Teach Pavu your voice (30 s)</h2>
        <p className="text-[12px] text-pavu-text-secondary">{voicePrintPurpose}</p>
      </div>
      <div className="flex flex-col gap-1.5">
        <Button size="sm" onClick={onStart}>
          Start
        </Button>
        <TextButton onClick={onDismiss}>Skip for now</TextButton>
      </div>
    </section>
  );
}

/**
 * Null stands for the automatic choice and comes first as "Auto". It is compared like any label,
 * so that chip is selected when the stored selection is null. Clicking the chip already selected
 * isn't idle: chooseMicrophone then starts the check again.
 */
function MicrophoneChoice({ companionState }: { companionState: CompanionState }) {
  const { availableMicrophoneLabels, selectedMicrophoneLabel } = companionState;
  return (
    <fieldset className="flex min-h-0 min-w-0 flex-col pt-1">
      <legend className="section-caption text-pavu-text-tertiary">Microphone</legend>
      <div className="-mx-1 flex flex-wrap gap-1.5 overflow-y-auto p-1">
        {[null, ...availableMicrophoneLabels].map((label) => (
          <Chip
            key={label ?? ''}
            title={label ?? 'The system default, switched automatically if it goes silent'}
            className="max-w-[260px]"
            isSelected={label === selectedMicrophoneLabel}
            onClick={() => chooseMicrophone(label, selectedMicrophoneLabel)}
          >
            <span className="truncate">{label ?? 'Auto'}</span>
          </Chip>
        ))}
      </div>
      <p className="mt-2 text-[12px] text-pavu-text-tertiary">
        You can pick Pavu’s voice later: click the orb, then Settings.
      </p>
    </fieldset>
  );
}
