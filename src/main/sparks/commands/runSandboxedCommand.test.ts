/*
 * Checks how a command is launched, captured and stopped on three platforms. Under bubblewrap the
 * commands really run, and the assertions look at the result that comes back. For macOS the launch
 * arguments and the written profile are inspected without running anything, and for Windows a
 * plain Node process takes PowerShell's place. Each test installs its fake desktop first, because
 * the launcher reads the operating system and the process functions from it.
 */
import { spawn } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { eventually } from '@dev/testing/eventually';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { lacks } from '@dev/testing/machineNeeds';
import { temporaryFolder } from '@dev/testing/temporaryFolder';
import { userDataPath } from '@main/shell/userData';
import { beforeEach, describe, expect, test } from 'vitest';
import { launchSpec } from './launchSpec';
import { runSandboxedCommand } from './runSandboxedCommand';

/**
 * The options are spread last, so a test's own signal replaces the default one, which nothing can
 * abort.
 */
function run(command: string, options: { timeoutSeconds?: number; signal?: AbortSignal } = {}) {
  return runSandboxedCommand({
    command,
    workspacePath: temporaryFolder(),
    signal: new AbortController().signal,
    ...options,
  });
}

describe('under bubblewrap', () => {
  beforeEach(({ skip }) => skip(...lacks('bubblewrap')));

  test('gives the exit code and both outputs, with the middle of a long one cut', async () => {
    installFakeDesktop();
    expect(await run('echo héllo >&2; exit 2')).toMatchObject({ exitCode: 2, output: 'héllo', isTimedOut: false });
    // 20,000 characters are 4,000 over the limit of 16,000, so 8,000 stay at either end.
    const { output } = await run("head -c 20000 /dev/zero | tr '\\0' x");
    expect(output).toBe(`${'x'.repeat(8000)}\n… (4000 characters cut) …\n${'x'.repeat(8000)}`);
  });

  test('endless output stops the command', async () => {
    installFakeDesktop();
    // `yes` never ends by itself: passing 4,000,000 captured bytes kills it, hence the null exit
    // code. The notice is appended before the middle is cut, so it survives in the kept tail.
    const { exitCode, output } = await run('yes');
    expect(exitCode).toBeNull();
    expect(output).toMatch(/^[^(]*\(\d+ characters cut\)[^(]*\(output limit reached, command stopped\)$/);
  });

  test('nothing starts for a spark that is stopped already, or without the sandbox', async () => {
    const { processes } = installFakeDesktop();
    await run('true', { signal: AbortSignal.abort() });
    expect(processes.spawn).not.toHaveBeenCalled();

    // A missing file makes spawn emit ENOENT, for which the launch's own hint replaces the
    // system's message.
    processes.spawn.mockImplementation((file, args, options) => spawn(`${file}-missing`, args, options));
    expect(await run('true')).toMatchObject({
      exitCode: null,
      output: expect.stringContaining('need the bubblewrap sandbox'),
    });
    expect(processes.spawn).toHaveBeenCalledOnce();
  });
});

test('on macOS the launcher gets a profile that denies the secrets and, last, allows the workspace', async ({
  skip,
}) => {
  skip(...lacks('posixPaths'));
  const home = installFakeDesktop({ os: 'darwin' }).app.folder('home');
  const profilePath = userDataPath('agents', 'command-sandbox.sb');
  // This call also writes the profile that is read below, so it has to come first.
  expect(await launchSpec('ls "a"', '/w s')).toEqual({
    file: '/usr/bin/sandbox-exec',
    args: ['-f', profilePath, '-D', 'WORKSPACE=/w s', '/bin/zsh', '-lc', 'ls "a"'],
  });

  const profile = readFileSync(profilePath, 'utf8');
  expect(profile).toMatch(
    /^\(version 1\)\n\(allow default\)\n\n\(deny file-read\* file-write\*\n.*\(param "WORKSPACE"\)\)\)\n$/s,
  );
  for (const path of [`${home}/.ssh`, `${home}/Library/Group Containers`, `${home}/.pavu`, userDataPath()]) {
    expect(profile).toContain(`(subpath "${path}")`);
  }
  expect(profile).toContain(`(deny file-write-unlink (literal "${home}/.config"))`);
  // Each pattern stands in the profile as a quoted string, so JSON.parse undoes its escapes before
  // the RegExp is built.
  const patterns = [...profile.matchAll(/\(regex (".*")\)/g)].map(([, source = '']) => new RegExp(JSON.parse(source)));
  const isDenied = (path: string) => patterns.some((pattern) => pattern.test(path));
  const folders = ['Pavu/agents', 'Pavu-work', 'Pavu-work/memory.db', 'Pavucontrol'];
  expect(folders.map((name) => isDenied(userDataPath('..', name)))).toEqual([true, true, true, false]);
  // A .env directly in the home folder stays readable, as does .envrc, whose name merely begins
  // alike.
  const names = ['app/.env', 'app/.env.local', '.env', 'app/.envrc'];
  expect(names.map((name) => isDenied(`${home}/${name}`))).toEqual([true, true, false, false]);
});

test('on Windows the command travels encoded, its output is asked for as UTF-8 text, and a stop ends its tree through taskkill', async () => {
  const { processes } = installFakeDesktop({ os: 'win32' });
  const child = spawn(process.execPath, ['-e', 'setTimeout(() => {}, 20000)']);
  processes.spawn.mockReturnValue(child);
  // With taskkill failing, only the fallback, killing the child alone, can end it.
  processes.run.mockRejectedValue(new Error('no taskkill here'));
  const stop = new AbortController();

  const result = run('echo "é"', { signal: stop.signal });
  // Launching is asynchronous: an abort before the spawn would return early, and no process would
  // have been started or stopped.
  await eventually(() => expect(processes.spawn).toHaveBeenCalled());
  stop.abort();
  expect(await result).toMatchObject({ exitCode: null, isTimedOut: false });

  const [file, args = []] = processes.spawn.mock.calls[0] ?? [];
  expect([file, args.at(-2)]).toEqual([expect.stringMatching(/\\powershell\.exe$/), '-Command']);
  const runner = args.at(-1) ?? '';
  // Excluding double quotes and line breaks here proves that the command's own quotes appear only
  // inside the Base64.
  expect(runner).toMatch(/^\$ProgressPreference = 'SilentlyContinue'; [^"\n]*::OutputEncoding = \[Text\.UTF8[^"\n]*$/);
  const [, encoded = ''] = runner.match(/FromBase64String\('(.*?)'\)/) ?? [];
  expect(Buffer.from(encoded, 'base64').toString('utf16le')).toMatch(/^echo "é"\n/);
  expect(processes.run).toHaveBeenCalledWith('taskkill', ['/PID', String(child.pid), '/T', '/F'], expect.anything());
});
