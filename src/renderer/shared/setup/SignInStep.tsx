/*
 * Shows the sign-in step in one of two forms: an invitation while signed out, a greeting once
 * signed in. The buttons send actions and keep no local state; the account state that comes back
 * moves the step from invitation through waiting to greeting. An effect also has the tour's voice
 * prepared as soon as the user is known to be heading for the tour.
 */
import type { CompanionState } from '@common/companion/companionState';
import type { AccountState } from '@common/shell/account';
import { useEffect } from 'react';
import { Button } from '../controls/Button';
import { TextButton } from '../controls/TextButton';
import { ArrowRightIcon } from '../icons';
import { HeroOrb } from '../orb/HeroOrb';
import { sendAction } from '../pavuBridge';

const brandTagline =
  'A companion on your screen. Ask out loud and Pavu explains, draws on your screen to show you, or does it for you.';

/**
 * Shared by the first button and "Open again", so a second press during a pending sign-in sends
 * the same action. Taking no argument, it also ignores the click event it is handed.
 */
const signIn = () => sendAction({ type: 'signIn' });

export function SignInStep({ companionState }: { companionState: CompanionState }) {
  const { account, cloud, hasCompletedOnboarding, websiteDomain } = companionState;
  // All three must hold. If the user is signed in before the cloud configuration is there, this
  // stays false until the configuration arrives.
  const isTourAhead = account.isSignedIn && cloud.hasConfig && !hasCompletedOnboarding;

  useEffect(() => {
    // Depends on the combined flag, not on the whole state, so other state changes during the step
    // don't send the request again. It is sent anew if the flag drops and returns, or if the step
    // is mounted again.
    if (isTourAhead) sendAction({ type: 'prepareTourVoice' });
  }, [isTourAhead]);

  return (
    <div className="flex flex-col items-center text-center">
      <HeroOrb mood={account.isSigningIn ? 'thinking' : 'resting'} />
      {account.isSignedIn ? (
        <Greeting account={account} />
      ) : (
        <Invitation account={account} websiteDomain={websiteDomain} />
      )}
    </div>
  );
}

/**
 * While signing in, the single button gives way to a status line with "Open again" and "Cancel". A
 * sign-in error takes the place of the hint under the buttons, and the buttons stay usable for
 * another try.
 */
function Invitation({ account, websiteDomain }: Pick<CompanionState, 'account' | 'websiteDomain'>) {
  return (
    <>
      {/* The padding balances the spacing that follows the last letter. */}
      <h1 className="mt-1 pl-[0.32em] font-semibold text-[40px] text-pavu-gradient leading-[48px] tracking-[0.32em]">
        PAVU
      </h1>
      <p className="mt-2 max-w-[460px] text-[15px] text-pavu-text-secondary leading-[22px]">{brandTagline}</p>
      <p className="mt-1.5 text-[13px] text-pavu-text-tertiary">
        Sign in or create a free account on {websiteDomain} to begin.
      </p>
      <div className="mt-5 flex h-12 items-center gap-2">
        {account.isSigningIn ? (
          <>
            <span role="status" className="mr-2 text-[14px]">
              Finish signing in in your browser…
            </span>
            <Button variant="secondary" size="sm" onClick={signIn}>
              Open again
            </Button>
            <Button variant="ghost" size="sm" onClick={() => sendAction({ type: 'cancelSignIn' })}>
              Cancel
            </Button>
          </>
        ) : (
          <Button size="lg" onClick={signIn}>
            Sign in to begin <ArrowRightIcon />
          </Button>
        )}
      </div>
      {account.signInError ? (
        <p role="alert" className="mt-3 text-[12px] text-pavu-danger">
          {account.signInError}
        </p>
      ) : (
        <p className="mt-3 text-[12px] text-pavu-text-tertiary">Your browser opens, and you come right back here.</p>
      )}
    </>
  );
}

/**
 * Falls from the name to the email to a general phrase. With `||`, an empty name is passed over
 * just as a null one is.
 */
function Greeting({ account }: { account: AccountState }) {
  return (
    <>
      <h1 className="mt-4 font-semibold text-[32px] tracking-tight">Welcome, you're signed in</h1>
      <p className="mt-2 text-[15px] text-pavu-text-secondary">
        Signed in as{' '}
        <strong className="font-semibold text-pavu-text-primary">
          {account.name || account.email || 'your Pavu account'}
        </strong>
      </p>
      <TextButton className="mt-4" onClick={() => sendAction({ type: 'signOut' })}>
        Not you? Sign out
      </TextButton>
    </>
  );
}
