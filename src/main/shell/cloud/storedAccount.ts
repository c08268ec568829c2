import { existsSync, readFileSync } from 'node:fs';
import { textOrNull } from '@common/fieldSchemas';
import { tryParseJson } from '@common/json';
import { desktop } from '@platform/desktop';
import { z } from 'zod';
import { seal, unseal } from '../sealedText';
import { discardFile, userDataPath, writePrivateJson } from '../userData';

const storedAccount = z.object({
  encryptedRefreshToken: z.string(),
  userId: z.string(),
  email: textOrNull,
  name: textOrNull,
});
type StoredAccount = z.infer<typeof storedAccount>;

type Account = Omit<StoredAccount, 'encryptedRefreshToken'> & { refreshToken: string };

const storagePath = () => userDataPath('account.json');

/** Null when there is none, or none that can be read for now; fails when the file is damaged. */
export async function readStoredAccount(): Promise<Account | null> {
  if (!existsSync(storagePath()) || !(await desktop().secrets.isAvailable())) return null;
  // A JSON parser's own message would quote the file into the log.
  const { encryptedRefreshToken, ...user } = storedAccount.parse(tryParseJson(readFileSync(storagePath(), 'utf8')));
  return { ...user, refreshToken: await unseal(encryptedRefreshToken) };
}

/** Writes nothing without encryption, or when the account has stopped being the current one while it was encrypted. */
export async function writeStoredAccount({ refreshToken, ...user }: Account, isCurrent: () => boolean): Promise<void> {
  if (!(await desktop().secrets.isAvailable())) return;
  const encryptedRefreshToken = await seal(refreshToken);
  if (isCurrent()) writePrivateJson(storagePath(), { encryptedRefreshToken, ...user } satisfies StoredAccount);
}

export function removeStoredAccount(): void {
  discardFile(storagePath());
}
