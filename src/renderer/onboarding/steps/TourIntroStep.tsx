/*
 * Introduces the tour with a numbered preview, the live keycaps and a button that completes
 * onboarding without it. The preview is built from the companion state, so it names the platform's
 * own keys and leaves out what is not available. While the user is signed in, showing this step
 * also asks for the tour's voice to be prepared; signed out, that request waits and the skip
 * button is disabled.
 */
import type { CompanionState } from '@common/companion/companionState';
import { pushToTalkKeysFor } from '@common/companion/pushToTalkKeys';
import { isPortalAvailable } from '@common/onboarding/tourState';
import { TextButton } from '@renderer/shared/controls/TextButton';
import { sendAction } from '@renderer/shared/pavuBridge';
import { useEffect } from 'react';
import { StepHeading } from '../StepHeading';
import { LiveKeycaps } from './LiveKeycaps';

/**
 * Entries without `isLeftOut` carry undefined there and pass the filter; only true drops one.
 * Numbers are given after filtering, so they have no gaps: without the portal and with agents
 * disabled, the six entries become four, numbered 1 to 4.
 */
function tourPreviewFor(state: CompanionState) {
  const keys = pushToTalkKeysFor(state.platform).caps.join(' ');
  return [
    { title: 'Ask', text: `Hold ${keys} and ask what’s on your screen.` },
    { title: 'Point', text: 'Have Pavu show you something, in light.' },
    { title: 'Portal', text: 'Trace fast circles to talk hands-free.', isLeftOut: !isPortalAvailable(state) },
    { title: 'Control center', text: 'Click the orb to find sparks and settings.' },
    { title: 'Memory', text: 'Tell Pavu something to remember.' },
    { title: 'A spark', text: 'Send a little helper off on a task.', isLeftOut: !state.agents.isEnabled },
  ].filter(({ isLeftOut }) => !isLeftOut);
}

export function TourIntroStep({ companionState }: { companionState: CompanionState }) {
  const { account, selectedSpeechProviderId, selectedVoiceId } = companionState;
  // Joined into one string so that the effect below compares by value. A new provider or a new
  // voice changes it, while other state updates leave it equal. It is null when signed out, so
  // signing in counts as a change too.
  const voiceOfTour = account.isSignedIn ? `${selectedSpeechProviderId}/${selectedVoiceId}` : null;

  useEffect(() => {
    // The action names no voice: `voiceOfTour` serves only as the trigger. It is sent on mount if
    // the user is already signed in, and again after each change of provider or voice.
    if (voiceOfTour) sendAction({ type: 'prepareTourVoice' });
  }, [voiceOfTour]);

  return (
    <div className="flex flex-col items-center">
      <StepHeading
        eyebrow="You're ready"
        title={
          <>
            Let's try it with <span className="text-pavu-gradient">Pavu</span>
          </>
        }
        subtitle="Pavu talks you through it, out loud, on your own screen. About two minutes; skip any step, anytime."
      />
      <div className="mt-7 flex items-center rounded-3xl border border-white/8 bg-linear-to-b from-white/6 to-white/2 p-6 shadow-pavu-float">
        <ol className="mr-6 grid w-[500px] grid-cols-2 gap-x-5 gap-y-4 border-pavu-border border-r pr-5">
          {tourPreviewFor(companionState).map(({ title, text }, index) => (
            <TourPreviewItem key={title} number={index + 1} title={title} text={text} />
          ))}
        </ol>
        <LiveKeycaps companionState={companionState} />
      </div>
      <TextButton
        className="mt-6"
        disabled={!account.isSignedIn}
        onClick={() => sendAction({ type: 'completeOnboarding', withTour: false })}
      >
        Skip the tour and just wake Pavu
      </TextButton>
    </div>
  );
}

function TourPreviewItem({ number, title, text }: { number: number; title: string; text: string }) {
  return (
    <li className="flex gap-3">
      <span className="grid size-6 shrink-0 place-items-center rounded-full border border-pavu-indigo/35 bg-pavu-indigo/15 font-semibold text-[11px] text-pavu-periwinkle">
        {number}
      </span>
      <div>
        <h2 className="font-semibold text-[13.5px] leading-6">{title}</h2>
        <p className="text-pretty text-[12px] text-pavu-text-secondary leading-[17px]">{text}</p>
      </div>
    </li>
  );
}
