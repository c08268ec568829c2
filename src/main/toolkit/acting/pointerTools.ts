/*
 * Carries out the clicks and scrolls that the brain asks for by coordinates or by map item. A
 * click becomes a global point on its display, and the element read there shapes the label, the
 * aim and the wording of the answer. With no outward label the click follows its pointer animation
 * directly; with one it first waits for an allowance, and is dropped if the target or the draft
 * changed behind a card. Both ways run inside the frame's action. Past click positions outlive a
 * single call, so that repeats can be noticed.
 */
import { isDeepStrictEqual } from 'node:util';
import { distance } from '@common/geometry/point';
import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { outwardClickOf } from '@main/screen/consent/outwardActions';
import { scrollAt } from '@main/screen/input/mouse';
import { elementAtPoint } from '@main/screen/probes/elementHit';
import { readFocusedElement } from '@main/screen/probes/frontApp';
import type { ElementHit, FocusedElement } from '@main/screen/probes/probeRecords';
import { formatPoint } from '../formatPoint';
import type { ShownScreens, ToolPoint } from '../shownScreens';
import type { ActingFrame } from './actingFrame';
import { type Action, targetChangedMessage } from './action';
import { checkedAim, isTargetAt, keepOnDisplay, namesOf, opensByDoubleClick, snapToControl } from './clickAim';
import { describeHit, describeOutcome, describeOutwardOutcome, outcomeForLog, repeatedClickHint } from './clickReport';
import { performClick } from './performClick';
import { RepeatCounter } from './repeatCounter';

/**
 * The comparison is strict: clicks at (100, 100) and (110, 108) are about 12.8 apart and count as
 * the same, while (110, 110) is about 14.1 away and does not.
 */
const repeatedClickRadius = 14;
const defaultScrollAmount = 5;

type ClickInput = ToolInput<'click'>;

interface ClickPlan {
  /** Where the brain aimed, and where `hit` was read. */
  spot: GlobalPoint;
  /**
   * Starts from the control under `spot`, so it can differ from the point where `hit` was read.
   * That is why it is checked before it becomes the aim.
   */
  center: GlobalPoint;
  displayBounds: GlobalRect;
  hit: ElementHit | null;
}

export class PointerTools {
  private readonly recentClicks = new RepeatCounter<GlobalPoint>(
    (first, second) => distance(first, second) < repeatedClickRadius,
  );

  constructor(
    private readonly frame: ActingFrame,
    private readonly screens: ShownScreens,
  ) {}

  async click(input: ClickInput): Promise<ToolResult> {
    const refusal = this.frame.fileManagerRefusal();
    if (refusal) return refusal;

    const { button = 'left', double_click: isDoubleClick = false } = input;
    // Resolved before the action starts, so an input that yields no point ends here; scroll
    // resolves its point inside the action.
    const point = this.screens.pointInput(input, 'click');
    const description = describeTarget(input);
    const summary = `${isDoubleClick ? 'Double-click' : 'Click'} ${description}`;
    return this.frame.runAction(summary, async (action) => {
      const { displayBounds } = point.capture;
      const spot = keepOnDisplay(point.global, displayBounds);
      const hit = await elementAtPoint(spot);
      const label = outwardLabelOf(input, point, hit);
      const plan = { spot, center: snapToControl(spot, hit?.control ?? null, displayBounds), displayBounds, hit };
      // From here on a non-null allowance is what marks the click as outward.
      const { aim, allowance } = label
        ? await aimOnceAllowed(action, plan, label, input.sends_to)
        : { aim: await aimAtOnce(action, plan), allowance: null };

      const isOutward = allowance !== null;
      // An outward target gets a single press even when two were asked for, unless
      // `opensByDoubleClick` accepts the hit; otherwise one allowance would cover two presses.
      const outcome = await performClick(action, {
        aim,
        displayBounds,
        button,
        isDoubleClick: isDoubleClick && (!isOutward || opensByDoubleClick(hit)),
        hit,
        isOutward,
      });

      const target = describeHit(hit);
      const landing = outcome.landed ? formatPoint(outcome.landed) : 'an unknown spot';
      console.log(
        `🖱️ ${summary} (${button}): screenshot ${formatPoint(point.screenshot)} → global ${formatPoint(aim)} in ` +
          `${hit?.appName ?? 'an unknown app'}, landed at ${landing} on ${target}: ${outcomeForLog(outcome)}`,
      );
      // Counting also records the click, so it must happen once per click. It takes the aim, so
      // two rough points that snap to the same centre count as a repeat.
      const hint = repeatedClickHint(this.recentClicks.count(aim));
      const hasReachedControl = !outcome.hasFallenShort || outcome.wasPressed;
      // Returning here leaves the allowance spent, because the outward act may have happened.
      if (isOutward && hasReachedControl)
        return `Clicked ${description} (${target}). ${describeOutwardOutcome(outcome)}`;
      // Ordinary clicks have no allowance to keep. An outward click gets this far only if it fell
      // short and was not pressed, so its yes can serve another try.
      allowance?.keepForRetry();
      return `Clicked ${description} (${target}). ${describeOutcome(outcome, hit)} Call look_at_screen to see the result.${hint}`;
    });
  }

