/*
 * Routes messages from the pages to the window that owns the sending frame, or to the display when
 * none does. Questions are answered through the return value, which goes back to the page; the
 * rest are reports, handled in a microtask of their own. Reports move the pointer, shift the
 * keyboard focus, reach channel listeners and, while the hook runs, become input events.
 */
import { EventEmitter } from 'node:events';
import { displayToGlobal } from '@common/geometry/spaces';
import type { Frame } from 'playwright-core';
import type { InputHook, InputHookEvents } from '../../api/input';
import type { Messaging } from '../../api/windows';
import type { FrameMessage } from '../pageProtocol';
import type { Stage } from '../stage';
import type { BrowserWindows } from './browserWindows';
import type { FrameWindow } from './frameWindow';

type Handler = Parameters<Messaging['handle']>[1];

/** Receives what the frames report, and passes it on as page messages and as events of the input hook. */
export class FrameMessages {
  private readonly listeners = new EventEmitter();
  /**
   * One handler per channel, a later one replacing it, whereas `listeners` can hold several for
   * the same channel.
   */
  private readonly handlers = new Map<string, Handler>();
  private isHookRunning = false;

  readonly messaging: Messaging = {
    on: (channel, listener) => this.listeners.on(channel, listener),
    handle: (channel, handler) => this.handlers.set(channel, handler),
  };

  readonly inputHook: InputHook = {
    events: new EventEmitter<InputHookEvents>(),
    start: () => {
      this.isHookRunning = true;
    },
    stop: () => {
      this.isHookRunning = false;
    },
  };

  constructor(
    private readonly stage: Stage,
    private readonly windows: BrowserWindows,
  ) {}

  receive(frame: Frame, message: FrameMessage): unknown {
    const window = this.windows.owning(frame);
    // A frame can report that it is attached before it has its name, and is then known only by its next message.
    if (message.type === 'attached' || window?.frame !== frame) window?.handleAttached(frame);
    switch (message.type) {
      case 'invoke':
        // A frame that no window owns gets undefined. An error thrown by the handler rejects the
        // call in the page.
        return window && this.invoke(window, message.channel, message.values);
      case 'isMicrophoneSimulated':
        // With `microphoneFile` set this is false even when headless.
        return this.stage.settings.isHeadless && !this.stage.settings.microphoneFile;
      case 'captureDisplay':
        return this.decideCapture(window, message.isAudioRequested);
      default:
        // Outside the page's call, so that a listener's failure is the main process's own, as under Electron.
        return queueMicrotask(() => this.handleReport(frame, window, message));
    }
  }

  private invoke(window: FrameWindow, channel: string, values: unknown[]): unknown {
    const handler = this.handlers.get(channel);
    if (!handler) throw new Error(`No handler registered for '${channel}'`);
    return handler(window.webContents, ...values);
  }

  private async decideCapture(window: FrameWindow | undefined, isAudioRequested: boolean) {
    const grant = await this.windows.decideDisplayMedia({ sender: window?.webContents ?? null, isAudioRequested });
    // Null, a refusal, passes through unchanged; otherwise the page learns only whether sound
    // comes along.
    return grant && (grant.withSystemAudio ? 'withSound' : 'silent');
  }

  private handleReport(frame: Frame, window: FrameWindow | undefined, message: FrameMessage): void {
    const displayPage = this.stage.displayPages.find(({ page }) => page === frame.page());
    // Null while the hook is stopped, which drops the input events below but leaves focus and
    // pointer handling at work.
    const hook = this.isHookRunning ? this.inputHook.events : null;
    switch (message.type) {
      case 'loaded':
        window?.handleLoaded();
        break;
      case 'send':
        if (window) this.listeners.emit(message.channel, window.webContents, ...message.values);
        break;
      case 'activate':
        // Heeded only from frames that no window owns; an id without an action does nothing.
        if (!window) this.stage.actions.get(message.actionId)?.();
        break;
      case 'pointer': {
        // A nested frame's points count from its window, a top frame's from its display. A
        // background page has no display, so the pointer stays where it was.
        const origin = frame.parentFrame() ? window?.getBounds() : displayPage?.display.bounds;
        if (origin) this.stage.pointer = displayToGlobal(message.point, origin);
        break;
      }
      case 'mousedown':
        // Focus moves before the hook hears of the press, so its listeners already find the new
        // state. A press on the display itself takes the keyboard from whichever window had it.
        if (window && !window.isFocused()) window.focus();
        if (!window && displayPage) {
          this.windows.keyboardFocus.window = null;
          this.stage.keyboardDisplay = displayPage;
        }
        hook?.emit('mousedown', message.event);
        break;
      case 'mouseup':
        hook?.emit('mouseup', message.event);
        break;
      case 'keydown':
      case 'keyup':
        hook?.emit(message.type, message.event);
        break;
      case 'wheel':
        hook?.emit('wheel', message.event);
        break;
    }
  }
}
