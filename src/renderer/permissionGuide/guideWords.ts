/*
 * Chooses the title, subtitle and button label for a step of the permission guide. `wordsFor`
 * first takes the words for an installed app, by step, phase, platform and earlier presses. When
 * the permissions belong to the terminal that started the app, it then replaces the subtitle and
 * keeps the rest. These are pure lookups, so the same input gives the same words.
 */
import type { CompanionState } from '@common/companion/companionState';
import { pushToTalkKeysFor } from '@common/companion/pushToTalkKeys';
import {
  type GuidedPermission,
  hasTerminalsPermissions,
  type PermissionGuideState,
} from '@common/onboarding/permissionGuideState';

interface GuideWords {
  title: string;
  subtitle: string;
  button: string;
}

type GuideProgress = Pick<PermissionGuideState, 'phase' | 'attempts'>;
type Run = Pick<CompanionState, 'platform' | 'isPackaged'>;

/**
 * A Record over `GuidedPermission`, so a new permission does not compile until it has words here.
 */
export const grantedWords: Record<GuidedPermission, string> = {
  microphone: 'Microphone is on.',
  accessibility: 'Accessibility is on.',
  'screen-recording': 'Screen recording is on.',
};

const relaunchWords: GuideWords = {
  title: grantedWords['screen-recording'],
  subtitle: 'macOS applies it once Pavu reopens. You come right back here.',
  button: 'Quit & reopen',
};

const listWords = {
  accessibility: {
    title: 'I need accessibility permissions.',
    asking: 'Drag me into the Accessibility list.',
    waiting: 'Drag me into the Accessibility list, then switch me on.',
  },
  'screen-recording': {
    title: 'I need screen recording.',
    asking: 'Drag me into the Screen Recording list.',
    waiting: 'Drag me into the Screen & System Audio Recording list, then switch me on.',
  },
};

const terminal = 'the terminal or editor that started me';

const terminalSubtitles: Record<GuidedPermission, string> = {
  microphone: `macOS asks for ${terminal}: allow that app to use the microphone.`,
  accessibility: `In the Accessibility list, switch on ${terminal}.`,
  'screen-recording': `In the Screen Recording list, switch on ${terminal}. Then reopen it and start me again.`,
};
const terminalRelaunchSubtitle = `macOS applies it once ${terminal} is reopened.`;

export function wordsFor(step: GuidedPermission, progress: GuideProgress, run: Run): GuideWords {
  const words = installedWords(step, progress, run.platform);
  // `words` is complete at this point. From here on only the subtitle changes: for accessibility
  // in `ask`, the button stays "Open" while the subtitle names the terminal instead of the drag.
  if (!hasTerminalsPermissions(run)) return words;
  const subtitle = progress.phase === 'needs-relaunch' ? terminalRelaunchSubtitle : terminalSubtitles[step];
  return { ...words, subtitle };
}

function installedWords(step: GuidedPermission, progress: GuideProgress, platform: string): GuideWords {
  // This comes before the look at the step, so `needs-relaunch` gives the screen recording words
  // whichever step is passed.
  if (progress.phase === 'needs-relaunch') return relaunchWords;
  if (step === 'microphone') return { title: 'I need the microphone.', ...microphoneWords(progress, platform) };
  // The microphone has returned above, which narrows `step` to the two keys that `listWords` has.
  const { title, asking, waiting } = listWords[step];
  return progress.phase === 'waiting'
    ? { title, subtitle: waiting, button: 'Open again' }
    : { title, subtitle: asking, button: 'Open' };
}

function microphoneWords({ phase, attempts }: GuideProgress, platform: string): Omit<GuideWords, 'title'> {
  // Both conditions count. On macOS, `ask` with 0 attempts gives "Allow"; with 1 attempt it falls
  // through to the last return and gives "Open". `waiting` skips this branch even at 0 attempts.
  if (phase !== 'waiting' && attempts === 0) {
    return { subtitle: `So I can hear you while you hold ${pushToTalkKeysFor(platform).label}.`, button: 'Allow' };
  }
  // Windows has one answer for whatever is left, be it `waiting` or a repeated `ask`; only macOS
  // tells the two apart below.
  if (platform === 'win32') {
    const subtitle = 'In the Settings page that opened, allow desktop apps to use the microphone, then come back.';
    return { subtitle, button: 'Open again' };
  }
  return phase === 'waiting'
    ? { subtitle: 'Allow it in the macOS prompt.', button: 'Allow' }
    : { subtitle: 'macOS said no earlier. This opens the Microphone settings: switch Pavu on there.', button: 'Open' };
}