  /**
   * No element is read and no consent label is sought. The telegraph is awaited, so the wheel
   * turns only after it has finished.
   */
  scroll({ direction, amount = defaultScrollAmount, ...position }: ToolInput<'scroll'>): Promise<ToolResult> {
    return this.frame.runAction(`Scroll ${direction}`, async (action) => {
      const { capture, global } = this.screens.pointInput(position, 'scroll');
      const spot = keepOnDisplay(global, capture.displayBounds);
      await action.telegraph('scroll', spot, capture.displayBounds);
      await scrollAt(spot, direction, amount);
      return `Scrolled ${direction}.`;
    });
  }
}

/**
 * Empty text counts as absent: without a description, ref "#7" gives "item #7", and without either
 * the raw coordinates are named.
 */
function describeTarget({ target_description: description, ref, x, y }: ClickInput): string {
  return description || (ref ? `item ${ref}` : `(${x}, ${y})`);
}

/** A click that names a recipient is outward whatever its control is called. */
function outwardLabelOf(input: ClickInput, { item }: ToolPoint, hit: ElementHit | null): string | null {
  // The map item's text is offered beside the names from the hit, so a label can still be found
  // when the probe returned null.
  const label = outwardClickOf([...namesOf(hit), item?.text], input.target_description);
  // A recipient of nothing but spaces does not count. Otherwise the control's name becomes the
  // label, or the described target if that name is missing or empty.
  return label ?? (input.sends_to?.trim() ? hit?.control?.name || describeTarget(input) : null);
}

/** The centre is checked while the orb flies to it. */
async function aimAtOnce(action: Action, { spot, center, displayBounds, hit }: ClickPlan): Promise<GlobalPoint> {
  const [aim] = await Promise.all([checkedAim(spot, center, hit), action.telegraph('click', center, displayBounds)]);
  // This compares object identity, so the second flight is skipped only when `checkedAim` hands
  // back the very `center` object.
  if (aim !== center) await action.telegraph('click', aim, displayBounds);
  return aim;
}

/** A card may be up for a minute, so the control and the draft that it showed are both read again after it. */
async function aimOnceAllowed(action: Action, plan: ClickPlan, label: string, sendsTo: string | undefined) {
  const { spot, center, displayBounds, hit } = plan;
  // The focused field is read before the card appears, as the state to compare with afterwards.
  const [aim, focused] = await Promise.all([checkedAim(spot, center, hit), readFocusedElement()]);
  const app = hit?.appName ?? action.frontmostAppAtTurnStart;
  // Nothing below tests for a no, so a refusal has to arrive as a rejection.
  const allowance = await action.confirmOutwardOnScreen({ app, label, sendsTo, focused });
  await action.telegraph('click', aim, displayBounds);
  // Without a card there was no wait for an answer, so the second reading is skipped.
  if (allowance.wasAsked) {
    const [isSameTarget, focusedNow] = await Promise.all([isTargetAt(aim, hit), readFocusedElement()]);
    const isSameDraft = isDeepStrictEqual(asField(focusedNow), asField(focused));
    if (!isSameTarget || !isSameDraft) throw new Error(targetChangedMessage);
  }
  return { aim, allowance };
}

/**
 * Focus outside an editable element becomes null, so moving between two such elements does not
 * count as a changed draft.
 */
function asField(focused: FocusedElement | null): FocusedElement | null {
  return focused?.isEditable ? focused : null;
}
