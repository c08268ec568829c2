/*
 * Checks the requests that connect or disconnect an integration or give an account a role,
 * choosing the shape by `type`. The TypeScript type is inferred from the schema, so the two can't
 * drift apart.
 */
import { z } from 'zod';
import { integrationIds } from '../integrations/integrationCatalog';
import { integrationAccountRoles } from '../integrations/integrationsState';
import { action } from './action';

const integrationId = z.enum(integrationIds);

/**
 * `role` may be null but not left out, so clearing it is an explicit request.
 */
export const integrationActionSchema = z.discriminatedUnion('type', [
  action('connectIntegration', { integrationId }),
  action('cancelIntegrationConnect'),
  action('disconnectIntegration', { integrationId }),
  action('disconnectIntegrationAccount', { integrationId, accountId: z.string() }),
  action('setIntegrationAccountRole', { accountId: z.string(), role: z.enum(integrationAccountRoles).nullable() }),
]);
export type IntegrationAction = z.infer<typeof integrationActionSchema>;
