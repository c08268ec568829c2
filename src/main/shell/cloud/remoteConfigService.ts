/*
 * Fetches the signed-in user's configuration, holds it in memory and mirrors it to a file marked
 * with the user's id. `loadCached` brings back the last known one, `start` fetches at once and
 * then every 15 minutes, and `reset` clears memory, file, timer and running fetch. Each change of
 * the held configuration goes through `hold`, which tells the listeners. A failed fetch leaves
 * both memory and file as they were.
 */
import { EventEmitter } from 'node:events';
import { existsSync, readFileSync } from 'node:fs';
import { minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import { z } from 'zod';
import { SingleFlight } from '../singleFlight';
import { Timer } from '../timing';
import { discardFile, userDataPath, writePrivateJson } from '../userData';
import { accountService } from './accountService';
import { CloudApiError } from './cloudErrors';
import { cloudJSONRequest } from './cloudRequest';
import { desktopConfigSchema } from './desktopConfigSchema';

const configRefreshIntervalMs = 15 * minuteMs;

/**
 * The file goes through the same schema as the cloud's answer, so an odd member in it costs only
 * itself.
 */
const cachedConfig = z.object({ userId: z.string(), fetchedAt: z.number(), config: desktopConfigSchema });
type CachedConfig = z.infer<typeof cachedConfig>;

const cachePath = () => userDataPath('desktop-config.json');

/** Keeps the signed-in user's configuration fresh, and at hand before the network answers. */
export class RemoteConfigService extends EventEmitter<{ change: [DesktopConfig | null] }> {
  private currentConfig: DesktopConfig | null = null;
  private readonly refreshInFlight = new SingleFlight();
  private readonly refreshTimer = new Timer();

  get config(): DesktopConfig | null {
    return this.currentConfig;
  }

  /**
   * Without a user, or with a file of another user, nothing happens: the held configuration stays
   * and no event is sent.
   */
  loadCached(userId: string | null): void {
    const cached = userId ? readCache() : null;
    if (!cached || cached.userId !== userId) return;
    console.log(`☁️ Using the cloud config cached at ${cached.fetchedAt}`);
    this.hold(cached.config);
  }

  start(): void {
    void this.refresh();
    // A second `start` fetches again but does not set the timer twice.
    if (!this.refreshTimer.isRunning) this.refreshTimer.repeat(configRefreshIntervalMs, () => void this.refresh());
  }

  /** Called when the user goes, so that the next one shares neither their configuration nor their fetch. */
  reset(): void {
    this.refreshTimer.stop();
    this.refreshInFlight.abandon();
    // Listeners hear of the reset only when there was something to lose.
    if (this.currentConfig) this.hold(null);
    discardFile(cachePath());
  }

  /** Never fails. Callers share the fetch that is under way. */
  async refresh(): Promise<void> {
    // The id is taken before the wait, so the cache is marked with the user who asked and not with
    // whoever is signed in at the end.
    const { userId } = accountService.currentState;
    if (userId) await this.refreshInFlight.run(() => this.fetchConfig(userId));
  }

  private async fetchConfig(userId: string): Promise<void> {
    try {
      // This rejects when the user has changed by the time the answer is there, so the two steps
      // that store it are skipped. Without that, a late answer would overwrite the next user's
      // configuration.
      const config = await cloudJSONRequest('/desktop/config', desktopConfigSchema);
      // `writeCache` catches its own errors, so a full disk does not keep the new configuration
      // from being held.
      writeCache(userId, config);
      console.log('☁️ Fetched the cloud config');
      this.hold(config);
    } catch (error) {
      const detail = error instanceof CloudApiError ? `${error.status} ${error.code}` : errorMessage(error);
      console.warn(`⚠️ Could not fetch Pavu Cloud config (${detail})`);
    }
  }

  private hold(config: DesktopConfig | null): void {
    // Set before the event, so that a listener that reads `config` finds the new value.
    this.currentConfig = config;
    this.emit('change', config);
  }
}

function readCache() {
  if (!existsSync(cachePath())) return null;
  // The date is converted inside the `try` too: `toISOString` throws on a number outside the range
  // of dates, and such a file then counts as unreadable.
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
