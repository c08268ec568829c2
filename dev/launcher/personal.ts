/*
 * Builds and runs Pavu on the user's own profile, in Electron when its program can be had and in
 * the browser form otherwise. Either runner waits for the app to exit, starts it again on the
 * relaunch code, and passes on any other code. The cloud stays open around all these restarts.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { homedir } from 'node:os';
import { join } from 'node:path';
import { readBrowserSettings } from '@platform/browser/settings';
import { relaunchExitCode } from '@platform/node/relaunchExitCode';
import { buildApp } from '../../config/buildApp';
import { projectPath } from '../../config/layerAliases';
import { AppProcess } from '../harness/appProcess';
import { cloudVariables } from '../harness/startPavu';
import { electronProgram } from './electronProgram';
import { chooseOwnKeyIfNew, dataFolderFor } from './standInProfile';
import { stopSignal, withCloud } from './surroundings';
import { welcomeText } from './welcome';

async function runElectron(program: string, env: NodeJS.ProcessEnv): Promise<number> {
  // Chromium refuses to run its sandbox as root, and some editors' terminals tell Electron to act as plain Node.
  const flags = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  const child = spawn(program, [projectPath(''), ...flags], {
    env: { ...env, ELECTRON_RUN_AS_NODE: undefined },
    stdio: 'inherit',
  });
  void stopSignal().then(() => child.kill());
  // A program that can't be started emits an error instead, which makes once reject. One killed by
  // a signal has a null code, which becomes 1 below.
  const [code] = await once(child, 'exit');
  return code === relaunchExitCode ? runElectron(program, env) : (code ?? 1);
}

async function runInBrowser(env: NodeJS.ProcessEnv): Promise<number> {
  const app = new AppProcess({ desktop: { ...readBrowserSettings(), isHeadless: false }, env, isEchoed: true });
  void stopSignal().then(() => app.quit());
  const code = await app.exited;
  return code === relaunchExitCode ? runInBrowser(env) : (code ?? 1);
}

/** Pavu as a person uses it, on their own profile. */
export async function runPersonal(prefersBrowser: boolean): Promise<number> {
  const program = prefersBrowser ? null : electronProgram();
  const form = program ? 'electron' : 'browser';
  await buildApp(form);

  const folder = join(homedir(), '.pavu', 'stand-in-cloud', process.env.PAVU_PROFILE || 'default');
  return withCloud({ way: 'personal', folder }, (cloud) => {
    if (cloud) chooseOwnKeyIfNew(dataFolderFor(form));
    console.log(`\n${welcomeText(form, process.env.PAVU_API_BASE_URL)}\n`);
    // The cloud's variables are spread last and so win over those of the same name in the user's
    // environment.
    const env = { ...process.env, ...(cloud && cloudVariables(cloud)) };
    return program ? runElectron(program, env) : runInBrowser(env);
  });
}
