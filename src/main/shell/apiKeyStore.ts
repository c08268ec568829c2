import { existsSync, readFileSync, rmSync } from 'node:fs';
import { type ApiKeyProvider, type ApiKeyStatus, type ApiKeyStatuses, apiKeyProviders } from '@common/shell/apiKeys';
import { desktop } from '@platform/desktop';
import { z } from 'zod';
import { oncePerDesktop } from './oncePerDesktop';
import { seal, unseal } from './sealedText';
import { userDataPath, writePrivateJson } from './userData';

/** `key` is null while the key store is unavailable; the sealed form is then kept as it is for a later run. */
type KeyTable = Map<ApiKeyProvider, { key: string | null; sealed: string }>;

const storedKeys = z.record(z.string(), z.unknown());

const apiKeysFilePath = () => userDataPath('api-keys.json');
const decryptedApiKeys = oncePerDesktop((): KeyTable => new Map());

/** Runs once at start-up, since the key store answers asynchronously and the readers below do not. */
export async function loadApiKeys(): Promise<void> {
  if (!existsSync(apiKeysFilePath())) return;
  try {
    const stored = storedKeys.parse(JSON.parse(readFileSync(apiKeysFilePath(), 'utf8')));
    for (const provider of apiKeyProviders) await loadApiKey(provider, stored[provider]).catch(warnUnreadable);
  } catch (error) {
    warnUnreadable(error);
  }
}

export function getApiKey(provider: ApiKeyProvider): string | null {
  return decryptedApiKeys().get(provider)?.key ?? null;
}

export async function setApiKey(provider: ApiKeyProvider, key: string): Promise<void> {
  if (!(await desktop().secrets.isAvailable())) {
    throw new Error("This Mac can't encrypt the key right now, so Pavu won't save it.");
  }
  const sealed = await seal(key);
  changeApiKeys((keys) => keys.set(provider, { key, sealed }));
  console.log(`🔐 Saved ${provider} API key`);
}

export function clearApiKey(provider: ApiKeyProvider): void {
  changeApiKeys((keys) => keys.delete(provider));
  console.log(`🔐 Removed ${provider} API key`);
}

export function describeApiKeys(): ApiKeyStatuses {
  return { anthropic: describeApiKey('anthropic'), openai: describeApiKey('openai') };
}

function describeApiKey(provider: ApiKeyProvider): ApiKeyStatus {
  const key = getApiKey(provider);
  return { isSet: key !== null, lastFour: key?.slice(-4) ?? null };
}

async function loadApiKey(provider: ApiKeyProvider, sealed: unknown): Promise<void> {
  if (typeof sealed !== 'string' || !sealed) return;
  const key = (await desktop().secrets.isAvailable()) ? await unseal(sealed) : null;
  decryptedApiKeys().set(provider, { key, sealed });
}

/** The file changes first, so that a failed write leaves the keys in use as they were. */
function changeApiKeys(change: (keys: KeyTable) => void): void {
  const changed = new Map(decryptedApiKeys());
  change(changed);
  persistApiKeys(changed);
  change(decryptedApiKeys());
}

function persistApiKeys(keys: KeyTable): void {
  const entries = [...keys].map(([provider, { sealed }]) => [provider, sealed]);
  if (entries.length > 0) writePrivateJson(apiKeysFilePath(), Object.fromEntries(entries));
  else rmSync(apiKeysFilePath(), { force: true });
}

/** Only the kind of failure: a parser's message quotes the file. */
function warnUnreadable(error: unknown): void {
  console.warn('⚠️ Could not read saved API keys:', error instanceof Error ? error.name : 'unknown error');
}
