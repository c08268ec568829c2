import { errorMessage } from '@common/errors';
import { distance } from '@common/geometry/point';
import { rectAroundWithin } from '@common/geometry/rect';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import { captureRegionAsJPEG } from '@main/screen/capture/regionCapture';
import { clickAt, moveMouseTo } from '@main/screen/input/mouse';
import { pressElementAt } from '@main/screen/probes/elementHit';
import type { ElementHit } from '@main/screen/probes/probeRecords';
import type { Action } from './action';

const hoverSettleMs = 160;
const clickSettleMs = 450;
const landingTolerance = 3;
const comparedSize = { width: 360, height: 260 };

interface Click {
  aim: GlobalPoint;
  displayBounds: GlobalRect;
  button: 'left' | 'right';
  isDoubleClick: boolean;
  hit: ElementHit | null;
  /** It sends, pays or deletes, which a page may take seconds to show. */
  isOutward: boolean;
}

export interface ClickOutcome {
  landed: GlobalPoint | null;
  hasFallenShort: boolean;
  hasScreenChanged: boolean;
  /** The control took a press through accessibility, after the plain click had done nothing. */
  wasPressed: boolean;
}

/** Clicks, and judges the click by whether the screen around it changed. */
export async function performClick(action: Action, click: Click): Promise<ClickOutcome> {
  const { aim, displayBounds, button, isDoubleClick, hit, isOutward } = click;
  const { landed } = await moveMouseTo(aim);
  const hasFallenShort = landed !== null && distance(landed, aim) > landingTolerance;
  await action.pause(hoverSettleMs);

  const regionAround = rectAroundWithin(aim, comparedSize, displayBounds);
  const before = await pictureOf(regionAround);
  const changesOnceSettled = async () => {
    await action.pause(clickSettleMs);
    const after = await pictureOf(regionAround);
    action.turn.throwIfStopped();
    return !before || !after || !before.equals(after);
  };

  action.turn.throwIfStopped();
  if (!hasFallenShort) await clickAt(aim, { button, isDoubleClick, activatePid: hit?.pid ?? null });
  const hasClickWorked = !hasFallenShort && (await changesOnceSettled());

  const canPress = hit?.control?.canPress === true && button === 'left' && !isDoubleClick;
  const needsPress = isOutward ? hasFallenShort : !hasClickWorked;
  const wasPressed = needsPress && canPress && (await pressElementAt(aim));
  const hasScreenChanged = wasPressed ? await changesOnceSettled() : hasClickWorked;
  return { landed, hasFallenShort, hasScreenChanged, wasPressed };
}

/** A missing picture counts as a change: a second press on a guess could undo the first. */
async function pictureOf(region: GlobalRect): Promise<Buffer | null> {
  try {
    return (await captureRegionAsJPEG(region)).imageData;
  } catch (error) {
    console.warn('⚠️ Could not check what the click did:', errorMessage(error));
    return null;
  }
}
