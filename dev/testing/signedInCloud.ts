import { accountService } from '@main/shell/cloud/accountService';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';
import { onTestFinished, vi } from 'vitest';
import { approveSignIn } from '../cloud/signIn/approveSignIn';
import { type StandInCloud, type StandInCloudOptions, startStandInCloud } from '../cloud/standInCloud';
import { type FakeDesktop, installFakeDesktop } from './fakes/fakeDesktop';

interface TestCloudOptions extends StandInCloudOptions {
  /** The installed desktop; a new one is installed when none is given. */
  fake?: FakeDesktop;
}

export type TestCloud = StandInCloud & { fake: FakeDesktop };

/** A stand-in cloud for the running test, at which the app points. Nobody is signed in yet. */
export async function testCloud({
  fake = installFakeDesktop(),
  ...options
}: TestCloudOptions = {}): Promise<TestCloud> {
  // `fetch` waits for a timer before it uses a connection again, and under fake timers would wait for ever.
  const cloud = await startStandInCloud({ keepsConnections: false, ...options });
  vi.stubEnv('PAVU_API_BASE_URL', cloud.apiBaseURL);
  vi.stubEnv('PAVU_WEB_BASE_URL', cloud.webBaseURL);
  onTestFinished(async () => {
    accountService.removeAllListeners().signOut();
    remoteConfigService.removeAllListeners().reset();
    await cloud.close();
  });
  return { ...cloud, fake };
}

/** Takes the account through the real sign-in, with a person in the browser who agrees. */
export async function signIn({ fake, user }: TestCloud, userId = user.id, account = accountService): Promise<void> {
  fake.links.openExternal.mockImplementationOnce((url) => approveSignIn(url, userId));
  await account.signIn();
  fake.links.openExternal.mockClear();
}

/** What most tests want: a fake desktop, a stand-in cloud, and `accountService` signed in to it. */
export async function signedInCloud(options?: TestCloudOptions): Promise<TestCloud> {
  const cloud = await testCloud(options);
  await signIn(cloud);
  return cloud;
}
