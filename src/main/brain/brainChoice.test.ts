import { emptyCloudState } from '@common/shell/cloudState';
import { standInApiKeys } from '@dev/cloud/brain/brainRoutes';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { brainUnderTest } from '@dev/testing/underTest/brainUnderTest';
import { setApiKey } from '@main/shell/apiKeyStore';
import { expect, it, vi } from 'vitest';
import { buildModelClient, resolveActiveBrain } from './brainChoice';
import { validateApiKey } from './keyCheck';

it.each([
  [{}, 'openai-key'],
  [{ cloud: emptyCloudState }, 'cloud'],
  [{ preferredBrainId: 'anthropic-key' }, 'cloud'],
  [{ isSignedIn: false }, null],
] as const)('with an OpenAI key stored and %j the brain is %s', (change, activeBrainId) => {
  const choice = resolveActiveBrain({
    isSignedIn: true,
    cloud: { ...emptyCloudState, allowedApiKeyProviders: { anthropic: true, openai: true } },
    preferredBrainId: 'openai-key',
    hasApiKey: (provider) => provider === 'openai',
    ...change,
  });
  expect(choice).toEqual({ activeBrainId, unavailableReason: activeBrainId ? null : 'signed-out' });
});

it('builds an own-key client only with its own key', async () => {
  installFakeDesktop();
  await setApiKey('openai', standInApiKeys.openai);
  expect(buildModelClient('openai-key', emptyCloudState.byokModels)?.label).toBe('OpenAI');
  expect(buildModelClient('anthropic-key', emptyCloudState.byokModels)).toBeNull();
});

it('checks a key by its looks, and then with its vendor', async () => {
  const { cloud } = await brainUnderTest();
  expect(await validateApiKey('openai', 'sk-with a-space-in-the-middle')).toBe("That doesn't look like an API key.");
  expect(await validateApiKey('openai', `${standInApiKeys.openai}…`)).toBe("That doesn't look like an API key.");
  expect(await validateApiKey('anthropic', standInApiKeys.openai)).toBe('Anthropic keys start with sk-ant-.');
  expect(await validateApiKey('anthropic', ` ${standInApiKeys.anthropic}\n`)).toBeNull();
  expect(await validateApiKey('openai', standInApiKeys.openai)).toBeNull();
  expect(await validateApiKey('openai', `${standInApiKeys.openai}x`)).toMatch(/^That key was rejected/);
  await cloud.close();
  expect(await validateApiKey('openai', standInApiKeys.openai)).toMatch(/^Couldn't reach the provider/);
});

it.each([
  [429, null],
  [500, 'OpenAI answered with an error (500). Try again in a moment.'],
])('a key answered with %i gives %j', async (status, message) => {
  vi.stubGlobal('fetch', async () => new Response('', { status }));
  expect(await validateApiKey('openai', standInApiKeys.openai)).toBe(message);
});
