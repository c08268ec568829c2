/*
 * Runs the app's life on top of a `Stage`: folders are worked out under one home, the stage opens
 * on the user-data folder, and quitting closes the stage before the process ends. The name and
 * user-data folder must be set before the lock is requested or `whenReady` is called, since both
 * read the folder at that moment.
 */
import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { homedir, release, tmpdir } from 'node:os';
import { join } from 'node:path';
import type { App, AppEvents, FolderName } from '../api/app';
import { builtFile } from '../node/builtFiles';
import { relaunchExitCode } from '../node/relaunchExitCode';
import { takeInstanceLock } from './instanceLock';
import type { Stage } from './stage';

export class BrowserApp implements App {
  readonly architecture = process.arch;
  readonly osVersion = release();
  readonly executablePath = process.execPath;
  readonly events = new EventEmitter<AppEvents>();
  private name = 'Pavu';
  private userDataFolder: string | null = null;
  private ready: Promise<void> | null = null;
  private isClosing = false;
  private shouldRelaunch = false;

  constructor(
    readonly version: string,
    private readonly stage: Stage,
  ) {
    stage.on('closed', () => this.quit());
    // Listening to these signals turns off Node's own exit on them, so a `beforeQuit` listener can
    // also refuse a signal.
    for (const event of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(event, () => this.quit());
  }

  get isPackaged(): boolean {
    return this.stage.settings.isPackaged;
  }

  setName(name: string): void {
    this.name = name;
  }

  folder(name: FolderName): string {
    const home = this.stage.settings.homeFolder ?? homedir();
    const appData = join(home, '.config');
    const folder = {
      home,
      appData,
      userData: this.userDataFolder ?? join(appData, this.name),
      temp: tmpdir(),
      downloads: join(home, 'Downloads'),
      desktop: join(home, 'Desktop'),
      resources: builtFile('../resources'),
    }[name];
    // Each call makes sure the folder exists; `recursive` also keeps an existing one from
    // throwing.
    if (name !== 'resources') mkdirSync(folder, { recursive: true });
    return folder;
  }

  setUserDataFolder(path: string): void {
    this.userDataFolder = path;
  }

  requestSingleInstanceLock(): Promise<boolean> {
    return takeInstanceLock(this.folder('userData'), () => this.events.emit('secondInstance'));
  }

  whenReady(): Promise<void> {
    // Later calls share the first promise, even a rejected one, so the stage is opened only once.
    this.ready ??= this.stage.open(this.folder('userData'));
    return this.ready;
  }

  quit(): void {
    if (this.isClosing) return;
    const request = new Event('beforeQuit', { cancelable: true });
    this.events.emit('beforeQuit', request);
    // Listeners run synchronously inside `emit`, so a `preventDefault` after an await comes too
    // late. A refused quit leaves `isClosing` false and can be asked for again.
    if (request.defaultPrevented) return;
    this.isClosing = true;
    void this.stage.close().finally(() => this.exit(0));
  }

  exit(code: number): void {
    // A requested relaunch replaces whatever code the caller passed.
    process.exit(this.shouldRelaunch ? relaunchExitCode : code);
  }

  relaunch(): void {
    this.shouldRelaunch = true;
  }

  // This desktop has no other app to take the focus from, no dock, no application menu and no system to tap.
  disableFeature(): void {}
  stealFocus(): void {}
  setDockIconVisible(): void {}
  removeApplicationMenu(): void {}
}
