import { type AgentPermissions, defaultAgentPermissions } from '@common/sparks/agentSettings';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { expect, test } from 'vitest';
import { buildAgentSystemText } from './systemText';

function systemText(isWebAvailable: boolean, changes: Partial<AgentPermissions> = {}, connectedApps: string[] = []) {
  const permissions = { ...defaultAgentPermissions, ...changes };
  return buildAgentSystemText({
    workspacePath: '/w',
    permissions,
    isWebAvailable,
    maxRuntimeMinutes: 30,
    connectedApps,
  });
}

test('the addenda stand between the base and the environment, each only where it is true', () => {
  installFakeDesktop({ os: 'darwin' });
  expect(systemText(true)).toMatch(/repeat secrets\.\n\nyour workspace: \/w\nthe user's computer: a mac,/);
  expect(systemText(false, { web: false })).not.toContain('no web research');

  installFakeDesktop({ os: 'win32' });
  expect(systemText(false)).toMatch(
    /secrets\.\n\nthis computer is a windows pc.*\n\n.*no web research.*\n\nyour workspace/,
  );
});

test('the environment follows the permissions and the connected apps', () => {
  installFakeDesktop();
  const gmail = ['Gmail (2 accounts: a, b)'];
  expect(systemText(true, { commands: false })).toMatch(
    /not allowed: commands, saving to memory, outward.*\nno apps are connected/,
  );
  expect(systemText(true, {}, gmail)).toMatch(/you may use: web search.*Gmail.*\n.*\nan app with several accounts/);
  expect(systemText(true, { integrations: false }, gmail)).not.toMatch(/Gmail|several accounts|no apps are/);
});
