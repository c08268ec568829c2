import { EventEmitter } from 'node:events';
import { mkdirSync } from 'node:fs';
import { join } from 'node:path';
import type { Point } from '@common/geometry/point';
import type { Rect } from '@common/geometry/rect';
import type { App, AppEvents, PowerEvents, UpdateEvents } from '@platform/api/app';
import type { Display, Displays } from '@platform/api/displays';
import type { ClipboardContent, InputHookEvents, InputSynthesis } from '@platform/api/input';
import { ProcessError, type Processes } from '@platform/api/processes';
import type { Dialogs, Links, Notifications, Permissions } from '@platform/api/system';
import type { Messaging, WindowPage, Windows } from '@platform/api/windows';
import { type Desktop, installDesktop, type OperatingSystem } from '@platform/desktop';
import { displayLayout } from '@platform/node/displayLayout';
import { nodeProcesses } from '@platform/node/processes';
import { vi } from 'vitest';
import { temporaryFolder } from '../temporaryFolder';
import { fakeImages, plainImage } from './fakeImages';
import { FakeWindow } from './fakeWindow';

export function fakeDisplay(id: number, bounds: Rect, scaleFactor = 1): Display {
  return { id, bounds, workArea: { ...bounds }, scaleFactor };
}

interface FakeDesktopOptions {
  os?: OperatingSystem;
  isPackaged?: boolean;
  displays?: Display[];
}

/**
 * Installs a desktop for the running test, with folders that are removed after it. What acts on the machine is a
 * `vi.fn`, to be asserted on or scripted: `fake.processes.run.mockResolvedValue('null')`.
 */
export function installFakeDesktop(options: FakeDesktopOptions = {}) {
  const fake = fakeDesktop(options);
  installDesktop(fake);
  return fake;
}

export type FakeDesktop = ReturnType<typeof fakeDesktop>;

function fakeDesktop({ os = 'linux', isPackaged = false, displays }: FakeDesktopOptions) {
  const pointer = { x: 0, y: 0 };
  let clipboardContent: ClipboardContent = {};
  const reversed = (bytes: Buffer) => Buffer.from(bytes).reverse();
  const cipherMark = 'sealed:';
  const fake = {
    os,
    app: fakeApp(isPackaged),
    windows: fakeWindows(),
    messaging: fakeMessaging(),
    displays: fakeDisplays(displays ?? [fakeDisplay(1, { x: 0, y: 0, width: 1440, height: 900 })], pointer),
    images: fakeImages(),
    inspector: null,
    inputHook: { events: new EventEmitter<InputHookEvents>(), start: vi.fn(), stop: vi.fn() },
    synthesis: fakeSynthesis(pointer),
    clipboard: {
      read: vi.fn(async () => clipboardContent),
      write: vi.fn(async (content: ClipboardContent) => {
        clipboardContent = content;
      }),
    },
    dialogs: {
      chooseSavePath: vi.fn<Dialogs['chooseSavePath']>(async () => null),
      chooseFolder: vi.fn<Dialogs['chooseFolder']>(async () => null),
    },
    links: {
      openExternal: vi.fn<Links['openExternal']>(async () => {}),
      openPath: vi.fn<Links['openPath']>(async () => {}),
      showInFileManager: vi.fn<Links['showInFileManager']>(),
      appNameFor: vi.fn<Links['appNameFor']>(() => ''),
    },
    notifications: { show: vi.fn<Notifications['show']>() },
    power: { events: new EventEmitter<PowerEvents>(), idleState: vi.fn<Desktop['power']['idleState']>(() => 'active') },
    permissions: {
      isAccessibilityTrusted: vi.fn<Permissions['isAccessibilityTrusted']>(() => true),
      mediaAccessStatus: vi.fn<Permissions['mediaAccessStatus']>(() => 'granted'),
      askForMicrophone: vi.fn(async () => true),
    },
    secrets: {
      isAvailable: vi.fn(async () => true),
      encrypt: vi.fn(async (text: string): Promise<Buffer> => reversed(Buffer.from(cipherMark + text))),
      decrypt: vi.fn(async (encrypted: Buffer) => {
        const text = reversed(encrypted).toString();
        if (!text.startsWith(cipherMark)) throw new Error('The text does not decrypt.');
        return text.slice(cipherMark.length);
      }),
    },
    processes: {
      run: vi.fn<Processes['run']>((file) => Promise.reject(new ProcessError(`${file} is not scripted`))),
      spawn: vi.fn<Processes['spawn']>(nodeProcesses.spawn),
    },
    updates: { events: new EventEmitter<UpdateEvents>(), check: vi.fn(), quitAndInstall: vi.fn() },
    /** Where the pointer is; assign to its fields to move it. */
    pointer,
  } satisfies Desktop & { pointer: Point };
  const replaceable: Omit<typeof fake, 'inspector'> & { inspector: Desktop['inspector'] } = fake;
  return replaceable;
}

