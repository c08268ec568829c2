import type { Point } from '@common/geometry/point';
import { containsPoint, inflateRect, type Rect, type Size, shiftInto } from '@common/geometry/rect';

const orbClearance = 40;
const orbOverhang = 22;
const screenInset = 16;
const coachGap = 14;
const daughterClearance = 28;

/** The chip's top-left corner: beside the part of the box that is being explained, or else above the orb. */
export function placeChip(home: Point, display: Size, chip: Size, coach: Rect | null): Point {
  const wanted = coach ? besideCoach(coach, chip) : besideOrb(home, display, chip);
  const room = inflateRect({ x: 0, y: 0, width: display.width, height: display.height }, -screenInset);
  const { x, y } = shiftInto({ ...wanted, ...chip }, room);
  return { x, y };
}

/** The last step has the user look at a spark's orb, which settles right where the chip stands. */
export function clearOfDaughter(place: Point, daughter: Point, display: Size, chip: Size): Point {
  if (!containsPoint(inflateRect({ ...place, ...chip }, daughterClearance / 2), daughter)) return place;
  const isOnRight = daughter.x > display.width / 2;
  return { ...place, x: daughter.x + (isOnRight ? -daughterClearance - chip.width : daughterClearance) };
}

function besideCoach(coach: Rect, chip: Size): Point {
  const leftOf = coach.x - chip.width - coachGap;
  return {
    x: leftOf >= screenInset ? leftOf : coach.x + coach.width + coachGap,
    y: coach.y + (coach.height - chip.height) / 2,
  };
}

function besideOrb(home: Point, display: Size, chip: Size): Point {
  const above = home.y - orbClearance - chip.height;
  return {
    x: home.x > display.width / 2 ? home.x + orbOverhang - chip.width : home.x - orbOverhang,
    y: above > screenInset ? above : home.y + orbClearance,
  };
}
