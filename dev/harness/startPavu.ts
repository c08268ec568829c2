import type { Settings } from '@common/shell/settings';
import type { BrowserSettingsInput } from '@platform/browser/settings';
import { buildApp } from '../../config/buildApp';
import { type StandInCloud, startStandInCloud } from '../cloud/standInCloud';
import { AutomationPort, freePort } from './automationPort';
import { Profile } from './profile';
import { RunningPavu } from './runningPavu';

export interface PavuOptions {
  /** A first start: nobody is signed in, and onboarding is still to do. */
  isFresh?: boolean;
  /** Overrides what `isFresh` says of the account. */
  isSignedIn?: boolean;
  /** How the account came to be signed in: written into the profile, or through the real sign-in in an earlier run. */
  signIn?: 'stored' | 'website';
  settings?: Partial<Settings>;
  /** Displays, appearance, reduced motion and so on. */
  desktop?: BrowserSettingsInput;
  env?: NodeJS.ProcessEnv;
  /** Source files, by name, whose long waits a journey does not sit through. */
  hurriedFiles?: string[];
  /** Prints the app's log as it comes. */
  isEchoed?: boolean;
}

/** A second display that differs in every way: smaller, denser, and at negative coordinates. */
export const twoDisplays: BrowserSettingsInput['displays'] = [
  { width: 1440, height: 900 },
  { x: -1280, y: -120, width: 1280, height: 720, scaleFactor: 2 },
];

const onboarded: Partial<Settings> = { hasCompletedOnboarding: true, hasScreenContentPermission: true };

/** What the developer's own shell sets must not decide how a journey goes. */
const neutralEnvironment = () =>
  Object.fromEntries(
    Object.entries(process.env).filter(([name]) => !/^(PAVU_(?!CHROMIUM)|POSTHOG_|OPENAI_)/.test(name)),
  );

function pavuOn(profile: Profile, port: number, cloud: StandInCloud | null, options: PavuOptions): RunningPavu {
  const env = {
    ...neutralEnvironment(),
    ...options.env,
    ...(cloud && cloudVariables(cloud)),
    PAVU_TEST_PORT: `${port}`,
  };
  const desktop = { ...options.desktop, homeFolder: profile.home, isInspectable: true };
  const { hurriedFiles, isEchoed } = options;
  const processOptions = { desktop, env, hurriedFiles, isEchoed, workingFolder: profile.home };
  return new RunningPavu(processOptions, profile, new AutomationPort(port));
}

async function prepareProfile(profile: Profile, cloud: StandInCloud | null, options: PavuOptions): Promise<void> {
  const { isFresh = false, isSignedIn = !isFresh, signIn = 'stored' } = options;
  profile.writeSettings({ ...(isFresh ? {} : onboarded), ...options.settings });
  if (!isSignedIn) return;
  if (cloud && signIn === 'stored') return profile.writeAccount(cloud);

  // A run of its own, unseen and on another port: a sign-in opens the settings, and nobody should talk to it yet.
  const earlierRun = pavuOn(profile, await freePort(), cloud, { env: options.env });
  try {
    await earlierRun.start();
    await earlierRun.signIn();
  } finally {
    await earlierRun.quit();
  }
}

export function cloudVariables({ apiBaseURL, webBaseURL }: StandInCloud) {
  return { PAVU_API_BASE_URL: apiBaseURL, PAVU_WEB_BASE_URL: webBaseURL };
}

/**
 * Starts the built app on a new profile, runs `work` once its configuration has arrived, and leaves nothing behind.
 * Without a stand-in, `env` names the cloud.
 */
export async function runPavu<Result>(
  cloud: StandInCloud | null,
  options: PavuOptions,
  work: (pavu: RunningPavu) => Promise<Result>,
): Promise<Result> {
  const port = Number(options.env?.PAVU_TEST_PORT) || (await freePort());
  const pavu = pavuOn(new Profile(), port, cloud, options);
  try {
    await prepareProfile(pavu.profile, cloud, options);
    await pavu.start();
    await pavu.waitForState((state) => !state.account.isSignedIn || state.cloud.hasConfig);
    return await work(pavu);
  } finally {
    await pavu.quit();
    pavu.profile.remove();
  }
}

/** For benchmarks and scripts: builds the app and runs it against a demo cloud of its own. */
export async function withPavu<Result>(
  options: PavuOptions & { prepareCloud?: (cloud: StandInCloud) => unknown },
  work: (pavu: RunningPavu, cloud: StandInCloud) => Promise<Result>,
): Promise<Result> {
  await buildApp('browser');
  const cloud = await startStandInCloud({ way: 'demo' });
  try {
    await options.prepareCloud?.(cloud);
    return await runPavu(cloud, options, (pavu) => work(pavu, cloud));
  } finally {
    await cloud.close();
  }
}
