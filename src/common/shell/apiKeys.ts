export const apiKeyProviders = ['anthropic', 'openai'] as const;
export type ApiKeyProvider = (typeof apiKeyProviders)[number];

/** All that a page may know of one of the user's own keys. */
export interface ApiKeyStatus {
  isSet: boolean;
  lastFour: string | null;
}

export type ApiKeyStatuses = Record<ApiKeyProvider, ApiKeyStatus>;

export const noApiKeys: ApiKeyStatuses = {
  anthropic: { isSet: false, lastFour: null },
  openai: { isSet: false, lastFour: null },
};

/** What every key of a provider begins with. */
export const apiKeyPrefixes: Record<ApiKeyProvider, string> = { anthropic: 'sk-ant-', openai: 'sk-' };
