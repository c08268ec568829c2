/*
 * Draws one catalog app as a list item: its texts, a badge and the accounts once connected, and
 * the control that starts or cancels a connection. The entry brings the app's name and
 * description, and the status brings whatever can change. The row keeps no state of its own: a
 * click goes out through sendAction, and the row looks different once its parent passes a new
 * status.
 */
import type { IntegrationEntry } from '@common/integrations/integrationCatalog';
import type { IntegrationStatus } from '@common/integrations/integrationsState';
import { Button } from '@renderer/shared/controls/Button';
import { sendAction } from '@renderer/shared/pavuBridge';
import { AccountRow } from './AccountRow';
import { AppTile } from './AppTile';

export function IntegrationRow({ entry, status }: { entry: IntegrationEntry; status: IntegrationStatus }) {
  // The error is held back while isConnecting is true, so a message from an earlier attempt
  // doesn't sit beside the waiting button.
  const { accounts, accountLabel, isConnected, isConnecting, error } = status;
  // Decides three things together: the count in the badge, the roles on the account rows and the
  // hint below them. Two accounts give "2 accounts"; a single one gives its accountLabel, or
  // "Connected" if that is blank.
  const hasSeveral = accounts.length > 1;

  return (
    <li aria-label={entry.name} className="px-4 py-3">
      <div className="flex items-center gap-3.5">
        <AppTile entry={entry} />
        <div className="min-w-0 flex-1">
          <div className="flex items-center gap-2">
            <h3 className="shrink-0 font-semibold text-[14px]">{entry.name}</h3>
            {isConnected && (
              <ConnectedBadge text={hasSeveral ? `${accounts.length} accounts` : accountLabel || 'Connected'} />
            )}
          </div>
          <p className="text-[12px] text-pavu-text-secondary leading-[17px]">{entry.description}</p>
          {error && !isConnecting && (
            <p role="alert" className="wrap-anywhere mt-1 text-[12px] text-pavu-warning">
              {error}
            </p>
          )}
        </div>
        <IntegrationAction {...status} />
      </div>
      {isConnected && (
        <div className="mt-2.5 pl-12.5">
          <ul className="space-y-1">
            {accounts.map((account) => (
              <AccountRow key={account.id} entry={entry} account={account} showRoles={hasSeveral} />
            ))}
          </ul>
          {hasSeveral && (
            <p className="mt-2 text-[11.5px] text-pavu-text-tertiary leading-4">
              Mark which is work and which is personal, and Pavu picks the right one; when she can't tell, she asks.
            </p>
          )}
        </div>
      )}
    </li>
  );
}

/**
 * The text may shrink and truncate because the heading beside it is shrink-0, so a long account
 * label never squeezes the app's name.
 */
function ConnectedBadge({ text }: { text: string }) {
  return (
    <span className="flex h-5 min-w-0 items-center gap-1.5 rounded-full bg-pavu-success/12 px-2 font-medium text-[11px] text-pavu-success">
      <span className="size-1.25 shrink-0 rounded-full bg-current" />
      <span className="truncate">{text}</span>
    </span>
  );
}

/**
 * The order of the checks matters. An unavailable app gets plain text and no button, and
 * connecting is tested before connected, so adding a second account also shows the waiting button
 * with its way out.
 */
function IntegrationAction({ id, isAvailable, isConnecting, isConnected }: IntegrationStatus) {
  if (!isAvailable) return <span className="shrink-0 text-[12px] text-pavu-text-tertiary">Coming soon</span>;
  if (isConnecting) {
    // Unlike the connect action below, the cancel action carries no integration id.
    return (
      <Button size="sm" variant="secondary" onClick={() => sendAction({ type: 'cancelIntegrationConnect' })}>
        Waiting for browser… Cancel
      </Button>
    );
  }
  return (
    <Button
      size="sm"
      variant={isConnected ? 'secondary' : 'primary'}
      onClick={() => sendAction({ type: 'connectIntegration', integrationId: id })}
    >
      {isConnected ? 'Add account' : 'Connect'}
    </Button>
  );
}
