import { secondMs } from '@common/durations';
import type { IntegrationId } from '@common/integrations/integrationCatalog';
import { newId } from '@main/shell/newId';
import type { UserState } from '../frame/cloudStore';
import { type AppData, sampleAppData } from './sampleApps';

export interface AppAccount {
  id: string;
  integrationId: IntegrationId;
  label: string | null;
  status: 'pending' | 'connected' | 'failed';
  startedAt: number;
}

interface ConnectedApps extends AppData {
  /** Those still pending too: a test plays the person in the browser by changing one's status. */
  accounts: AppAccount[];
  /** The demo has no app to sign in to, so a pending account connects by itself. Null leaves it to the test. */
  connectsAfterMs: number | null;
}

export const connectedApps: UserState<ConnectedApps> = {
  name: 'connected-apps',
  initial: () => ({ accounts: [], connectsAfterMs: 3 * secondMs, ...sampleAppData() }),
};

export function addAppAccount(
  { accounts }: ConnectedApps,
  integrationId: IntegrationId,
  label: string | null = null,
  status: AppAccount['status'] = 'connected',
): AppAccount {
  const account = { id: newId('ca'), integrationId, label, status, startedAt: Date.now() };
  accounts.push(account);
  return account;
}
