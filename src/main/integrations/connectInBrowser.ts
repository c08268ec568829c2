/*
 * Starts a connection, opens its sign-in page in the browser and polls until the status is no
 * longer `pending` or ten minutes have passed. Returning means connected; every other end throws.
 */
import { minuteMs, secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { type IntegrationId, integrationName } from '@common/integrations/integrationCatalog';
import { sleep } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import { fetchConnectionStatus, startConnection } from './integrationsApi';

const connectPollIntervalMs = 2 * secondMs;
const connectTimeoutMs = 10 * minuteMs;

/** Has the user sign in to an app in their browser. It fails with the line that the user should read. */
export async function connectInBrowser(integrationId: IntegrationId, signal: AbortSignal): Promise<void> {
  const { redirectUrl, connectedAccountId } = await startConnection(integrationId, signal);
  signal.throwIfAborted();
  if (!redirectUrl.startsWith('https://')) throw new Error('Pavu Cloud sent an unexpected sign-in address.');
  await desktop().links.openExternal(redirectUrl);

  const status = await waitForConnection(connectedAccountId, signal);
  if (status === 'failed') throw new Error(`${integrationName(integrationId)} wasn't connected. Try again.`);
  // Reached when the status is still `pending` at the deadline, and for any status other than
  // `connected` and `failed`.
  if (status !== 'connected') throw new Error('Connecting timed out. Try again.');
}

async function waitForConnection(accountId: string, signal: AbortSignal): Promise<string> {
  const deadline = Date.now() + connectTimeoutMs;
  let status = 'pending';
  while (status === 'pending' && Date.now() < deadline) {
    await sleep(connectPollIntervalMs, signal);
    try {
      // A check that throws leaves the status at `pending`, so a brief network failure only costs
      // one round.
      status = await fetchConnectionStatus(accountId, signal);
    } catch (error) {
      if (!signal.aborted) console.warn('⚠️ Checking the connection failed:', errorMessage(error));
    }
    // The catch above swallows an abort as well, so it is raised again here.
    signal.throwIfAborted();
  }
  return status;
}
