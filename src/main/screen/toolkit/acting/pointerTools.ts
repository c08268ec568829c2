/*
 * Carries out the click and scroll tools. Both turn the brain's input into a global point through
 * the shown screens, keep that point on the display it was captured from, telegraph it on screen
 * and then act, all inside the frame's runAction. A click takes more steps: it looks up the
 * element under the point, asks for consent if the click reaches outward, snaps to the control it
 * found, and words the result from what the click did. Clicks that land close together share one
 * counter, which feeds a hint back to the brain.
 */
import { distance } from '@common/geometry/point';
import type { GlobalPoint } from '@common/geometry/spaces';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';
import { outwardClickOf } from '../../consent/outwardActions';
import { scrollAt } from '../../input/mouse';
import { elementAtPoint } from '../../probes/elementHit';
import { readFocusedElement } from '../../probes/frontApp';
import type { ElementHit } from '../../probes/probeRecords';
import { formatPoint } from '../formatPoint';
import type { ShownScreens, ToolPoint } from '../shownScreens';
import type { ActingFrame } from './actingFrame';
import type { Action } from './action';
import { keepOnDisplay, snapToControl } from './clickAim';
import { describeHit, describeOutcome, outcomeForLog, repeatedClickHint } from './clickReport';
import { performClick } from './performClick';
import { RepeatCounter } from './repeatCounter';

/**
 * The comparison is strict: aims 13 apart count as the same spot, aims exactly 14 apart do not.
 */
const repeatedClickRadius = 14;
const defaultScrollAmount = 5;

type ClickInput = ToolInput<'click'>;

export class PointerTools {
  private readonly recentClicks = new RepeatCounter<GlobalPoint>(
    (first, second) => distance(first, second) < repeatedClickRadius,
  );

  constructor(
    private readonly frame: ActingFrame,
    private readonly screens: ShownScreens,
  ) {}

  async click(input: ClickInput): Promise<ToolResult> {
    // Checked before anything is resolved or announced, so a refused click leaves no trace on
    // screen.
    const refusal = this.frame.fileManagerRefusal();
    if (refusal) return refusal;

    const { button = 'left', double_click: isDoubleClick = false } = input;
    const point = this.screens.pointInput(input, 'click');
    const description = describeTarget(input);
    const summary = `${isDoubleClick ? 'Double-click' : 'Click'} ${description}`;
    return this.frame.runAction(summary, async (action) => {
      const { displayBounds } = point.capture;
      const spot = keepOnDisplay(point.global, displayBounds);
      const hit = await elementAtPoint(spot);
      // Awaited before the telegraph and the press, so a rejection here ends the action with
      // nothing clicked.
      await confirmIfOutward(action, input, point, hit);

      // The lookup used the unsnapped spot; only from here on does the aim move to the control.
      const aim = snapToControl(spot, hit?.control ?? null, displayBounds);
      await action.telegraph('click', aim, displayBounds);
      const outcome = await performClick(action, { aim, displayBounds, button, isDoubleClick, hit });

      const target = describeHit(hit);
      const landing = outcome.landed ? formatPoint(outcome.landed) : 'an unknown spot';
      console.log(
        `🖱️ ${summary} (${button}): screenshot ${formatPoint(point.screenshot)} → global ${formatPoint(aim)} in ` +
          `${hit?.appName ?? 'an unknown app'}, landed at ${landing} on ${target}: ${outcomeForLog(outcome)}`,
      );
      // Counts the snapped aim, so different points that snap to one place on a control still
      // count as repeats.
      const hint = repeatedClickHint(this.recentClicks.count(aim));
      return `Clicked ${description} (${target}). ${describeOutcome(outcome, hit)} Call look_at_screen to see the result.${hint}`;
    });
  }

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

function describeTarget({ target_description: description, ref, x, y }: ClickInput): string {
  // An empty description falls through to the ref, and without a ref to the coordinates, as in
  // "(120, 40)".
  return description || (ref ? `item ${ref}` : `(${x}, ${y})`);
}

async function confirmIfOutward(action: Action, input: ClickInput, { item }: ToolPoint, hit: ElementHit | null) {
  const label = outwardClickOf([hit?.control?.name, hit?.hit.name, item?.text], input.target_description);
  if (!label) return;
  const app = hit?.appName ?? action.frontmostAppAtTurnStart;
  // The focus is read only once a label was found, so ordinary clicks do not wait for that probe.
  await action.confirmOutwardOnScreen({ app, label, sendsTo: input.sends_to, focused: await readFocusedElement() });
}
