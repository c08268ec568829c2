import { resolve } from 'node:path';
import { minuteMs } from '@common/durations';
import { readBrowserSettings } from '@platform/browser/settings';
import { relaunchExitCode } from '@platform/node/relaunchExitCode';
import { buildApp } from '../../config/buildApp';
import type { RunningPavu } from '../harness/runningPavu';
import { runPavu } from '../harness/startPavu';
import { hasDisplay, stopSignal, withCloud } from './surroundings';

const answerLimitMs = 3 * minuteMs;
const interruptedExitCode = 130;

/** The demo is always the browser form: its answers are about the sample app, and it must not act on a real screen. */
async function withDemo(isEchoed: boolean, work: (pavu: RunningPavu) => Promise<number>): Promise<number> {
  await buildApp('browser');
  return withCloud({ way: 'demo' }, (cloud) => {
    const env = { ...process.env, PAVU_PROFILE: '' };
    const desktop = { ...readBrowserSettings(), isHeadless: !hasDisplay() };
    return runPavu(cloud, { signIn: 'website', env, desktop, isEchoed }, work);
  });
}

export function runDemo(): Promise<number> {
  const stopped = stopSignal();
  return withDemo(true, async (pavu) => {
    console.log(`The demo is running; its automation port is ${pavu.automation.port}. Control+C ends it.`);
    for (;;) {
      const end = await Promise.race([stopped, pavu.process.exited]);
      if (end !== relaunchExitCode) return end === 'stopped' ? 0 : (end ?? 1);
      await pavu.restart();
    }
  });
}

export function askOnce(question: string, picturePath?: string): Promise<number> {
  const interrupted = stopSignal().then(() => interruptedExitCode);
  return withDemo(false, (pavu) => Promise.race([interrupted, answer(pavu, question, picturePath)]));
}

async function answer(pavu: RunningPavu, question: string, picturePath?: string): Promise<number> {
  const { outcome, failure, pavuText } = await pavu.ask(question, answerLimitMs);
  console.log(pavuText);
  if (picturePath) {
    await pavu.waitForState(({ voiceState }) => voiceState === 'idle', answerLimitMs);
    const path = resolve(process.env.INIT_CWD ?? '', picturePath);
    await pavu.picture(path);
    console.error(`The picture is in ${path}`);
  }
  if (outcome !== 'failed') return 0;
  console.error(`The turn failed: ${failure}`);
  return 1;
}