function fakeApp(isPackaged: boolean) {
  const root = temporaryFolder();
  let userData = join(root, 'appData', 'Pavu');
  return {
    version: '1.0.0',
    isPackaged,
    architecture: 'arm64',
    osVersion: '15.0.0',
    executablePath: join(root, 'Pavu'),
    events: new EventEmitter<AppEvents>(),
    setName: vi.fn<App['setName']>(),
    folder: vi.fn<App['folder']>((name) => {
      const folder = name === 'userData' ? userData : join(root, name);
      mkdirSync(folder, { recursive: true });
      return folder;
    }),
    setUserDataFolder: vi.fn((path: string) => {
      userData = path;
    }),
    disableFeature: vi.fn<App['disableFeature']>(),
    requestSingleInstanceLock: vi.fn(async () => true),
    whenReady: vi.fn(async () => {}),
    quit: vi.fn(),
    exit: vi.fn<App['exit']>(),
    relaunch: vi.fn(),
    stealFocus: vi.fn(),
    setDockIconVisible: vi.fn<App['setDockIconVisible']>(),
    removeApplicationMenu: vi.fn(),
  } satisfies App;
}

function fakeWindows() {
  const created: FakeWindow[] = [];
  return {
    /** Every window made so far, destroyed ones included. */
    created,
    create(options) {
      const window = new FakeWindow(options);
      created.push(window);
      return window;
    },
    createTray: vi.fn<Windows['createTray']>(() => ({ destroy: vi.fn() })),
    setPagePermissionRule: vi.fn<Windows['setPagePermissionRule']>(),
    setDisplayMediaHandler: vi.fn<Windows['setDisplayMediaHandler']>(),
  } satisfies Windows & { created: FakeWindow[] };
}

function fakeMessaging() {
  const listeners = new EventEmitter();
  const handlers = new Map<string, Parameters<Messaging['handle']>[1]>();
  const messaging: Messaging = {
    on: (channel, listener) => listeners.on(channel, listener),
    handle: (channel, handler) => handlers.set(channel, handler),
  };
  return {
    ...messaging,
    /** A one-way message from a page. */
    send(sender: WindowPage, channel: string, ...values: unknown[]): void {
      listeners.emit(channel, sender, ...values);
    },
    /** A request from a page. */
    async invoke(sender: WindowPage, channel: string, ...values: unknown[]): Promise<unknown> {
      const handler = handlers.get(channel);
      if (!handler) throw new Error(`No handler registered for '${channel}'`);
      return handler(sender, ...values);
    },
  };
}

function fakeDisplays(list: Display[], pointer: Point) {
  return {
    ...displayLayout(() => list),
    cursorPoint: () => ({ ...pointer }),
    capture: vi.fn<Displays['capture']>(async (box) =>
      list.map(({ id, bounds }) => {
        const scale = Math.min(box.width / bounds.width, box.height / bounds.height);
        const size = { width: Math.round(bounds.width * scale), height: Math.round(bounds.height * scale) };
        return { displayId: id, image: plainImage(size) };
      }),
    ),
    screenSourceIds: vi.fn(async () => list.map(({ id }) => `screen:${id}`)),
  } satisfies Displays;
}

function fakeSynthesis(pointer: Point) {
  return {
    configure: vi.fn<InputSynthesis['configure']>(),
    pointerPosition: vi.fn(async () => ({ ...pointer })),
    movePointer: vi.fn(async (target: Point) => {
      Object.assign(pointer, target);
    }),
    click: vi.fn<InputSynthesis['click']>(async () => {}),
    scroll: vi.fn<InputSynthesis['scroll']>(async () => {}),
    type: vi.fn<InputSynthesis['type']>(async () => {}),
    pressKeys: vi.fn<InputSynthesis['pressKeys']>(async () => {}),
    releaseKeys: vi.fn<InputSynthesis['releaseKeys']>(async () => {}),
    activeWindow: vi.fn<InputSynthesis['activeWindow']>(async () => ({ title: async () => '', focus: async () => {} })),
  } satisfies InputSynthesis;
}
