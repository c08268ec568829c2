import { existsSync, readFileSync, rmSync } from 'node:fs';
import { type ApiKeyProvider, type ApiKeyStatus, type ApiKeyStatuses, apiKeyProviders } from '@common/shell/apiKeys';
import { desktop } from '@platform/desktop';
import { z } from 'zod';
import { oncePerDesktop } from './oncePerDesktop';
import { seal, unseal } from './sealedText';
import { userDataPath, writePrivateJson } from './userData';

/** `key` is null while the key store is unavailable; the sealed form is then kept as it is for a later run. */
type KeyTable = Partial<Record<ApiKeyProvider, { key: string | null; sealed: string }>>;

const storedKeys = z.record(z.string(), z.unknown());

const apiKeysFilePath = () => userDataPath('api-keys.json');
const held = oncePerDesktop((): { keys: KeyTable } => ({ keys: {} }));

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
  return held().keys[provider]?.key ?? null;
}

export async function setApiKey(provider: ApiKeyProvider, key: string): Promise<void> {
  if (!(await desktop().secrets.isAvailable())) {
    throw new Error("This Mac can't encrypt the key right now, so Pavu won't save it.");
  }
  const sealed = await seal(key);
  persistApiKeys({ ...held().keys, [provider]: { key, sealed } });
  console.log(`🔐 Saved ${provider} API key`);
}

export function clearApiKey(provider: ApiKeyProvider): void {
  const { [provider]: _cleared, ...others } = held().keys;
  persistApiKeys(others);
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
  held().keys[provider] = { key, sealed };
}

/** The file changes first, so that a failed write leaves the keys in use as they were. */
function persistApiKeys(keys: KeyTable): void {
  const entries = Object.entries(keys).map(([provider, { sealed }]) => [provider, sealed]);
  if (entries.length > 0) writePrivateJson(apiKeysFilePath(), Object.fromEntries(entries));
  else rmSync(apiKeysFilePath(), { force: true });
  held().keys = keys;
}

/** Only the kind of failure: a parser's message quotes the file. */
function warnUnreadable(error: unknown): void {
  console.warn('⚠️ Could not read saved API keys:', error instanceof Error ? error.name : 'unknown error');
}
