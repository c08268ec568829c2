import { type ChildProcess, fork } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { pathToFileURL } from 'node:url';
import { within } from '@main/shell/timing';
import type { ControlReply, ControlRequest, Controls } from '@platform/browser/remoteControl';
import { type BrowserSettingsInput, browserSettingsVariable } from '@platform/browser/settings';
import { projectPath } from '../../config/layerAliases';

const quitLimitMs = 10_000;

export interface AppProcessOptions {
  desktop: BrowserSettingsInput;
  env: NodeJS.ProcessEnv;
  /** Where the app looks for a .env file. */
  workingFolder?: string;
  /** Source files, by name, whose waits of five seconds or more pass twenty times as fast. */
  hurriedFiles?: string[];
  /** Repeats the app's output on this process's own. */
  isEchoed?: boolean;
}

/** The built app in its browser form, as a child process. */
export class AppProcess {
  /** All that it has printed so far. */
  output = '';
  /** Settles with the exit code, or null when a signal ended it. */
  readonly exited: Promise<number | null>;
  private readonly child: ChildProcess;
  private readonly replies = new EventEmitter<Record<string, [ControlReply]>>();
  private lastRequestId = 0;

  constructor({ desktop, env, workingFolder, hurriedFiles, isEchoed }: AppProcessOptions) {
    const hurry = hurriedFiles ? ['--import', pathToFileURL(projectPath('dev/harness/hurryWaits.ts')).href] : [];
    this.child = fork(projectPath('out/browserMain/browser.js'), {
      cwd: workingFolder,
      env: { ...env, PAVU_HURRIED_FILES: hurriedFiles?.join(), [browserSettingsVariable]: JSON.stringify(desktop) },
      execArgv: ['--enable-source-maps', '--disable-warning=ExperimentalWarning', ...hurry],
      serialization: 'advanced',
      silent: true,
    });
    for (const stream of [this.child.stdout, this.child.stderr]) {
      stream?.setEncoding('utf8').on('data', (text: string) => {
        this.output += text;
        if (isEchoed) process.stderr.write(text);
      });
    }
    this.child.on('message', (reply: ControlReply) => this.replies.emit(String(reply.id), reply));
    this.exited = new Promise((resolve) => this.child.once('close', resolve));
  }

  /** Plays the machine's part: see `Controls` for what can be asked. */
  async control<Name extends keyof Controls>(
    name: Name,
    ...values: Parameters<Controls[Name]>
  ): Promise<Awaited<ReturnType<Controls[Name]>>> {
    const request: ControlRequest = { id: ++this.lastRequestId, name, values };
    const answered = new Promise<ControlReply>((resolve) => this.replies.once(String(request.id), resolve));
    const gone = this.exited.then((code) => ({ error: `Pavu has exited (${code}):\n${this.output}` }));
    // A request that cannot be sent ends in the exit's own error.
    this.child.send(request, () => {});
    const reply = await Promise.race([answered, gone]);
    if ('error' in reply) throw new Error(reply.error);
    return reply.value as Awaited<ReturnType<Controls[Name]>>;
  }

  /** The end of a crash: nothing of the app gets to run. */
  async kill(): Promise<void> {
    this.child.kill('SIGKILL');
    await this.exited;
  }

  /** An ordinary quit, and the end by force if that hangs. */
  async quit(): Promise<number | null> {
    // Not by a signal, which on Windows is always the end by force. The exit may come before the answer.
    this.control('quit').catch(() => {});
    if ((await within(quitLimitMs, this.exited, 'hung')) === 'hung') this.child.kill('SIGKILL');
    return this.exited;
  }
}
