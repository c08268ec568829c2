import { desktop } from '@platform/desktop';

/** Encrypted by the system's key store, in base64: the only form in which a secret reaches the disk. */
export async function seal(secret: string): Promise<string> {
  return (await desktop().secrets.encrypt(secret)).toString('base64');
}

export function unseal(sealed: string): Promise<string> {
  return desktop().secrets.decrypt(Buffer.from(sealed, 'base64'));
}
