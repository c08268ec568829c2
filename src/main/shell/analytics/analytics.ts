/*
 * Sends usage events and errors to PostHog. The track methods go through one private method and
 * errors through another, and both add the same attribution: who it concerns, plus facts about the
 * app and the system. The client exists only between start and shutdown, and outside that time
 * events are dropped silently. The signed-in user is remembered here and decides whether an event
 * goes under the user's id or the install id.
 */
import { secondMs } from '@common/durations';
import type { RendererErrorReport } from '@common/pages/rendererErrorReport';
import { desktop } from '@platform/desktop';
import { PostHog } from 'posthog-node';
import { baseURLVariable, environmentVariable } from '../environment';
import { getSetting } from '../settingsStore';
import { within } from '../timing';
import type { SparkSpawnedProperties, TurnCompletedProperties, WatchingProperties } from './eventProperties';
import { errorFromReport, reportableError } from './reportableError';

const defaultHost = 'https://eu.i.posthog.com';
const batchSize = 20;
const batchIntervalMs = 10 * secondMs;
const shutdownTimeoutMs = 2 * secondMs;
/**
 * Keeps a page that fails over and over from flooding the service; the count is not reset while
 * the app runs.
 */
const maximumRendererErrorsPerRun = 25;

const operatingSystemNames = { darwin: 'Mac OS X', win32: 'Windows', linux: 'linux' };

/** Nothing here fails, and without a project key nothing leaves the computer. */
export class Analytics {
  private client: PostHog | null = null;
  private signedInUserId: string | null = null;
  private rendererErrorsReported = 0;

  /** Also installs the handlers that keep the main process running after an error that nothing else caught. */
  start(): void {
    const projectKey = environmentVariable('POSTHOG_API_KEY');
    if (projectKey) {
      const host = baseURLVariable('POSTHOG_HOST') ?? defaultHost;
      const batching = { flushAt: batchSize, flushInterval: batchIntervalMs };
      this.client = new PostHog(projectKey, { host, disableGeoip: false, ...batching });
    }
    // Installed with or without a project key, so uncaught errors are logged either way.
    process.on('uncaughtException', (error) => {
      console.error('💥 Uncaught exception in main:', error);
      this.report(error, { process: 'main', handled: false, source: 'uncaughtException' });
    });
    process.on('unhandledRejection', (reason) => {
      console.error('💥 Unhandled rejection in main:', reason);
      this.report(reason, { process: 'main', handled: false, source: 'unhandledRejection' });
    });
  }

  async shutdown(): Promise<void> {
    const { client } = this;
    // Cleared before the wait, so events tracked during the shutdown are dropped and a second call
    // finds no client to close.
    this.client = null;
    try {
      // The limit is given to the client and also put around it, in case the client takes longer
      // than it was told.
      await within(shutdownTimeoutMs, Promise.resolve(client?.shutdown(shutdownTimeoutMs)), undefined);
    } catch {
      // Events that cannot be sent must not hold up the quit.
    }
  }

  identifyUser(userId: string, email: string | null, name: string | null): void {
    // Identifying the same user again is harmless: no second alias and no second signed_in event.
    if (userId === this.signedInUserId) return;
    // Set even without a client, and before signed_in is tracked, so that event already carries
    // the user's id.
    this.signedInUserId = userId;
    if (!this.client) return;
    const installId = getSetting('analyticsDistinctId');
    // Ties what was recorded under the install id to the user; there is nothing to tie when the
    // two ids are equal.
    if (installId !== userId) this.client.alias({ distinctId: userId, alias: installId });
    // A missing or empty email or name is left out rather than sent as null.
    const properties = { ...(email && { email }), ...(name && { name }), install_id: installId };
    this.client.identify({ distinctId: userId, properties });
    this.track('signed_in');
  }

  clearUser(): void {
    // Tracked before the id is cleared, so that signing out still counts as the user's event.
    // Without a user, nothing is sent.
    if (this.signedInUserId) this.track('signed_out');
    this.signedInUserId = null;
  }

  trackAppOpened(): void {
    this.track('app_opened');
  }

  trackAppUpdated(fromVersion: string): void {
    this.track('app_updated', { from_version: fromVersion });
  }

  trackOnboardingStepViewed(step: number): void {
    this.track('onboarding_step_viewed', { step });
  }

  trackOnboardingCompleted(): void {
    this.track('onboarding_completed');
  }

  trackIntroDemoTriggered(): void {
    this.track('intro_demo_triggered');
  }

  trackAllPermissionsGranted(): void {
    this.track('all_permissions_granted');
  }

  trackTurnCompleted(turn: TurnCompletedProperties): void {
    // The count is added next to the list, so a turn with three tools carries a tool_count of 3.
    this.track('turn_completed', { ...turn, tool_count: turn.tools.length });
  }

  trackResponseError(problem: string): void {
    this.track('response_error', { error: problem });
  }

  trackWatching(properties: WatchingProperties): void {
    this.track('watching', properties);
  }

  trackSparkSpawned(properties: SparkSpawnedProperties): void {
    this.track('spark_spawned', properties);
  }

  /** For an error that a feature caught and survived. */
  captureError(error: unknown, context: Record<string, unknown>): void {
    // The context is spread last, so a caller may override process or handled.
    this.report(error, { process: 'main', handled: true, ...context });
  }

  trackRendererError(report: RendererErrorReport): void {
    // The 25th error is still sent and the 26th is not. Errors that arrive without a client do not
    // use up the allowance.
    if (!this.client || this.rendererErrorsReported >= maximumRendererErrorsPerRun) return;
    this.rendererErrorsReported += 1;
    const { source, window } = report;
    this.report(errorFromReport(report), { process: 'renderer', handled: false, source, window });
  }

  private track(event: string, properties: object = {}): void {
    this.client?.capture({ event, ...this.attribution(properties) });
  }

  private report(thrown: unknown, properties: object): void {
    this.client?.captureException(reportableError(thrown), this.attribution(properties));
  }

  /**
   * Read afresh for each event, so a sign-in or sign-out takes effect from the next one. The
   * event's own properties come last and win over the common ones of the same name.
   */
  private attribution(properties: object) {
    const { app, os } = desktop();
    return {
      distinctId: this.signedInUserId ?? getSetting('analyticsDistinctId'),
      properties: {
        app_version: app.version,
        $app_version: app.version,
        $os: operatingSystemNames[os],
        $os_version: app.osVersion,
        arch: app.architecture,
        is_packaged: app.isPackaged,
        is_signed_in: this.signedInUserId !== null,
        ...properties,
      },
    };
  }
}

/**
 * The one instance that the app shares; it sends nothing until start has been called.
 */
export const analytics = new Analytics();
