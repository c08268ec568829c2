import type { IntegrationAccount } from '@common/integrations/integrationsState';

const shownIdLength = 12;
const minimumPartLength = 3;

/** The argument by which a brain picks one of an app's accounts. The app's tool never receives it. */
export const accountArgumentName = 'account';

export function describeAccount({ id, label, role }: IntegrationAccount): string {
  return `${label || id.slice(0, shownIdLength)}${role ? ` (${role})` : ''}`;
}

export function describeAccounts(accounts: IntegrationAccount[]): string {
  return accounts.map(describeAccount).join(', ');
}

/** By id, label, role or a part of a label. A name that fits several accounts picks none of them. */
export function resolveAccount(choices: IntegrationAccount[], named: unknown): IntegrationAccount | null {
  if (choices.length <= 1) return choices[0] ?? null;
  const key = typeof named === 'string' ? named.trim().toLowerCase() : '';
  if (!key) return null;

  const onlyOne = (fits: (account: IntegrationAccount) => boolean | undefined) => {
    const [first, second] = choices.filter(fits);
    return second ? undefined : first;
  };
  return (
    onlyOne(({ id }) => id === named) ??
    onlyOne(({ label }) => label?.toLowerCase() === key) ??
    onlyOne(({ role }) => role === key) ??
    onlyOne(({ label }) => key.length >= minimumPartLength && label?.toLowerCase().includes(key)) ??
    null
  );
}
