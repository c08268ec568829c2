import { existsSync } from 'node:fs';
import { delimiter, join } from 'node:path';
import type { BrowserContext } from 'playwright-core';
import type { BrowserSettings } from './settings';

const programNames = ['chromium', 'chromium-browser', 'google-chrome', 'chrome.exe'];
const usualPlaces = [
  '/Applications/Chromium.app/Contents/MacOS/Chromium',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe',
  'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe',
];

/** Chromium draws its own bars as web pages, even when nobody sees them, for a fifth of what a start costs. */
const unseenBars = [
  'InitialWebUI',
  'PreloadTopChromeWebUI',
  'WebUIOmniboxAimPopup',
  'WebUIOmniboxFullPopup',
  'WebUIOmniboxPopup',
  'WebUIReloadButton',
];
/** A second list of features to switch off replaces Playwright's, so those of its own that matter here come again. */
const hindrancesToDriving = [
  'AimEnabled',
  'AvoidCorsURLLoaderRestartOnRedirect',
  'AvoidUnnecessaryBeforeUnloadCheckSync',
  'DestroyProfileOnBrowserClose',
  'HttpsFirstBalancedModeAutoEnable',
  'HttpsUpgrades',
  'LensOverlay',
  'MediaRouter',
  'NetworkTimeServiceQuerying',
  'OptimizationHints',
  'PaintHolding',
  'PreconnectToSearch',
  'ThirdPartyStoragePartitioning',
];

function findChromium(): string {
  const onPath = (process.env.PATH ?? '')
    .split(delimiter)
    .flatMap((folder) => programNames.map((name) => join(folder, name)));
  const program = process.env.PAVU_CHROMIUM || [...onPath, ...usualPlaces].find((path) => existsSync(path));
  if (!program) throw new Error('Chromium was not found. Install it, or name its program in PAVU_CHROMIUM.');
  return program;
}

function argumentsFor({ isHeadless, isInspectable, isOffline, microphoneFile }: BrowserSettings): string[] {
  return [
    '--allow-file-access-from-files',
    '--autoplay-policy=no-user-gesture-required',
    '--enable-unsafe-swiftshader',
    // Only WebGL goes through the emulated graphics card: composing whole pages on it halves the speed of a capture.
    ...(isHeadless ? ['--use-angle=swiftshader', '--disable-gpu-compositing'] : []),
    ...(isHeadless ? [`--disable-features=${[...unseenBars, ...hindrancesToDriving].join()}`] : []),
    ...(isHeadless || microphoneFile ? ['--use-fake-device-for-media-stream'] : []),
    ...(microphoneFile ? [`--use-file-for-fake-audio-capture=${microphoneFile}%noloop`] : []),
    ...(isOffline ? ['--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1, EXCLUDE localhost'] : []),
    ...(isInspectable ? ['--remote-debugging-port=0'] : []),
  ];
}

export async function launchChromium(profileFolder: string, settings: BrowserSettings): Promise<BrowserContext> {
  // Loaded late, so that a second copy of the app is gone before it would have finished loading.
  const { chromium } = await import('playwright-core');
  return chromium.launchPersistentContext(profileFolder, {
    executablePath: findChromium(),
    headless: settings.isHeadless,
    args: argumentsFor(settings),
    // A window on a screen can open websites. Chromium refuses to run its sandbox as root.
    chromiumSandbox: !settings.isHeadless && process.getuid?.() !== 0,
    viewport: null,
    permissions: ['clipboard-read', 'clipboard-write'],
    reducedMotion: settings.isReducedMotion ? 'reduce' : null,
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
  });
}
