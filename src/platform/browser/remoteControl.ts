import { readFileSync } from 'node:fs';
import { Session } from 'node:inspector/promises';
import { join } from 'node:path';
import { errorMessage } from '@common/errors';
import type { Rect } from '@common/geometry/rect';
import type { App, PowerEvents } from '../api/app';
import { ignoreClosedPage } from './displayPage';
import type { SoundSource } from './pageProtocol';
import type { SimulatedSystem, SystemConditions } from './simulatedSystem';
import type { Stage } from './stage';
import type { BrowserWindows } from './windows/browserWindows';

interface Controlled {
  app: App;
  stage: Stage;
  windows: BrowserWindows;
  system: SimulatedSystem;
}

/** Objects and buffers, after a full collection. */
async function heapBytes(): Promise<number> {
  const session = new Session();
  session.connect();
  await session.post('HeapProfiler.collectGarbage');
  // Disconnecting from within the collection's own answer would hang.
  setImmediate(() => session.disconnect());
  const { heapUsed, arrayBuffers } = process.memoryUsage();
  return heapUsed + arrayBuffers;
}

function controlsOf({ app, stage, windows, system }: Controlled) {
  return {
    /** Null until Chromium shows every display. */
    debuggingPort(): number | null {
      if (stage.displayPages.length < stage.settings.displays.length) return null;
      return Number.parseInt(readFileSync(join(app.folder('userData'), 'chromium', 'DevToolsActivePort'), 'utf8'), 10);
    },
    /** What the user sees, as a PNG: unlike a capture, it shows the protected windows. */
    picture(displayIndex: number, clip?: Rect): Promise<Uint8Array> {
      const displayPage = stage.pageOf({ id: displayIndex + 1 });
      return displayPage.screenshot({ scale: displayPage.display.scaleFactor, clip, withProtectedWindows: true });
    },
    /** Resolves when the sound has ended, with whether any page was listening. */
    async playSound(source: SoundSource, file: Uint8Array): Promise<boolean> {
      const plays = windows.frames.map((frame) =>
        frame.evaluate((sound) => playSound(sound.source, sound.file), { source, file }).catch(ignoreClosedPage),
      );
      return (await Promise.all(plays)).includes(true);
    },
    record: () => system.record,
    answerNextDialog: (path: string | null) => void system.dialogAnswers.push(path),
    clickNotification: (title: string) => system.clickNotification(title),
    setConditions: (changes: Partial<SystemConditions>) => void Object.assign(system.conditions, changes),
    emitPowerEvent: (event: keyof PowerEvents) => void system.power.events.emit(event),
    clipboard: () => stage.keyboardDisplay.ask('readClipboard'),
    /** A page answers in order: one round trip brings in the input so far, the next follows what that made Pavu ask. */
    async catchUpWithInput(): Promise<void> {
      await stage.keyboardDisplay.ask('focusedElement');
      await stage.keyboardDisplay.ask('focusedElement');
    },
    heapBytes,
    quit: () => app.quit(),
  };
}

export type Controls = ReturnType<typeof controlsOf>;

export interface ControlRequest {
  id: number;
  name: keyof Controls;
  values: unknown[];
}

export type ControlReply = { id: number; value: unknown } | { id: number; error: string };

/** Lets the process that forked this one play the machine's part. Without such a parent nothing ever arrives. */
export function serveRemoteControl(controlled: Controlled): void {
  const controls = controlsOf(controlled);
  const reply = (message: ControlReply) => process.connected && process.send?.(message);
  process.on('message', async ({ id, name, values }: ControlRequest) => {
    try {
      reply({ id, value: await Reflect.apply(controls[name], controls, values) });
    } catch (error) {
      reply({ id, error: errorMessage(error) });
    }
  });
}
