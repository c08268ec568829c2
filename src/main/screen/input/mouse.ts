import { type Point, roundPoint } from '@common/geometry/point';
import type { GlobalPoint } from '@common/geometry/spaces';
import { clamp } from '@common/numbers';
import type { ScrollDirection } from '@platform/api/input';
import { desktop } from '@platform/desktop';
import { runMouse } from '../macos/macMouse';
import { synthesis } from './synthesis';

const maximumScrollSteps = 30;

interface Landing {
  /** Where the pointer ended; null when that cannot be told. */
  landed: GlobalPoint | null;
}

interface ClickOptions {
  button: 'left' | 'right';
  isDoubleClick: boolean;
  /** On macOS, the app to bring to the front first. */
  activatePid: number | null;
}

export async function moveMouseTo(target: GlobalPoint): Promise<Landing> {
  if (desktop().os === 'darwin') return runMouse({ target, start: await currentMousePosition(), action: 'move' });
  await synthesis().movePointer(mouseTarget(target));
  return { landed: await currentMousePosition() };
}

export async function clickAt(target: GlobalPoint, options: ClickOptions): Promise<Landing> {
  const { button, isDoubleClick, activatePid } = options;
  if (desktop().os === 'darwin') {
    const start = await currentMousePosition();
    return runMouse({ target, start, action: button, clickCount: isDoubleClick ? 2 : 1, pid: activatePid });
  }
  await synthesis().movePointer(mouseTarget(target));
  await synthesis().click(button, isDoubleClick);
  return { landed: await currentMousePosition() };
}

export async function scrollAt(point: GlobalPoint, direction: ScrollDirection, amount: number): Promise<void> {
  await moveMouseTo(point);
  await synthesis().scroll(direction, clamp(Math.round(amount), 1, maximumScrollSteps));
}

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
