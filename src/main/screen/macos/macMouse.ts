/*
 * Drives the macOS pointer by running one automation script for each move or click. Both exported
 * functions fill in the same record, which is rounded, tidied and sent to the script as its
 * parameters. The script's answer tells where the pointer landed.
 */
import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { roundPoint } from '@common/geometry/point';
import type { GlobalPoint } from '@common/geometry/spaces';
import { z } from 'zod';
import type { ClickOptions, Landing } from '../input/mouseRecords';
import { runAutomationScript } from './osascript';
import mouseScript from './scripts/mouse.js?raw';

const mouseTimeoutMs = 4 * secondMs;
/**
 * An absent landing counts as null, so a record such as {"unexpected":1} passes as an unknown
 * landing. Output that is no object at all is refused.
 */
const landingSchema = z.object({ landed: z.object({ x: z.number(), y: z.number() }).nullable().default(null) });

interface MouseRun {
  target: GlobalPoint;
  /** Where the glide begins; without it the pointer jumps. */
  start: GlobalPoint | null;
  action: 'move' | 'left' | 'right';
  clickCount?: 1 | 2;
  /** The app to bring to the front before a click. */
  pid?: number | null;
}

export function macMoveMouseTo(target: GlobalPoint, start: GlobalPoint | null): Promise<Landing> {
  return runMouse({ target, start, action: 'move' });
}

export function macClickAt(target: GlobalPoint, options: ClickOptions, start: GlobalPoint | null): Promise<Landing> {
  const { button, isDoubleClick, activatePid } = options;
  return runMouse({ target, start, action: button, clickCount: isDoubleClick ? 2 : 1, pid: activatePid });
}

/** Never fails: where the pointer landed is then unknown. */
async function runMouse(run: MouseRun): Promise<Landing> {
  // A move gives neither count nor pid, which then become 1 and null. A pid that is zero, negative
  // or fractional becomes null as well, so the script gets a positive whole number or nothing.
  const { target, start, action, clickCount = 1, pid } = run;
  const parameters = {
    target: roundPoint(target),
    start: start && roundPoint(start),
    action,
    clickCount,
    pid: pid && Number.isInteger(pid) && pid > 0 ? pid : null,
  };
  try {
    return landingSchema.parse(await runAutomationScript([mouseScript], { timeoutMs: mouseTimeoutMs, parameters }));
  } catch (error) {
    console.warn(`🖱️ The mouse couldn't be driven: ${errorMessage(error)}`);
    // Null says only that the landing is unknown, not that nothing happened: a script can run out
    // of time after it has already clicked.
    return { landed: null };
  }
}
