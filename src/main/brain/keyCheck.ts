import { apiKeyProviderLabels } from '@common/brain/brainState';
import { secondMs } from '@common/durations';
import { type ApiKeyProvider, apiKeyPrefixes } from '@common/shell/apiKeys';
import { timeoutSignal } from '@main/shell/timing';
import { vendorAuthHeaders, vendorURL } from '@main/shell/vendors';

const minimumKeyLength = 20;
/** White space, or what a paste brings along (an ellipsis, a zero-width mark) and no header can carry. */
const strayCharacter = /[^!-~]/;
const keyCheckTimeoutMs = 15 * secondMs;

const modelsPaths: Record<ApiKeyProvider, string> = { anthropic: '/v1/models?limit=1', openai: '/v1/models' };

/** Null when the provider takes the key, else the message to show beside the key field. */
export async function validateApiKey(provider: ApiKeyProvider, keyText: string): Promise<string | null> {
  const apiKey = keyText.trim();
  const label = apiKeyProviderLabels[provider];
  const prefix = apiKeyPrefixes[provider];
  if (apiKey.length < minimumKeyLength || strayCharacter.test(apiKey)) return "That doesn't look like an API key.";
  if (!apiKey.startsWith(prefix)) return `${label} keys start with ${prefix}.`;

  try {
    const { ok, status, body } = await fetch(vendorURL(provider, modelsPaths[provider]), {
      headers: vendorAuthHeaders(provider, apiKey),
      signal: timeoutSignal(keyCheckTimeoutMs),
    });
    await body?.cancel();
    // A rate-limited key is a working key.
    if (ok || status === 429) return null;
    if (status === 401 || status === 403) return 'That key was rejected. Check that you copied all of it.';
    return `${label} answered with an error (${status}). Try again in a moment.`;
  } catch {
    return "Couldn't reach the provider to check the key. Check your connection and try again.";
  }
}
