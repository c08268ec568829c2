/*
 * Pins the look derived from a spark's id, and both ends of the palette, to exact values.
 */
import { describe, expect, it } from 'vitest';
import { cssColor } from '../color';
import { paletteColorAt, sparkIdentityFor } from './sparkIdentity';

describe('spark identity', () => {
  it('is the same for an id in every run', () => {
    // 0x3dbc / 0xffff is about 0.241; times the five gaps between anchors that is 1.206, a fifth
    // of the way from sky to indigo.
    expect(sparkIdentityFor('abc')).toMatchObject({
      huePosition: 0x3dbc / 0xffff,
      coreCss: 'rgba(148, 203, 255, 1)',
      haloCss: 'rgba(65, 149, 247, 1)',
      swirlPhase: expect.closeTo(15.76),
      swirlSpeed: expect.closeTo(1.028),
      swirlDirection: -1,
      grain: expect.closeTo(0.196),
    });
  });

  it('reaches from cyan to orchid', () => {
    expect(cssColor(paletteColorAt(0).haloColor)).toBe('rgb(63, 214, 245)');
    expect(cssColor(paletteColorAt(1).haloColor)).toBe('rgb(207, 112, 230)');
  });
});
