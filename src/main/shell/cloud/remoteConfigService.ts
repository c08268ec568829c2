import { EventEmitter } from 'node:events';
import { existsSync, readFileSync, rmSync } from 'node:fs';
import { minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import { z } from 'zod';
import { Timer } from '../timing';
import { userDataPath, writePrivateJson } from '../userData';
import { accountService } from './accountService';
import { CloudApiError } from './cloudErrors';
import { cloudJSONRequest } from './cloudRequest';
import { desktopConfigSchema } from './desktopConfigSchema';

const configRefreshIntervalMs = 15 * minuteMs;

const cachedConfig = z.object({ userId: z.string(), fetchedAt: z.number(), config: desktopConfigSchema });
type CachedConfig = z.infer<typeof cachedConfig>;

const cachePath = () => userDataPath('desktop-config.json');

/** Keeps the signed-in user's configuration fresh, and at hand before the network answers. */
export class RemoteConfigService extends EventEmitter<{ change: [DesktopConfig | null] }> {
  private currentConfig: DesktopConfig | null = null;
  private refreshInFlight: { userId: string; done: Promise<void> } | null = null;
  private readonly refreshTimer = new Timer();

  get config(): DesktopConfig | null {
    return this.currentConfig;
  }

  loadCached(userId: string | null): void {
    const cached = userId ? readCache() : null;
    if (!cached || cached.userId !== userId) return;
    console.log(`☁️ Using the cloud config cached at ${cached.fetchedAt}`);
    this.hold(cached.config);
  }

  start(): void {
    void this.refresh();
    if (!this.refreshTimer.isRunning) this.refreshTimer.repeat(configRefreshIntervalMs, () => void this.refresh());
  }

  reset(): void {
    this.refreshTimer.stop();
    this.refreshInFlight = null;
    if (this.currentConfig) this.hold(null);
    rmSync(cachePath(), { force: true });
  }

  /** Never fails. Callers share the fetch that is under way for the same user. */
  async refresh(): Promise<void> {
    const { userId } = accountService.currentState;
    if (!userId) return;
    if (this.refreshInFlight?.userId !== userId) {
      const done: Promise<void> = this.fetchConfig(userId).finally(() => {
        if (this.refreshInFlight?.done === done) this.refreshInFlight = null;
      });
      this.refreshInFlight = { userId, done };
    }
    return this.refreshInFlight.done;
  }

  private async fetchConfig(userId: string): Promise<void> {
    try {
      const config = await cloudJSONRequest('/desktop/config', desktopConfigSchema);
      if (accountService.currentState.userId !== userId) return;
      writeCache(userId, config);
      console.log('☁️ Fetched the cloud config');
      this.hold(config);
    } catch (error) {
      const detail = error instanceof CloudApiError ? `${error.status} ${error.code}` : errorMessage(error);
      console.warn(`⚠️ Could not fetch Pavu Cloud config (${detail})`);
    }
  }

  private hold(config: DesktopConfig | null): void {
    this.currentConfig = config;
    this.emit('change', config);
  }
}

function readCache() {
  if (!existsSync(cachePath())) return null;
  try {
    const cached = cachedConfig.parse(JSON.parse(readFileSync(cachePath(), 'utf8')));
    return { ...cached, fetchedAt: new Date(cached.fetchedAt).toISOString() };
  } catch (error) {
    console.warn('⚠️ Could not read cached config:', errorMessage(error));
    return null;
  }
}

function writeCache(userId: string, config: DesktopConfig): void {
  try {
    writePrivateJson(cachePath(), { userId, fetchedAt: Date.now(), config } satisfies CachedConfig);
  } catch (error) {
    console.warn('⚠️ Could not cache the config:', errorMessage(error));
  }
}

export const remoteConfigService = new RemoteConfigService();
