/*
 * Decides which brain serves a turn and builds the client that talks to it. resolveActiveBrain
 * works only from the circumstances it is handed, while buildModelClient reads the key store
 * itself. The two look separately, so a key that goes missing in between shows up as a null
 * client.
 */
import { apiKeyProviderForBrain, type BrainId, type BrainState } from '@common/brain/brainState';
import type { ApiKeyProvider } from '@common/shell/apiKeys';
import type { CloudState } from '@common/shell/cloudState';
import { getApiKey } from '@main/shell/apiKeyStore';
import { AnthropicKeyBrainClient } from './clients/anthropicKeyBrainClient';
import { OpenAIKeyBrainClient } from './clients/openAIKeyBrainClient';
import { PavuCloudBrainClient } from './clients/pavuCloudBrainClient';
import type { ModelClient } from './modelClient';

type BrainCircumstances = {
  isSignedIn: boolean;
  cloud: CloudState;
  preferredBrainId: BrainId;
  hasApiKey(provider: ApiKeyProvider): boolean;
};

/** A signed-in user always has a brain: the cloud's, unless they chose an own key that is allowed and stored. */
export function resolveActiveBrain({
  isSignedIn,
  cloud,
  preferredBrainId,
  hasApiKey,
}: BrainCircumstances): Pick<BrainState, 'activeBrainId' | 'unavailableReason'> {
  if (!isSignedIn) return { activeBrainId: null, unavailableReason: 'signed-out' };
  const provider = apiKeyProviderForBrain[preferredBrainId];
  // The chain stops at the first miss: no provider for the preferred brain, a provider the cloud
  // does not allow, or no stored key. Each miss falls back to 'cloud' without giving a reason.
  const isOwnKeyUsable = provider && cloud.allowedApiKeyProviders[provider] && hasApiKey(provider);
  return { activeBrainId: isOwnKeyUsable ? preferredBrainId : 'cloud', unavailableReason: null };
}

/**
 * One lookup by provider can build either client because both constructors take the key first and
 * the model second.
 */
const ownKeyClients = { anthropic: AnthropicKeyBrainClient, openai: OpenAIKeyBrainClient };

/** Null when the brain needs a key that is not stored. */
export function buildModelClient(brainId: BrainId, models: Record<ApiKeyProvider, string>): ModelClient | null {
  const provider = apiKeyProviderForBrain[brainId];
  if (!provider) return new PavuCloudBrainClient();
  const apiKey = getApiKey(provider);
  return apiKey ? new ownKeyClients[provider](apiKey, models[provider]) : null;
}
