/*
 * Tests the motion of a single avatar by feeding it made-up frames, with no canvas or real clock.
 * The same avatar is watched in one status and then another, and the drawings it gives back are
 * compared.
 */
import type { AgentStatus } from '@common/sparks/agentsState';
import { expect, test } from 'vitest';
import { LivingAvatar } from './livingAvatar';

const box = { x: 0, y: 0, width: 100, height: 100 };
const stepSeconds = 0.05;

/**
 * Frame times start at 0 on each call, but the avatar keeps its eased motion from the call before.
 */
function watch(avatar: LivingAvatar, status: AgentStatus, durationSeconds: number, isStill = false) {
  return Array.from({ length: durationSeconds / stepSeconds }, (_, frame) =>
    avatar.advance({ agentId: 'abc', status }, { seconds: frame * stepSeconds, stepSeconds, isStill }, box, box),
  ).filter((drawing) => drawing !== null);
}

test('a spark that finishes stops turning within about half a second, and flashes a star on its upper rim', () => {
  const avatar = new LivingAvatar();
  expect(watch(avatar, 'working', 1)[0]?.swirl).toBe(1);
  const done = watch(avatar, 'done', 60);
  // Each step leaves exp(-5 * 0.05), about 0.78, of the swirl. After the eleventh, at index 10,
  // about 0.06 is left.
  expect(done[0]?.swirl).toBeGreaterThan(0.7);
  expect(done[10]?.swirl).toBeLessThan(0.1);

  const stars = done.map(({ sparkle }) => sparkle).filter(({ strength }) => strength > 0);
  expect(stars.length / done.length).toBeCloseTo(0.11, 1);
  expect(stars.every(({ angle }) => Math.sin(angle) > 0.4)).toBe(true);
  expect(new Set(stars.map(({ angle }) => angle)).size).toBeGreaterThan(5);
});

test.each(['done', 'needs_you'] as const)('under reduced motion a spark is %s at once, and never moves', (status) => {
  const avatar = new LivingAvatar();
  watch(avatar, 'working', 1, true);
  const drawings = watch(avatar, status, 10, true);
  expect(new Set(drawings.map((drawing) => JSON.stringify(drawing))).size).toBe(1);
  // The still wave of 0.5 times the lean factor of 0.1 gives 0.05.
  expect(drawings[0]?.lean.x).toBe(status === 'done' ? 0 : 0.05);
});

test('an avatar is drawn for as long as its glow reaches into its area', () => {
  const frame = { seconds: 0, stepSeconds, isStill: false };
  const scrolledBy = (y: number) =>
    new LivingAvatar().advance({ agentId: 'abc', status: 'done' }, frame, { ...box, y }, box);
  // The glow reaches 74 from the centre. At 120 it starts at 170 - 74 = 96, inside the area's 100;
  // at 125 it starts at 101.
  expect(scrolledBy(120)).not.toBeNull();
  expect(scrolledBy(125)).toBeNull();
});
