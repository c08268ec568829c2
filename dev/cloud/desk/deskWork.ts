/*
 * Runs a scripted task on the make-believe desk and gives the script its steps. `run` registers a
 * stopper, wakes the computer, awaits the script and passes its report to `endTask`. Steps change
 * the shared desk and then sleep for `stepMs` under one signal, so a stop rejects the pending
 * await and unwinds the script back to `run`.
 */
import type { DeskApproval } from '@common/desk/deskApproval';
import type { DeskComputer } from '@common/desk/deskState';
import type { DeskTask } from '@common/desk/deskTask';
import { sleep } from '@main/shell/timing';
import { shortId } from '../frame/shortId';
import { type CloudDesk, changeComputer, type Decision, endTask } from './cloudDesk';
import { keepFile } from './sampleDesk';
import type { WebPage } from './webPage';

/** Does a task and gives its report. */
export type TaskScript = (work: DeskWork) => Promise<string>;

/** The steps that a script is made of. Each takes its time, and fails once the task has been stopped. */
export class DeskWork {
  private constructor(
    private readonly desk: CloudDesk,
    readonly task: DeskTask,
    private readonly signal: AbortSignal,
  ) {}

  static async run(desk: CloudDesk, task: DeskTask, script: TaskScript, closing: AbortSignal): Promise<void> {
    const stopper = new AbortController();
    desk.running.set(task.id, stopper);
    // Either signal ends the work: the task's own stopper, found through `desk.running`, or the
    // caller's `closing`.
    const work = new DeskWork(desk, task, AbortSignal.any([stopper.signal, closing]));
    try {
      await work.wake();
      endTask(desk, task, 'done', await script(work));
    } catch (error) {
      // After an abort, whatever the script threw is dropped and no report is filed; without one,
      // the error goes on to the caller.
      if (!work.signal.aborted) throw error;
    }
  }

  show(screenMode: DeskComputer['screenMode'], activity: string, terminal: string[]): Promise<void> {
    changeComputer(this.desk, { screenMode, activity, terminal });
    return this.pause();
  }

  browse(activity: string, page: WebPage): Promise<void> {
    this.desk.page = page;
    changeComputer(this.desk, { screenUrl: page.url, screenAt: new Date().toISOString() });
    return this.show('browser', activity, []);
  }

  async writeFile(name: string, mime: string, lines: string[]): Promise<void> {
    const made = {
      id: shortId('df'),
      name,
      mime,
      content: `${lines.join('\n')}\n`,
      createdAt: new Date().toISOString(),
    };
    // The content is stored before the pause, but the task lists the file only after it, so a stop
    // in between leaves the file out of the task.
    const file = keepFile(this.desk.contents, made);
    await this.show('editor', `Writing ${name}`, [file.path, ...lines]);
    this.task.files.push(file);
  }

  async ask(approval: Omit<DeskApproval, 'id' | 'taskId' | 'hasScreenshot'>): Promise<Decision> {
    const { desk, task, signal } = this;
    const { promise, resolve, reject } = Promise.withResolvers<Decision>();
    // An abort has to reject here because this step waits on a person, not on `sleep`. Once the
    // decision has settled the promise, a later abort changes nothing in it.
    signal.addEventListener('abort', () => reject(signal.reason));
    const { page } = desk;
    desk.approvals.push({
      ...approval,
      id: shortId('da'),
      taskId: task.id,
      hasScreenshot: !!page,
      page,
      settle: resolve,
    });
    task.status = 'needs_you';
    const decision = await promise;
    task.status = 'working';
    return decision;
  }

  async needSignIn(domain: string): Promise<void> {
    // Looks again after each pause until the site is there. A site that is being forgotten counts
    // as signed out, and one already signed in costs no pause.
    while (!this.desk.sites.some((site) => site.domain === domain && !site.isForgetting)) {
      Object.assign(this.task, { status: 'needs_you', signInSite: domain });
      changeComputer(this.desk, { activity: `Waiting to be signed in to ${domain}` });
      await this.pause();
    }
    Object.assign(this.task, { status: 'working', signInSite: undefined });
  }

  private async wake(): Promise<void> {
    const { computer } = this.desk;
    if (!computer?.isOnline) changeComputer(this.desk, { status: computer ? 'waking' : 'provisioning' });
    // `finally` marks the computer awake even if the task is stopped while waiting; otherwise it
    // would stay at "waking" or "provisioning".
    await this.pause().finally(() => changeComputer(this.desk, { status: 'awake', isOnline: true }));
    this.task.status = 'working';
  }

  private pause(): Promise<void> {
    return sleep(this.desk.stepMs, this.signal);
  }
}
