import type { IntegrationEntry } from '@common/integrations/integrationCatalog';
import { type IntegrationAccount, integrationAccountRoles } from '@common/integrations/integrationsState';
import { capitalize } from '@common/text';
import { Chip } from '@renderer/shared/Chip';
import { CloseIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { IconButton } from '../controlCenter/blocks/IconButton';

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
        integrationAccountRoles.map((role) => (
          <Chip
            key={role}
            className="h-6!"
            isSelected={account.role === role}
            onClick={() =>
              sendAction({ type: 'setIntegrationAccountRole', accountId, role: account.role === role ? null : role })
            }
          >
            {capitalize(role)}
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
