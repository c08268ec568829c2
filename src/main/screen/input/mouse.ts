/*
 * Moves, clicks and scrolls the pointer at points in global coordinates. On macOS a move or click
 * is handed over whole, with the current pointer position as its start. Elsewhere the synthesis
 * driver moves to physical pixels first, then clicks, and the position read back afterwards is the
 * landing. Scrolling first moves by whichever of these paths applies, then scrolls through the
 * driver on every platform.
 */
import { type Point, roundPoint } from '@common/geometry/point';
import type { GlobalPoint } from '@common/geometry/spaces';
import { clamp } from '@common/numbers';
import type { ScrollDirection } from '@platform/api/input';
import { desktop } from '@platform/desktop';
import { macClickAt, macMoveMouseTo } from '../macos/macMouse';
import type { ClickOptions, Landing } from './mouseRecords';
import { synthesis } from './synthesis';

const maximumScrollSteps = 30;

export async function moveMouseTo(target: GlobalPoint): Promise<Landing> {
  if (desktop().os === 'darwin') return macMoveMouseTo(target, await currentMousePosition());
  await synthesis().movePointer(mouseTarget(target));
  return { landed: await currentMousePosition() };
}

export async function clickAt(target: GlobalPoint, options: ClickOptions): Promise<Landing> {
  if (desktop().os === 'darwin') return macClickAt(target, options, await currentMousePosition());
  await synthesis().movePointer(mouseTarget(target));
  await synthesis().click(options.button, options.isDoubleClick);
  return { landed: await currentMousePosition() };
}

export async function scrollAt(point: GlobalPoint, direction: ScrollDirection, amount: number): Promise<void> {
  await moveMouseTo(point);
  // Rounding comes before the clamp, so 0.4 becomes 0 and is raised to 1, while 45 is cut to 30.
  await synthesis().scroll(direction, clamp(Math.round(amount), 1, maximumScrollSteps));
}

/**
 * Rounds before and after the conversion, as scaling can bring back a fraction: at a scale of 1.5,
 * x -100.4 becomes -100 and then -150.
 */
function mouseTarget(point: GlobalPoint): Point {
  return roundPoint(desktop().displays.pointToPhysical(roundPoint(point)));
}

async function currentMousePosition(): Promise<GlobalPoint | null> {
  try {
    return desktop().displays.physicalToPoint(await synthesis().pointerPosition());
  } catch {
    // The position only smooths a move and checks it afterwards; the move itself does not need it.
    return null;
  }
}
