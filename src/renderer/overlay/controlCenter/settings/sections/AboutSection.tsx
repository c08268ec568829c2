/*
 * Shows the running version, the update controls and a few app-wide actions. The update area
 * follows updateStatus.phase: 'ready' swaps in the restart button, and any other phase keeps the
 * check button with an outcome line beside it. The buttons send actions over the bridge and change
 * nothing here, so the display moves on when a new updateStatus arrives.
 */
import type { UpdateStatus } from '@common/shell/updateStatus';
import { Button } from '@renderer/shared/controls/Button';
import { PlayIcon, PowerIcon, RefreshIcon, SparkleIcon } from '@renderer/shared/icons';
import { HeroOrb } from '@renderer/shared/orb/HeroOrb';
import { sendAction } from '@renderer/shared/pavuBridge';
import { SectionHeading } from '../../blocks/SectionHeading';
import type { SectionProps } from '../../viewProps';

/**
 * Both replays wait for hasCompletedOnboarding; until then the row holds just the quit button.
 */
export function AboutSection({ companionState: { appVersion, updateStatus, hasCompletedOnboarding } }: SectionProps) {
  return (
    <div className="flex items-center gap-8 pt-16">
      <HeroOrb mood="resting" />
      <div className="min-w-0 flex-1">
        <SectionHeading eyebrow="About" title="Pavu" subtitle={`Version ${appVersion}`} />
        {updateStatus.phase === 'ready' ? (
          <RestartToUpdate version={updateStatus.availableVersion} />
        ) : (
          <UpdateCheck updateStatus={updateStatus} />
        )}
        <div className="mt-6 flex flex-wrap gap-2 border-white/6 border-t pt-5">
          {hasCompletedOnboarding && (
            <>
              <Button variant="secondary" size="sm" onClick={() => sendAction({ type: 'tour', command: 'start' })}>
                <SparkleIcon size={12} /> Replay the tour
              </Button>
              <Button variant="secondary" size="sm" onClick={() => sendAction({ type: 'openOnboarding' })}>
                <PlayIcon size={11} /> Replay intro
              </Button>
            </>
          )}
          <Button variant="ghost" size="sm" onClick={() => sendAction({ type: 'quit' })}>
            <PowerIcon /> Quit Pavu
          </Button>
        </div>
      </div>
    </div>
  );
}

/**
 * Takes the version as a plain string because the caller reads availableVersion after it has
 * compared the phase with 'ready'. The whole card is the button, so a click on the version text
 * restarts too.
 */
function RestartToUpdate({ version }: { version: string }) {
  return (
    <button
      type="button"
      onClick={() => sendAction({ type: 'restartToUpdate' })}
      className="flex w-full items-center justify-between gap-3 rounded-2xl border border-pavu-indigo/40 bg-pavu-indigo/12 px-4 py-3 text-left text-[13px] transition-colors hover:bg-pavu-indigo/20"
    >
      Pavu {version} is ready
      <span className="shrink-0 font-semibold text-pavu-gradient brightness-125">Restart to update</span>
    </button>
  );
}

/**
 * The button is disabled while checking and while downloading, so no second check can be sent from
 * here in either phase. The outcome sits in a status paragraph that stays mounted even when empty,
 * which lets screen readers announce its text when it changes.
 */
function UpdateCheck({ updateStatus }: { updateStatus: UpdateStatus }) {
  // Drives the spinning icon and the 'Checking…' label. During a download the button keeps its
  // normal label, and the progress text beside it explains why it is disabled.
  const isChecking = updateStatus.phase === 'checking';
  return (
    <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
      <Button
        variant="secondary"
        disabled={isChecking || updateStatus.phase === 'downloading'}
        onClick={() => sendAction({ type: 'checkForUpdates' })}
      >
        <RefreshIcon className={isChecking ? 'motion-safe:animate-spin' : undefined} />
        {isChecking ? 'Checking…' : 'Check for updates'}
      </Button>
      <p role="status" className="text-[12px] text-pavu-text-secondary">
        <UpdateOutcome updateStatus={updateStatus} />
      </p>
    </div>
  );
}

function UpdateOutcome({ updateStatus }: { updateStatus: UpdateStatus }) {
  switch (updateStatus.phase) {
    case 'downloading':
      // The percentage is printed as it comes, with no rounding: version 2.1.0 at 40 reads
      // "Downloading Pavu 2.1.0 · 40%".
      return `Downloading Pavu ${updateStatus.availableVersion} · ${updateStatus.progressPercent}%`;
    case 'up-to-date':
      // The empty locale list means the runtime's default locale, and the short style drops the
      // seconds, so 14:05:30 reads 2:05 PM in US English.
      return `You're on the latest, checked at ${new Date(updateStatus.checkedAt).toLocaleTimeString([], { timeStyle: 'short' })}.`;
    case 'error':
      return <span className="text-pavu-warning">{updateStatus.error}</span>;
    // Covers 'checking', which the button already reports, and any other phase that has nothing to
    // say.
    default:
      return null;
  }
}
