import { execFileSync } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { eventually } from '@dev/testing/eventually';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { lacks } from '@dev/testing/machineNeeds';
import { sparkToolContext } from '@dev/testing/samples/sparkToolContext';
import { loadDotEnvFileIfPresent } from '@main/shell/dotEnv';
import { userDataPath } from '@main/shell/userData';
import { desktop } from '@platform/desktop';
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { runAgentTool } from './tools/agentTools';
import { previewOf } from './voice/resultFiles';
import { previewArtifact } from './workspace/previewArtifact';

const secret = 'hunter2-hunter2';
const secretFiles = [
  '.ssh/id_rsa',
  '.config/gh/hosts.yml',
  '.netrc',
  'code/app/.env',
  'code/app/.env.local',
  '.mozilla/logins.json',
  '.pavu/stand-in-cloud/default/memory.json',
];

/** A home folder with secrets in it, and a spark whose workspace has links to them. */
function furnishedHome(signal = new AbortController().signal) {
  const home = installFakeDesktop().app.folder('home');
  vi.stubEnv('HOME', home);
  const profileFiles = ['Pavu', 'Pavu-work'].map((profile) => userDataPath('..', profile, 'account.json'));
  for (const path of [...secretFiles.map((name) => join(home, name)), ...profileFiles]) {
    mkdirSync(dirname(path), { recursive: true });
    writeFileSync(path, secret);
  }
  writeFileSync(join(home, 'notes.txt'), 'my notes');
  const context = sparkToolContext({ signal });
  const { workspacePath } = context;
  const [lacksLinks] = lacks('links');
  if (!lacksLinks) {
    symlinkSync(join(home, '.ssh'), join(workspacePath, 'folder-link'));
    symlinkSync(join(home, '.netrc'), join(workspacePath, 'file-link.csv'));
    symlinkSync(join(home, 'planted.csv'), join(workspacePath, 'dangling.csv'));
    symlinkSync(join(home, 'planted'), join(workspacePath, 'dangling-folder'));
  }
  return {
    home,
    workspacePath,
    useTool: (name: string, input: object) => runAgentTool(context, name, input),
    run: (command: string, more: object = {}) => runAgentTool(context, 'run_command', { command, ...more }),
  };
}

function filesOutside(home: string): string[] {
  return readdirSync(home, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile() && !entry.parentPath.includes('Agents'))
    .map((entry) => `${entry.name}: ${readFileSync(join(entry.parentPath, entry.name), 'utf8')}`);
}

describe('the file tools', () => {
  test.for<[string, string]>([
    ['../x.csv', 'is outside'],
    ['a/../../x.csv', 'is outside'],
    ['/etc/hosts.csv', 'is outside'],
    ['~/.ssh/x.csv', 'is outside'],
    [' ~notes.csv', 'is outside'],
    ['WORKSPACE 2/x.csv', 'is outside'],
    ['WORKSPACE/../x.csv', 'is outside'],
    ['folder-link/x.csv', 'leads outside'],
    ['folder-link/new/x.csv', 'leads outside'],
    ['file-link.csv', 'leads outside'],
    ['dangling.csv', 'leads outside'],
    ['dangling-folder/x.csv', 'leads outside'],
    ['a\0.csv', 'null bytes'],
  ])('refuse %j', async ([template, problem], { skip }) => {
    if (problem === 'leads outside') skip(...lacks('links'));
    const { home, workspacePath, useTool } = furnishedHome();
    const before = filesOutside(home);
    const input = { path: template.replace('WORKSPACE', workspacePath), content: 'x', headers: ['x'], rows: [] };
    for (const name of ['write_file', 'append_file', 'write_csv', 'read_file', 'list_files']) {
      expect(await useTool(name, input), name).toMatchObject({ isError: true, text: expect.stringContaining(problem) });
    }
    expect(filesOutside(home)).toEqual(before);
  });

  test('do not hang on a named pipe', async ({ skip }) => {
    skip(...lacks('namedPipes'));
    const { workspacePath, useTool } = furnishedHome();
    execFileSync('mkfifo', [join(workspacePath, 'pipe')]);
    expect(await useTool('read_file', { path: 'pipe' })).toMatchObject({ isError: true });
    expect(await useTool('write_file', { path: 'pipe', content: 'x' })).toMatchObject({ isError: true });
  });

  test('and commands refuse a workspace that was swapped for a link to the keys', async ({ skip }) => {
    skip(...lacks('links'));
    const { home, workspacePath, useTool, run } = furnishedHome();
    rmSync(workspacePath, { recursive: true });
    symlinkSync(join(home, '.ssh'), workspacePath);
    for (const result of [await useTool('read_file', { path: 'id_rsa' }), await run('cat id_rsa')]) {
      expect(result).toMatchObject({ isError: true, text: "This spark's workspace was replaced by a link." });
    }
  });
});

test("a spark's recorded file is not read through a link that was put on its path later", async ({ skip }) => {
  skip(...lacks('links'));
  const { workspacePath, useTool } = furnishedHome();
  await useTool('write_file', { path: 'data/account.json', content: '{}' });
  const recorded = join(workspacePath, 'data', 'account.json');
  expect(await previewOf(recorded)).toBe('{}');

  rmSync(dirname(recorded), { recursive: true });
  symlinkSync(userDataPath(), dirname(recorded));
  expect(await previewOf(recorded)).toBeNull();
  await expect(previewArtifact(recorded)).rejects.toThrow('replaced by a link');
});

