/*
 * Pins the box's rectangle, scale and axis for orbs at various places, and the canvas region
 * derived from the plan. With the margin of 16, the work area leaves x from 16 to 1424 and y from
 * 41 to 884. Most expected corners follow from those edges and the gap of 52 to the orb.
 */
import { describe, expect, it } from 'vitest';
import { clampBoxIntoWorkArea, planSettingsBox } from './boxPlacement';
import { divisionRegionFor } from './division/frames';

const workArea = { x: 0, y: 25, width: 1440, height: 875 };
const dockedOrb = { x: 1394, y: 594 };

describe('the place of the box', () => {
  // Left is 1394 - 52 - 920 = 422; level with the orb would be y 284, but the bottom edge allows
  // 264 at most.
  it.each([
    ['left of the orb', dockedOrb, null, { x: 422, y: 264 }],
    ['below it', { x: 720, y: 100 }, null, { x: 260, y: 152 }],
    ['above it', { x: 720, y: 850 }, null, { x: 260, y: 178 }],
    ['right of it', { x: 200, y: 594 }, null, { x: 252, y: 264 }],
    ['in the middle when no side has room', { x: 720, y: 450 }, null, { x: 260, y: 153 }],
    ['where it was left', dockedOrb, { x: -1300, y: -500 }, { x: 94, y: 94 }],
    ['beside the orb when that would cross the margin', dockedOrb, { x: -1379, y: -500 }, { x: 422, y: 264 }],
  ])('is %s', (_name, orb, offset, corner) => {
    expect(planSettingsBox(orb, workArea, offset).boxRect).toEqual({ ...corner, width: 920, height: 620 });
  });

  it('shrinks to fit a small display', () => {
    const { boxRect, scale } = planSettingsBox({ x: 978, y: 400 }, { x: 0, y: 0, width: 1024, height: 600 }, null);
    // The height decides: 568 / 620 = 0.916, which makes the width 843.
    expect(boxRect).toEqual({ x: 83, y: 16, width: 843, height: 568 });
    expect(scale).toBeCloseTo(0.91613);
  });

  it('has an axis even when the orb is at its very centre', () => {
    expect(planSettingsBox({ x: 720, y: 463 }, workArea, null).axis).toEqual({ x: -1, y: 0 });
  });

  it('stays inside the margin however far it is dragged', () => {
    const dragged = { x: -500, y: 2000, width: 920, height: 620 };
    expect(clampBoxIntoWorkArea(dragged, workArea)).toMatchObject({ x: 16, y: 264 });
  });

  it('gets a canvas with room for its glow and for the mother', () => {
    const plan = planSettingsBox(dockedOrb, workArea, null);
    // The left, top and bottom lie 80 beyond the box; the right edge, 1508, is set by the orb at
    // 1394 instead.
    expect(divisionRegionFor(plan, dockedOrb)).toEqual({ x: 342, y: 184, width: 1166, height: 780 });
  });
});
