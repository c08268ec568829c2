/*
 * Draws the Desk's name, its status line and, once there is a desk, one button that leads to the
 * sites. The button asks for a sign-in when a task needs a site the user is not signed in to, and
 * otherwise tells how many sites are signed in or invites to a first one. Whatever it says, it
 * calls `onOpenSites`.
 */
import { countOf } from '@common/text';
import { GlobeIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { type DeskStanding, statusLineOf, tasksNeedingSignIn } from './deskStanding';

export function DeskTitle({ standing, onOpenSites }: { standing: DeskStanding; onOpenSites(): void }) {
  const { desk, mood, tasks, sites } = standing;
  // Only the first such task is named, even when several need a site. With none this is undefined,
  // which brings back the globe and the neutral colours.
  const [needsSignIn] = tasksNeedingSignIn(tasks, sites);
  const sitesLine = sites.length > 0 ? `Signed in to ${countOf(sites.length, 'site')}` : 'Sign in to a site';

  return (
    <div className="pointer-events-none absolute top-1 left-6 w-42.5">
      <h1 className="font-semibold text-[22px] leading-7 tracking-tight">Pavu’s Desk</h1>
      <p
        role="status"
        className={clsx('text-[12px] leading-4.5', mood === 'waiting' ? 'text-pavu-amber' : 'text-pavu-text-secondary')}
      >
        {statusLineOf(standing)}
      </p>
      {desk && (
        <button
          type="button"
          onClick={onOpenSites}
          className={clsx(
            'wrap-anywhere pointer-events-auto mt-2.5 flex items-center gap-1.5 rounded-[13px] border px-2.5 py-1 text-left font-medium text-[11.5px] leading-4 transition-colors',
            needsSignIn
              ? 'border-pavu-amber/40 bg-pavu-amber/12 text-pavu-amber hover:bg-pavu-amber/20'
              : 'border-pavu-border bg-white/4 text-pavu-text-secondary hover:border-pavu-border-strong hover:text-pavu-text-primary',
          )}
        >
          {!needsSignIn && <GlobeIcon />}
          {needsSignIn ? `Sign in to ${needsSignIn.signInSite}` : sitesLine}
        </button>
      )}
    </div>
  );
}
