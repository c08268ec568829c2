import { createRequire } from 'node:module';
import type { InputSynthesis, SynthesisSettings } from '../api/input';

type SynthesisLibrary = typeof import('@nut-tree-fork/nut-js');

const scrollMethods = { up: 'scrollUp', down: 'scrollDown', left: 'scrollLeft', right: 'scrollRight' } as const;

/** The library scrolls in each system's own unit: pixels on macOS, 120ths of a notch on Windows, notches on X11. */
const scrollUnitsPerNotch: Partial<Record<NodeJS.Platform, number>> = { darwin: 100, win32: 120 };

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
    async movePointer({ x, y }) {
      const { mouse, straightTo, Point } = library();
      await mouse.move(straightTo(new Point(x, y)));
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
      await keyboard.pressKey(...keys.map((key) => Key[key]));
    },
    async releaseKeys(keys) {
      const { keyboard, Key } = library();
      await keyboard.releaseKey(...keys.map((key) => Key[key]));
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
