/*
 * Shows one connected account with a button to disconnect it and, if asked for, chips to choose
 * its role. The row holds no state: clicks only send actions, and the chips follow `account.role`
 * as it comes in through the props. Clicking the chip that is already selected sends `null`, which
 * is how a role is taken off again.
 */
import type { IntegrationEntry } from '@common/integrations/integrationCatalog';
import type { IntegrationAccount } from '@common/integrations/integrationsState';
import { Chip } from '@renderer/shared/controls/Chip';
import { CloseIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { IconButton } from '../controlCenter/blocks/IconButton';

/**
 * `as const` keeps the roles as literal types instead of `string`, so a misspelt one fails to
 * compile where it is compared or sent.
 */
const roleChoices = [
  { role: 'work', label: 'Work' },
  { role: 'personal', label: 'Personal' },
] as const;

interface AccountRowProps {
  entry: IntegrationEntry;
  account: IntegrationAccount;
  showRoles: boolean;
}

export function AccountRow({ entry, account, showRoles }: AccountRowProps) {
  const accountId = account.id;
  return (
    <li className="flex h-9 items-center gap-1.5 rounded-xl bg-black/20 pr-1.5 pl-3 text-[12.5px]">
      <span className="mr-1 size-1.5 shrink-0 rounded-full bg-pavu-success" />
      <span className="min-w-0 flex-1 truncate">{account.label || 'Connected account'}</span>
      {showRoles &&
        roleChoices.map(({ role, label }) => (
          <Chip
            key={role}
            className="h-6!"
            isSelected={account.role === role}
            onClick={() =>
              sendAction({ type: 'setIntegrationAccountRole', accountId, role: account.role === role ? null : role })
            }
          >
            {label}
          </Chip>
        ))}
      <IconButton
        label={`Disconnect ${account.label || entry.name}`}
        title="Disconnect this account"
        className="ml-1 size-6"
        onClick={() => sendAction({ type: 'disconnectIntegrationAccount', integrationId: entry.id, accountId })}
      >
        <CloseIcon size={10} />
      </IconButton>
    </li>
  );
}
