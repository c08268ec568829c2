/*
 * Defines which brains can be chosen, the state that windows see of them, and the tables that link
 * a brain to the provider of its API key. The id list is the source of the `BrainId` type, which
 * the tables use as key or value.
 */
import { type ApiKeyProvider, type ApiKeyStatuses, noApiKeys } from '../shell/apiKeys';

export const brainIds = ['cloud', 'anthropic-key', 'openai-key'] as const;
export type BrainId = (typeof brainIds)[number];

type BrainUnavailableReason = 'signed-out' | 'needs-key';

export interface BrainState {
  /**
   * The user's choice, which can differ from `activeBrainId`, as in the empty state below.
   */
  preferredBrainId: BrainId;
  /** The brain that thinks now; null when none can. */
  activeBrainId: BrainId | null;
  unavailableReason: BrainUnavailableReason | null;
  apiKeys: ApiKeyStatuses;
  /** The model that the user typed for each own key. */
  modelOverrides: Record<ApiKeyProvider, string | null>;
  /** About the brain's last failure, for the settings. */
  notice: string | null;
}

/**
 * Cloud is preferred but nothing is active yet, hence the reason `signed-out`.
 */
export const emptyBrainState: BrainState = {
  preferredBrainId: 'cloud',
  activeBrainId: null,
  unavailableReason: 'signed-out',
  apiKeys: noApiKeys,
  modelOverrides: { anthropic: null, openai: null },
  notice: null,
};

export const apiKeyProviderLabels: Record<ApiKeyProvider, string> = { anthropic: 'Anthropic', openai: 'OpenAI' };

export const brainIdForApiKeyProvider: Record<ApiKeyProvider, BrainId> = {
  anthropic: 'anthropic-key',
  openai: 'openai-key',
};

/**
 * The inverse of `brainIdForApiKeyProvider`; change both together. Cloud maps to null because it
 * has no key of the user's.
 */
export const apiKeyProviderForBrain: Record<BrainId, ApiKeyProvider | null> = {
  cloud: null,
  'anthropic-key': 'anthropic',
  'openai-key': 'openai',
};

export interface ApiKeySaveResult {
  isSaved: boolean;
  message: string | null;
}

/**
 * Add a new brain here by hand: an array compiles with an entry missing, unlike the records above.
 */
export const brainOptions: readonly { brainId: BrainId; label: string; description: string }[] = [
  { brainId: 'cloud', label: 'Pavu Cloud', description: 'No keys to manage.' },
  { brainId: 'anthropic-key', label: 'Anthropic key', description: 'Your own Claude API key, billed to you' },
  { brainId: 'openai-key', label: 'OpenAI key', description: 'Your own OpenAI API key, billed to you' },
];
