/*
 * Lays out the permissions step: an introduction with one main button on the left, a card for each
 * permission on the right, and status lines below the cards. All of it is derived from the
 * companion state on each render, and the buttons only send actions, so a card turns to "On" when
 * a new state says so. Besides the buttons, a hook asks by itself for a check of the screens once
 * Screen Recording is on.
 */
import type { CompanionState } from '@common/companion/companionState';
import { hasTerminalsPermissions } from '@common/onboarding/permissionGuideState';
import clsx from 'clsx';
import { useEffect, useEffectEvent } from 'react';
import { Button } from '../controls/Button';
import { TextButton } from '../controls/TextButton';
import { Eyebrow } from '../decoration/Eyebrow';
import { CheckIcon, ShieldIcon } from '../icons';
import { sendAction } from '../pavuBridge';
import { type PermissionRow, permissionRows } from './permissionRows';
import { RelaunchButton } from './RelaunchButton';

const introductions = {
  granted: { title: 'All set.', text: 'Pavu can hear you, see your screen when you ask, and act for you.' },
  one: {
    title: 'One quick permission',
    text: 'Windows asks once for the microphone. If it was switched off before, I open the setting for you.',
  },
  three: {
    title: 'Three quick permissions',
    text: "I'll walk you through them one at a time. For the lists in System Settings, you just drag me in.",
  },
  terminal: {
    title: 'Three quick permissions',
    text: "I'll walk you through them one at a time. macOS gives them to the terminal or editor that started me.",
  },
};

export function PermissionsStep({ companionState }: { companionState: CompanionState }) {
  const { allPermissionsGranted, hasScreenRecordingPermission } = companionState;
  const rows = permissionRows(companionState);
  const isGuideRunning = companionState.permissionGuide.step !== null;
  // The flag alone isn't enough: once the permission shows as granted, the relaunch button and its
  // hint go away even if the flag is still set.
  const needsRelaunch = companionState.needsRelaunchForScreenRecording && !hasScreenRecordingPermission;
  const isScreenCheckPending = useScreenCheck(companionState);
  // Changes wording only: the introduction and the relaunch hint then name the terminal or editor,
  // not Pavu, as the app that macOS deals with.
  const isFromTerminal = hasTerminalsPermissions(companionState);
  // A platform with a single row gets the `one` text, whatever `isFromTerminal` says. With three
  // rows, the terminal decides between the two texts of the same title.
  const asking = introductions[rows.length === 1 ? 'one' : isFromTerminal ? 'terminal' : 'three'];
  // `allPermissionsGranted` overrides every asking text, and it also removes the main button
  // below.
  const { title, text } = allPermissionsGranted ? introductions.granted : asking;

  return (
    <div className="@container w-full text-pretty max-w-[760px]">
      <div className="flex items-center gap-5 @2xl:gap-10">
        <div className="w-60 shrink-0 @2xl:w-[300px]">
          <Eyebrow>Permissions</Eyebrow>
          <h1 className="mt-3 font-semibold text-[30px] leading-[1.12] tracking-tight @2xl:text-[34px]">{title}</h1>
          <p className="mt-3 text-[14px] text-pavu-text-secondary leading-relaxed">{text}</p>
          <div className="mt-5 h-12">
            {!allPermissionsGranted &&
              (needsRelaunch ? <RelaunchButton /> : <GuideButton rows={rows} isGuideRunning={isGuideRunning} />)}
          </div>
          <p className="mt-5 flex gap-2 text-[12px] text-pavu-text-tertiary leading-[18px]">
            <ShieldIcon className="mt-0.5 text-pavu-success" />
            Pavu only looks at your screen while you're asking, and only shares it with the brain you chose.
          </p>
        </div>
        <div className="min-w-0 flex-1">
          <ul className="flex flex-col gap-2.5">
            {rows.map((row) => (
              <PermissionCard key={row.key} row={row} isGuideRunning={isGuideRunning} />
            ))}
          </ul>
          <div role="status" className="px-1 text-[12px] leading-[18px] *:mt-3">
            {isScreenCheckPending && (
              <p className="text-pavu-text-secondary">Checking that Pavu can see your displays…</p>
            )}
            {needsRelaunch && (
              <p className="text-pavu-warning">
                {isFromTerminal
                  ? 'Switched Screen Recording on? macOS applies it after the terminal or editor that started Pavu reopens.'
                  : 'Switched Screen Recording on? macOS applies it after Pavu reopens; you come right back here.'}
              </p>
            )}
          </div>
        </div>
      </div>
    </div>
  );
}

