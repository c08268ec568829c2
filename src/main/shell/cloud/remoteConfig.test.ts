/*
 * Follows the configuration from the fetch through the cache file to the cloud state built from
 * it. The first group works on the shared `remoteConfigService` against a test cloud, and tells
 * users apart by id. The second group needs no cloud: it calls the schema and
 * `cloudStateFromConfig` directly.
 */
import { existsSync, writeFileSync } from 'node:fs';
import { emptyCloudState } from '@common/shell/cloudState';
import { signedInCloud, signIn } from '@dev/testing/signedInCloud';
import { describe, expect, it } from 'vitest';
import { userDataPath } from '../userData';
import { accountService } from './accountService';
import { cloudStateFromConfig } from './cloudStateFromConfig';
import { desktopConfigSchema } from './desktopConfigSchema';
import { RemoteConfigService, remoteConfigService } from './remoteConfigService';

const configRoute = 'GET /desktop/config';
const cachePath = () => userDataPath('desktop-config.json');

/**
 * A new service holds nothing, so whatever it has after `loadCached` can only come from the file.
 */
function cachedFor(userId: string) {
  const service = new RemoteConfigService();
  service.loadCached(userId);
  return service.config;
}

describe('the remote configuration', () => {
  it('is fetched once for all callers, survives a failure, and is cached for its own user only', async () => {
    const cloud = await signedInCloud();
    cloud.configure({ announcement: 'hello' });
    await Promise.all([1, 2, 3].map(() => remoteConfigService.refresh()));
    expect(cloud.traffic.received(configRoute)).toHaveLength(1);

    cloud.traffic.fail(configRoute, 500);
    await remoteConfigService.refresh();
    expect(remoteConfigService.config?.announcement).toBe('hello');
    // The same file is read twice. It gives nothing for `u_other`, because the id stored in it is
    // another one.
    expect([cachedFor(cloud.user.id)?.announcement, cachedFor('u_other')]).toEqual(['hello', null]);

    remoteConfigService.reset();
    expect([remoteConfigService.config, existsSync(cachePath())]).toEqual([null, false]);
    // The reset has removed the file, so a cut-off one is written in its place. Reading it must
    // end in null and not in an error.
    writeFileSync(cachePath(), '{"userId":');
    expect(cachedFor(cloud.user.id)).toBeNull();
  });

  it("gives the next user their own while the last user's is still on its way", async () => {
    const cloud = await signedInCloud();
    const other = cloud.accounts.addUser('Sam');
    cloud.configure({ announcement: 'for sam' }, other);
    const released = Promise.withResolvers<void>();
    // Only the first request is held back, so the second user's own fetch can pass it and finish
    // earlier.
    cloud.traffic.intercept(configRoute, (_, proceed) => released.promise.then(proceed), { times: 1 });
    const late = remoteConfigService.refresh();
    await cloud.traffic.waitForRequest(configRoute);

    accountService.signOut();
    remoteConfigService.reset();
    await signIn(cloud, other.id);
    await remoteConfigService.refresh();
    // The late answer is let go last on purpose. If it still counted, it would now replace what
    // the second user has.
    released.resolve();
    await late;
    expect(remoteConfigService.config?.announcement).toBe('for sam');
  });
});

describe('the cloud state', () => {
  it('fills what is absent, blank or of the wrong type with defaults', () => {
    const config = desktopConfigSchema.parse({
      featureFlags: { dreaming: false, computerUse: null },
      agents: 'none',
      integrations: { available: ['fax', 'gmail'] },
      meetings: { enabled: true, isConfigured: false },
      byok: { anthropicModel: '', allowOpenAI: true },
      announcement: '   ',
    });
    // `false` is a given value and survives, while the null flag and the text in place of `agents`
    // fall back to defaults. `fax` is no known integration, meetings need both of their flags, and
    // an empty model name or a blank announcement counts as absent.
    expect(cloudStateFromConfig(config, '1.0.0')).toEqual({
      ...emptyCloudState,
      hasConfig: true,
      featureFlags: { ...emptyCloudState.featureFlags, dreaming: false },
      availableIntegrationIds: ['gmail'],
      allowedApiKeyProviders: { anthropic: false, openai: true },
    });
  });

  // 10 is above 9 because parts compare as numbers and not as text. The missing third part of 2.0
  // and the `x` of 1.x both count as 0.
  it.each([
    ['1.9.9', '2.0.0', true],
    ['2.0', '2.0.0', false],
    ['1.10.0', '1.9.3', false],
    ['1.2.3', '1.2.3-beta.1', true],
    ['1.x', '1.0', false],
  ])('version %s under a minimum of %s must update: %s', (appVersion, minimumAppVersion, isUpdateRequired) => {
    expect(cloudStateFromConfig({ minimumAppVersion }, appVersion)).toMatchObject({ isUpdateRequired });
  });
});