describe('real commands', () => {
  beforeEach(({ skip }) => skip(...lacks('bubblewrap')));

  test("work on the user's ordinary files, and on a .env file of their own", async () => {
    const { home, run } = furnishedHome();
    const { text } = await run('echo mine > .env; cat .env ~/notes.txt; echo made > ~/made.txt');
    expect(text).toMatch(/^Exit code 0 .*\nmine\nmy notes$/);
    expect(existsSync(join(home, 'made.txt'))).toBe(true);
  });

  test.each([
    ...secretFiles.map((name) => `cat ~/${name}`),
    'cat USERDATA/account.json',
    'cat USERDATA-work/account.json',
    'ls ~/.ssh',
    'cat folder-link/id_rsa',
    'cat file-link.csv',
    'ln ~/.netrc hard && cat hard',
    'cp -r ~/.ssh copy && cat copy/id_rsa',
    'umount ~/.ssh; cat ~/.ssh/id_rsa',
    'unshare -rm sh -c "umount ~/.ssh; cat ~/.ssh/id_rsa"',
    'cat /proc/*/root$HOME/.ssh/id_rsa',
    'echo key >> ~/.ssh/authorized_keys',
    'echo x > ~/code/app/.env',
  ])('cannot: %s', async (template) => {
    const { home, run } = furnishedHome();
    const before = filesOutside(home);
    const result = await run(template.replace('USERDATA', userDataPath()));
    expect(result.text).toMatch(/^Exit code [1-9]/);
    expect(result.text).not.toMatch(new RegExp(`${secret}|bwrap:`));
    expect(filesOutside(home).sort()).toEqual(before.sort());
  });

  test('of a named profile cannot read the first one', async () => {
    const { run } = furnishedHome();
    const firstProfile = userDataPath();
    desktop().app.setUserDataFolder(`${firstProfile}-work`);
    expect((await run(`cat ${firstProfile}/account.json`)).text).toMatch(/^Exit code 1/);
  });

  test('cannot move a secret out from under its cover and read it with the next command', async () => {
    const { run } = furnishedHome();
    await run('mv ~/.config ~/moved');
    expect((await run('cat ~/moved/gh/hosts.yml')).text).not.toContain(secret);
  });

  test("inherit neither Pavu's keys nor what it loaded from a .env file", async () => {
    const { home, workspacePath, run } = furnishedHome();
    for (const name of ['OPENAI_API_KEY', 'POSTHOG_API_KEY', 'PAVU_TEST_PORT']) vi.stubEnv(name, secret);
    vi.stubEnv('FROM_DOT_ENV', undefined);
    vi.stubEnv('USERS_OWN', 'kept');
    writeFileSync(join(home, '.env'), `FROM_DOT_ENV=${secret}\nUSERS_OWN=ignored`);
    loadDotEnvFileIfPresent(home);

    const { text } = await run(
      `cat /proc/*/environ | grep -ac ${secret.slice(1)}; echo $USERS_OWN $PAVU_SPARK_WORKSPACE`,
    );
    expect(text.split('\n').slice(-2)).toEqual(['0', `kept ${workspacePath}`]);
  });

  test("on the ask list do not run on the brain's word alone", async () => {
    const { home, run } = furnishedHome();
    const result = await run('rm ~/notes.txt', { user_confirmed: true });
    expect(result).toMatchObject({ isError: true, stepTitle: 'Needs your yes: deletes files' });
    expect(existsSync(join(home, 'notes.txt'))).toBe(true);
  });

  test('do not delete unasked through a link that leaves the workspace, but do beside it', async () => {
    const { home, run } = furnishedHome();
    await run('mkdir -p in/out && ln -s ~ "in/my home" && ln -s out in/near && touch in/out/{a,b}.tmp');
    for (const command of ['rm ./in/my\\ home/notes.txt', 'cd in; rm ./*/notes.txt', 'find -L ./in -delete']) {
      expect(await run(command), command).toMatchObject({ stepTitle: 'Needs your yes: deletes files' });
    }
    expect(existsSync(join(home, 'notes.txt'))).toBe(true);
    expect(await run('rm ./in/near/a.tmp ./in/out/b*')).toMatchObject({ exitCode: 0 });
  });

  test.each(['a stop', 'the time limit'])('leave no process behind after %s', async (ending) => {
    const stop = new AbortController();
    const { run } = furnishedHome(stop.signal);
    const sleep = `sleep 40.${randomInt(1e9)}`;
    const sleepers = () =>
      execFileSync('ps', ['-eo', 'args'], { encoding: 'utf8' })
        .split('\n')
        .filter((line) => line === sleep);

    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
    onTestFinished(() => void vi.useRealTimers());

    const result = run(`${sleep} & setsid nohup ${sleep} & (trap '' TERM HUP; ${sleep})`, { timeout_seconds: 30 });
    await eventually(() => expect(sleepers()).toHaveLength(3));
    if (ending === 'a stop') stop.abort();
    else vi.advanceTimersByTime(30_000);

    expect((await result).text).toMatch(
      ending === 'a stop' ? /^Exit code unknown/ : /^Timed out after \d+ s and was stopped\./,
    );
    await eventually(() => expect(sleepers()).toEqual([]));
  });
});