/** Asks once for a probe of the screens whenever one falls due, and says whether one is due. */
function useScreenCheck(state: CompanionState): boolean {
  // Screen Recording can be on while reading the screen's content is not yet confirmed; that gap
  // is what the probe closes.
  const isPending = state.hasScreenRecordingPermission && !state.hasScreenContentPermission;
  // An effect event reads the newest `isRequestingScreenContent` without making it a dependency.
  // As a dependency, its fall back to false after a failed probe would run the effect again and
  // ask in an endless loop.
  const ask = useEffectEvent(() => {
    if (!state.isRequestingScreenContent) sendAction({ type: 'requestScreenContentPermission' });
  });
  useEffect(() => {
    // Runs on mount and when `isPending` changes, so one pending spell brings one request. After a
    // failure, another try is left to the user through `GuideButton`.
    if (isPending) ask();
  }, [isPending]);
  return isPending;
}

/**
 * The main button while no relaunch is needed. It starts the guide without naming a permission,
 * unlike the button on a card, and is disabled while the guide runs.
 */
function GuideButton({ rows, isGuideRunning }: { rows: PermissionRow[]; isGuideRunning: boolean }) {
  // One permission on out of three gives "Continue the guide"; none on gives "Let's set them up".
  const idleLabel = rows.some((row) => row.isGranted) ? 'Continue the guide' : "Let's set them up";
  // With every permission on, all that is left is a probe of the screens that failed.
  const type = rows.every((row) => row.isGranted) ? 'requestScreenContentPermission' : 'startPermissionGuide';
  return (
    <Button size="lg" disabled={isGuideRunning} onClick={() => sendAction({ type })}>
      {isGuideRunning ? 'Guide is running…' : idleLabel}
    </Button>
  );
}

/**
 * A granted row ends in an "On" mark. Any other has a button that starts the guide for its own
 * `key` alone, disabled during a running guide so that a second start can't cut in.
 */
function PermissionCard({ row, isGuideRunning }: { row: PermissionRow; isGuideRunning: boolean }) {
  const { key, title, description, icon: Icon, isGranted } = row;
  return (
    <li
      className={clsx(
        'flex items-center gap-3 rounded-2xl border p-3.5 transition-colors duration-300',
        isGranted ? 'border-pavu-success/25 bg-pavu-success/7' : 'border-pavu-border bg-white/4',
      )}
    >
      <span
        className={clsx(
          'grid size-9 shrink-0 place-items-center rounded-xl transition-colors duration-300',
          isGranted ? 'bg-pavu-success/15 text-pavu-success' : 'bg-white/7 text-pavu-periwinkle',
        )}
      >
        <Icon size={17} />
      </span>
      <div className="min-w-0 flex-1">
        <h2 className="font-semibold text-[14px]">{title}</h2>
        <p className="mt-0.5 text-[12px] text-pavu-text-secondary leading-[17px]">{description}</p>
      </div>
      {isGranted ? (
        <span className="flex items-center gap-1 font-semibold text-[12px] text-pavu-success">
          <CheckIcon /> On
        </span>
      ) : (
        <TextButton
          aria-label={`Just this one: ${title}`}
          disabled={isGuideRunning}
          onClick={() => sendAction({ type: 'startPermissionGuide', permission: key })}
        >
          Just this one
        </TextButton>
      )}
    </li>
  );
}
