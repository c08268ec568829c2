/*
 * Runs Pavu against a demo cloud, either until it is stopped or for a single question. Both ways
 * go through withDemo, which builds the app, opens the cloud and starts Pavu signed in, and both
 * give an exit code. askOnce speaks the question, polls for the turn that it starts, prints the
 * answer and can save a picture afterwards.
 */
import { resolve } from 'node:path';
import { minuteMs, secondMs } from '@common/durations';
import { readBrowserSettings } from '@platform/browser/settings';
import { relaunchExitCode } from '@platform/node/relaunchExitCode';
import { buildApp } from '../../config/buildApp';
import type { ReportedTurn } from '../harness/automationPort';
import type { RunningPavu } from '../harness/runningPavu';
import { runPavu } from '../harness/startPavu';
import { waitFor } from '../harness/waitFor';
import { hasDisplay, stopSignal, withCloud } from './surroundings';

const answerLimitMs = 3 * minuteMs;
/** Pavu is never at rest for so long with a turn still to come. */
const restMs = 5 * secondMs;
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
    console.log(`The demo is running, and Control+C ends it. It can't understand speech, so give it words as text:
  curl http://127.0.0.1:${pavu.automation.port}/heard -d '{"text": "explain this email"}'`);
    for (;;) {
      const end = await Promise.race([stopped, pavu.process.exited]);
      // Control+C counts as success, and an app that ends without a code gives 1. Only the
      // relaunch code goes on to the restart, after which the next round reads pavu.process
      // afresh.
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
  await pavu.hear(question);
  const turn = await firstTurn(pavu);
  if (turn) console.log(turn.pavuText);
  else console.error('Pavu took these words without asking its brain.');
  if (picturePath) {
    await pavu.waitForState(({ voiceState }) => voiceState === 'idle', answerLimitMs);
    // npm runs scripts in the package's folder and puts the folder that the user called it from in
    // INIT_CWD, so a relative path lands where they expect it.
    const path = resolve(process.env.INIT_CWD ?? '', picturePath);
    await pavu.picture(path);
    console.error(`The picture is in ${path}`);
  }
  // Words that started no turn count as success too.
  if (turn?.outcome !== 'failed') return 0;
  console.error(`The turn failed: ${turn.failure}`);
  return 1;
}

/** Null after words such as "stop", which start none. */
async function firstTurn(pavu: RunningPavu): Promise<ReportedTurn | null> {
  let busyAt = Date.now();
  const ending = async () => {
    const askedAt = Date.now();
    // The state is read before the turns, so a turn that ends between the two requests is still
    // found.
    if ((await pavu.state()).voiceState !== 'idle') busyAt = Date.now();
    const [turn = null] = await pavu.automation.turns();
    // The wrapping object makes a null turn truthy, which ends the wait. If Pavu was last seen
    // busy at 10 s, a poll begun at 14 s goes on waiting, and one begun at 15.1 s gives up on a
    // turn.
    return (turn !== null || askedAt - busyAt > restMs) && { turn };
  };
  return (await waitFor('the turn to end', ending, answerLimitMs)).turn;
}
