/*
 * Turns requests for synthetic input into Playwright mouse and keyboard calls on the pages that
 * stand for displays. Mouse actions first go through one helper, which moves the mouse to a global
 * point and records that point in the shared stage. Keyboard actions go to the display that the
 * stage names as the keyboard's when they run. The pauses are those last given to `configure`, and
 * zero before that.
 */
import { setTimeout as pause } from 'node:timers/promises';
import { globalToDisplay } from '@common/geometry/spaces';
import type { InputSynthesis, ScrollDirection, SynthesisKey, SynthesisSettings } from '../api/input';
import { pixelsPerWheelStep } from './pageProtocol';
import type { Stage } from './stage';
import type { KeyboardFocus } from './windows/frameWindow';

const wheelSteps: Record<ScrollDirection, [x: number, y: number]> = {
  up: [0, -1],
  down: [0, 1],
  left: [-1, 0],
  right: [1, 0],
};

const renamedKeys: Partial<Record<SynthesisKey, string>> = {
  LeftCmd: 'ControlOrMeta',
  LeftWin: 'Meta',
  LeftSuper: 'Meta',
  // The app takes this desktop for Linux, and Chromium on a Mac pastes only with Command.
  LeftControl: 'ControlOrMeta',
  LeftAlt: 'Alt',
  LeftShift: 'Shift',
  Return: 'Enter',
  Up: 'ArrowUp',
  Down: 'ArrowDown',
  Left: 'ArrowLeft',
  Right: 'ArrowRight',
};

/**
 * The table wins; otherwise "Num1" becomes "Digit1" and a lone letter such as "V" becomes "KeyV".
 * Longer names such as "F5" pass through unchanged.
 */
const chromiumKey = (key: SynthesisKey) => renamedKeys[key] ?? key.replace(/^Num/, 'Digit').replace(/^[A-Z]$/, 'Key$&');

/** Chromium's own input, so a click really lands on whatever is under the pointer. */
export function browserSynthesis(stage: Stage, keyboardFocus: KeyboardFocus): InputSynthesis {
  let pauses: Omit<SynthesisSettings, 'pointerPixelsPerSecond'> = { mousePauseMs: 0, keyPauseMs: 0 };
  const keyboard = () => stage.keyboardDisplay.page.keyboard;

  /** The mouse of the display under the pointer, brought to where the user may have left it. */
  async function mouseAt(point = stage.pointer) {
    const { page, display } = stage.pageOf(stage.layout.nearestPoint(point));
    const { x, y } = globalToDisplay(point, display.bounds);
    await page.mouse.move(x, y);
    stage.pointer = point;
    await pause(pauses.mousePauseMs);
    return page.mouse;
  }

  return {
    configure(settings) {
      pauses = settings;
    },
    pointerPosition: async () => ({ ...stage.pointer }),
    async movePointer({ x, y }) {
      await mouseAt({ x, y });
    },
    async click(button, isDoubleClick) {
      const mouse = await mouseAt();
      // Chromium reports a double click only if the second press carries a count of 2, so the
      // presses count 1, then 2.
      for (const clickCount of isDoubleClick ? [1, 2] : [1]) {
        await mouse.down({ button, clickCount });
        await mouse.up({ button, clickCount });
      }
    },
    async scroll(direction, steps) {
      const [x, y] = wheelSteps[direction];
      const mouse = await mouseAt();
      // Read after `mouseAt`, so the scale is that of the display now under the pointer. Three
      // steps down at scale 2 give a vertical delta of 6 × `pixelsPerWheelStep` and no horizontal
      // one.
      const pixels = steps * pixelsPerWheelStep * stage.layout.nearestPoint(stage.pointer).scaleFactor;
      await mouse.wheel(x * pixels, y * pixels);
    },
    type: (text) => keyboard().type(text, { delay: pauses.keyPauseMs }),
    async pressKeys(keys) {
      for (const key of keys) await keyboard().down(chromiumKey(key));
      await pause(pauses.keyPauseMs);
    },
    async releaseKeys(keys) {
      // Released in reverse, so a modifier that was pressed first is still held while the key
      // after it goes up.
      for (const key of keys.toReversed()) await keyboard().up(chromiumKey(key));
    },
    async activeWindow() {
      // Held from now on, so `title` and `focus` still address this display if the keyboard moves
      // to another one in the meantime.
      const displayPage = stage.keyboardDisplay;
      return {
        title: async () => (await displayPage.ask('frontWindow')).title,
        async focus() {
          keyboardFocus.window = null;
          stage.keyboardDisplay = displayPage;
          await displayPage.ask('focusWindow', null);
        },
      };
    },
  };
}
