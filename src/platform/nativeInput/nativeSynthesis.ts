import { createRequire } from 'node:module';
import { setTimeout as sleep } from 'node:timers/promises';
import { secondMs } from '@common/durations';
import { distance, lerpPoint, type Point, roundPoint } from '@common/geometry/point';
import type { InputSynthesis, SynthesisKey, SynthesisSettings } from '../api/input';

type SynthesisLibrary = typeof import('@nut-tree-fork/nut-js');

const scrollMethods = { up: 'scrollUp', down: 'scrollDown', left: 'scrollLeft', right: 'scrollRight' } as const;

/** The library scrolls in each system's own unit: pixels on macOS, 120ths of a notch on Windows, notches on X11. */
const scrollUnitsPerNotch: Partial<Record<NodeJS.Platform, number>> = { darwin: 100, win32: 120 };

const glideStepMs = 8;
const modifierKeys: SynthesisKey[] = ['LeftCmd', 'LeftWin', 'LeftSuper', 'LeftControl', 'LeftAlt', 'LeftShift'];

/** The library's own move waits in a busy loop, which would hold up speech and Escape for as long as it lasts. */
async function glide({ mouse }: SynthesisLibrary, target: Point): Promise<void> {
  const start = await mouse.getPosition();
  const durationMs = (distance(start, target) / mouse.config.mouseSpeed) * secondMs;
  const startedAt = performance.now();
  for (let elapsedMs = 0; elapsedMs < durationMs; elapsedMs = performance.now() - startedAt) {
    await mouse.setPosition(roundPoint(lerpPoint(start, target, elapsedMs / durationMs)));
    await sleep(glideStepMs);
  }
  await mouse.setPosition(target);
}

/** The library takes modifiers and then one key in a call, and silently drops any letter that comes before the last. */
function strokesOf(chord: SynthesisKey[]): SynthesisKey[][] {
  const modifiers = chord.filter((key) => modifierKeys.includes(key));
  const others = chord.filter((key) => !modifierKeys.includes(key));
  return [[...modifiers, ...others.slice(0, 1)], ...others.slice(1).map((key) => [key])];
}

/** The native library is loaded at the first action: on macOS, loading it alone can raise a permission prompt. */
export function nativeSynthesis(): InputSynthesis {
  let settings: SynthesisSettings | null = null;

  function library(): SynthesisLibrary {
    const loaded: SynthesisLibrary = createRequire(import.meta.url)('@nut-tree-fork/nut-js');
    if (settings) {
      loaded.mouse.config.mouseSpeed = settings.pointerPixelsPerSecond;
      loaded.mouse.config.autoDelayMs = settings.mousePauseMs;
      loaded.keyboard.config.autoDelayMs = settings.keyPauseMs;
      // The provider has a pause of its own, 300 ms a key, which the keyboard's setting does not reach.
      loaded.providerRegistry.getKeyboard().setKeyboardDelay(settings.keyPauseMs);
    }
    return loaded;
  }

  return {
    configure(newSettings) {
      settings = newSettings;
    },
    async pointerPosition() {
      const { x, y } = await library().mouse.getPosition();
      return { x, y };
    },
    async movePointer(target) {
      await glide(library(), target);
    },
    async click(button, isDoubleClick) {
      const { mouse, Button } = library();
      await mouse[isDoubleClick ? 'doubleClick' : 'click'](button === 'right' ? Button.RIGHT : Button.LEFT);
    },
    async scroll(direction, steps) {
      await library().mouse[scrollMethods[direction]](steps * (scrollUnitsPerNotch[process.platform] ?? 1));
    },
    async type(text) {
      await library().keyboard.type(text);
    },
    async pressKeys(keys) {
      const { keyboard, Key } = library();
      for (const stroke of strokesOf(keys)) await keyboard.pressKey(...stroke.map((key) => Key[key]));
    },
    async releaseKeys(keys) {
      const { keyboard, Key } = library();
      for (const stroke of strokesOf(keys).toReversed()) await keyboard.releaseKey(...stroke.map((key) => Key[key]));
    },
    async activeWindow() {
      const window = await library().getActiveWindow();
      return {
        title: () => window.getTitle(),
        async focus() {
          await window.focus();
        },
      };
    },
  };
}
