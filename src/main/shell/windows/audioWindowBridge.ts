import { EventEmitter } from 'node:events';
import { pushToPage, serveOperations } from '@bridge/mainSide';
import { secondMs } from '@common/durations';
import { isRecord } from '@common/json';
import type { AudioCommand, AudioEvent } from '@common/voice/audioProtocol';
import type { DesktopWindow, WindowPage } from '@platform/api/windows';
import { desktop } from '@platform/desktop';
import { Timer } from '../timing';
import { loadRendererPage } from './rendererPage';

const windowSize = { width: 200, height: 200 };
const loadTimeoutMs = 20 * secondMs;
/** Every part of Pavu that hears, speaks or records listens here, more than Node expects of one emitter. */
const maximumListeners = 50;

interface AudioWindowEvents {
  audioEvent: [AudioEvent];
  /** Whatever the page was asked to do so far will not be done, and it cannot say so itself. */
  crashed: [message: string];
  /** The page is ready for work and remembers none, at the start or after a crash. */
  loaded: [];
}

/** The main process's only way to the hidden window that owns the microphone, playback and the on-device models. */
export class AudioWindowBridge extends EventEmitter<AudioWindowEvents> {
  private window: DesktopWindow | null = null;
  private ready: Promise<void> | null = null;
  private isPageRunning = false;

  constructor() {
    super();
    this.setMaxListeners(maximumListeners);
  }

  /** Resolves once the page has loaded, or is known not to: Pavu then goes on without sound rather than not at all. */
  start(): Promise<void> {
    this.ready ??= this.openWindow();
    return this.ready;
  }

  /** Commands reach the page in the order sent, once it has loaded. A crash or `destroy` drops those that wait. */
  async send(command: AudioCommand): Promise<void> {
    const ready = this.start();
    await ready;
    if (!this.window || ready !== this.ready) return;
    if (this.isPageRunning) pushToPage(this.window.webContents, 'onAudioCommand', command);
    else this.emit('crashed', 'The audio engine is not running');
  }

  isAudioPage(page: WindowPage): boolean {
    return page === this.window?.webContents;
  }

  destroy(): void {
    this.ready ??= Promise.resolve();
    this.window?.destroy();
    this.window = null;
  }

  private openWindow(): Promise<void> {
    const window = desktop().windows.create({ ...windowSize, backgroundThrottling: false });
    this.window = window;
    serveOperations(desktop().messaging, {
      sendAudioEvent: (sender, event) => {
        if (sender === window.webContents && isAudioEvent(event)) this.emit('audioEvent', event);
      },
    });
    window.events.on('loaded', () => {
      this.isPageRunning = true;
      this.emit('loaded');
    });
    window.events.on('crashed', () => {
      this.isPageRunning = false;
      this.ready = waitUntilLoaded(window);
      this.emit('crashed', 'The audio engine stopped unexpectedly');
    });
    window.events.on('consoleMessage', (message) => console.log(`[audio] ${message}`));
    const loaded = waitUntilLoaded(window);
    loadRendererPage(window, 'audio');
    return loaded;
  }
}

/** The audio page is Pavu's own and shows nothing from outside, so its events are taken at their word. */
function isAudioEvent(value: unknown): value is AudioEvent {
  return isRecord(value) && typeof value.type === 'string';
}

function waitUntilLoaded(window: DesktopWindow): Promise<void> {
  return new Promise((resolve) => {
    const timeout = new Timer();
    const finish = () => {
      timeout.stop();
      resolve();
    };
    timeout.start(loadTimeoutMs, () => {
      console.warn('⚠️ The audio page did not load: it took too long');
      finish();
    });
    window.events.once('loaded', finish).once('closed', finish).once('loadFailed', finish);
  });
}

export const audioWindowBridge = new AudioWindowBridge();
