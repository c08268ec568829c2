import { join } from 'node:path';
import { CompanionManager } from '@main/companion/companionManager';
import { analytics } from '@main/shell/analytics/analytics';
import { loadApiKeys } from '@main/shell/apiKeyStore';
import { loadDotEnvFileIfPresent } from '@main/shell/dotEnv';
import { environmentVariable } from '@main/shell/environment';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { MemoryWindowManager } from '@main/shell/windows/memoryWindowManager';
import { OnboardingWindowManager } from '@main/shell/windows/onboardingWindowManager';
import { broadcastCompanionState } from '@main/shell/windows/stateBroadcast';
import type { WindowPage } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import type { AppWindows } from './appWindows';
import { startTestHook } from './automation/testHook';
import { turnRoutes } from './automation/turnRoutes';
import { whisperAutomation } from './automation/whisperAutomation';
import { AppUpdater } from './lifecycle/appUpdater';
import { connectAccountAndConfig } from './lifecycle/connectAccountAndConfig';
import { quitWithLauncher } from './lifecycle/launcherWatchdog';
import { startLogFile } from './lifecycle/logFile';
import { QuitSequence } from './lifecycle/quitSequence';
import { registerIpcHandlers } from './requests/registerIpcHandlers';
import { Surfaces } from './surfaces';
import { TrayIcon } from './trayIcon';

/** The spine of the main process. The entry point calls it once, right after installing its form of the desktop. */
export async function startApp(): Promise<void> {
  const { app } = desktop();
  chooseProfile();
  keepSystemAudioAlive();
  if (!(await app.requestSingleInstanceLock())) return app.quit();
  if (!app.isPackaged) quitWithLauncher();
  const quit = new QuitSequence();

  await app.whenReady();
  startLogFile();
  configureDesktop();
  startAnalytics();
  await loadApiKeys();
  if (!quit.isQuitting) await startCompanion(quit).catch(giveUp);
}

/** Half started, Pavu would show nothing and yet keep every later copy from running. */
function giveUp(error: unknown): void {
  console.error('❌ Pavu could not start:', error);
  desktop().app.quit();
}

function chooseProfile(): void {
  const { app } = desktop();
  loadDotEnvFileIfPresent(process.cwd());
  loadDotEnvFileIfPresent(app.folder('userData'));
  app.setName('Pavu');
  const profile = environmentVariable('PAVU_PROFILE');
  if (profile) app.setUserDataFolder(join(app.folder('appData'), `Pavu-${profile}`));
}

/**
 * The newer way to hear a Mac's sound needs a usage text in the program that started Pavu. A terminal has none, and the
 * stream would be dead with no error.
 */
function keepSystemAudioAlive(): void {
  const { os, app } = desktop();
  if (os === 'darwin' && !app.isPackaged) app.disableFeature('MacCatapLoopbackAudioForScreenShare');
}

function configureDesktop(): void {
  const { os, app, windows } = desktop();
  if (os === 'darwin') app.setDockIconVisible(false);
  else app.removeApplicationMenu();
  windows.setPagePermissionRule(isPagePermitted);
}

/** The sound of the system comes only with a capture of the screen, which is a permission of its own. */
function isPagePermitted(permission: string, sender: WindowPage | null): boolean {
  if (permission === 'display-capture') return sender !== null && audioWindowBridge.isAudioPage(sender);
  return permission === 'media';
}

function startAnalytics(): void {
  const { version } = desktop().app;
  analytics.start();
  analytics.trackAppOpened();
  const lastSeenVersion = getSetting('lastSeenAppVersion');
  if (lastSeenVersion === version) return;
  if (lastSeenVersion) analytics.trackAppUpdated(lastSeenVersion);
  setSetting('lastSeenAppVersion', version);
}

async function startCompanion(quit: QuitSequence): Promise<void> {
  const appWindows = buildAppWindows();
  const { companionManager, appUpdater } = appWindows;
  const surfaces = new Surfaces(appWindows);
  const openSettings = () => surfaces.showSettingsSurface();
  const openSparks = () => surfaces.showSettingsSurface({ view: 'agents' });
  const trayIcon = new TrayIcon({ openSettings, openSparks });
  quit.onQuit(
    () => trayIcon.destroy(),
    () => surfaces.stop(),
    () => appUpdater.stop(),
    () => companionManager.stop(),
    () => audioWindowBridge.destroy(),
  );

  void startTestHook({
    ...whisperAutomation(companionManager),
    ...turnRoutes({
      recentTurnReports: () => companionManager.turnReporter.recentTurnReports,
      simulateWakeForTests: companionManager.sleepRecovery.scheduleSleepRecovery,
      handleHeard: (text) => companionManager.pushToTalk.hearText(text),
    }),
  });
  registerIpcHandlers(appWindows);
  companionManager
    .on('stateChange', broadcastCompanionState)
    .on('showSettings', openSettings)
    .on('openControlCenter', (route) => surfaces.showSettingsSurface(route));
  desktop().app.events.on('secondInstance', openSparks);

  await connectAccountAndConfig(companionManager, openSettings);
  await audioWindowBridge.start();
  await companionManager.start();
  if (quit.isQuitting) return;

  surfaces.showStartupSurface();
  trayIcon.show();
  appUpdater.on('statusChange', (updateStatus) => companionManager.setUpdateStatus(updateStatus)).start();
}

function buildAppWindows(): AppWindows {
  const companionManager = new CompanionManager();
  const onboardingWindowManager = new OnboardingWindowManager();
  companionManager.onboardingVisibility = onboardingWindowManager;
  onboardingWindowManager.onClosed = () => {
    companionManager.voiceSettings.stopMicCheck();
    companionManager.permissionGuide.close();
  };
  return {
    companionManager,
    onboardingWindowManager,
    memoryWindowManager: new MemoryWindowManager(),
    appUpdater: new AppUpdater(),
  };
}
