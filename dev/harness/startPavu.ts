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
  settings?: Partial<Settings>;
  /** Displays, appearance, reduced motion and so on. */
  desktop?: BrowserSettingsInput;
  env?: NodeJS.ProcessEnv;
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

/** A built app on a new profile, not yet started. Without a stand-in, `env` names the cloud and nobody is signed in. */
async function preparePavu(cloud: StandInCloud | null, options: PavuOptions = {}): Promise<RunningPavu> {
  const { isFresh = false, isSignedIn = !isFresh, isEchoed } = options;
  const profile = new Profile();
  profile.writeSettings({ ...(isFresh ? {} : onboarded), ...options.settings });
  if (cloud && isSignedIn) await profile.writeAccount(cloud);

  const port = Number(options.env?.PAVU_TEST_PORT) || (await freePort());
  const env = {
    ...neutralEnvironment(),
    ...options.env,
    ...(cloud && cloudVariables(cloud)),
    PAVU_TEST_PORT: `${port}`,
  };
  const desktop = { ...options.desktop, homeFolder: profile.home, isInspectable: true };
  return new RunningPavu({ desktop, env, isEchoed, workingFolder: profile.home }, profile, new AutomationPort(port));
}

export function cloudVariables({ apiBaseURL, webBaseURL }: StandInCloud) {
  return { PAVU_API_BASE_URL: apiBaseURL, PAVU_WEB_BASE_URL: webBaseURL };
}

/** Starts the app, runs `work` once its configuration has arrived, and leaves nothing behind. */
export async function runPavu<Result>(
  cloud: StandInCloud | null,
  options: PavuOptions,
  work: (pavu: RunningPavu) => Promise<Result>,
): Promise<Result> {
  const pavu = await preparePavu(cloud, options);
  try {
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
