/*
 * Holds the connection status of the catalogue's apps, keyed by app id. The empty state is derived
 * from the catalogue's ids, so a lookup by `IntegrationId` finds a status from the start.
 */
import { recordOf } from '../records';
import { type IntegrationId, integrationIds } from './integrationCatalog';

export const integrationAccountRoles = ['work', 'personal'] as const;
export type IntegrationAccountRole = (typeof integrationAccountRoles)[number];

export interface IntegrationAccount {
  id: string;
  /** Usually the account's address. */
  label: string | null;
  role: IntegrationAccountRole | null;
}

export interface IntegrationStatus {
  id: IntegrationId;
  /** The cloud offers this app. */
  isAvailable: boolean;
  isConnected: boolean;
  isConnecting: boolean;
  /** The first account's label. */
  accountLabel: string | null;
  accounts: IntegrationAccount[];
  error: string | null;
}

export interface IntegrationsState {
  statuses: Record<IntegrationId, IntegrationStatus>;
}

/**
 * The callback builds a new object for an id, so apps don't share one `accounts` array.
 */
export const emptyIntegrationsState: IntegrationsState = {
  statuses: recordOf(integrationIds, (id) => ({
    id,
    isAvailable: false,
    isConnected: false,
    isConnecting: false,
    accountLabel: null,
    accounts: [],
    error: null,
  })),
};
