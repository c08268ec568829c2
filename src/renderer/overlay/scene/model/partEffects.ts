import { secondMs } from '@common/durations';
import { easeInOutCubic } from '@common/easing';
import { type Color, Vector3 } from 'three';
import type { MoveEffect, SceneEffects } from '../sceneEffects';
import { parseColor } from './partMaterials';
import { type PartView, type PartViews, quaternionFromDegrees } from './partView';

type Recolor = SceneEffects['recolors'][number];

interface Paint {
  color: Color;
  order: number;
}

/** Recolours are played on every frame; their text is read only once. */
const parsedColors = new WeakMap<Recolor, Color | null>();

/** Plays the moves, recolours and label changes whose time has come. True while one waits or still glides. */
export function applyEffects(effects: SceneEffects, views: PartViews, now: number, isReducedMotion: boolean): boolean {
  let isMoving = false;
  function playDue<Effect extends { target: string; startMs: number }>(
    list: Effect[],
    play: (view: PartView, effect: Effect, order: number) => void,
  ): void {
    for (const [order, effect] of list.entries()) {
      const view = views.get(effect.target);
      if (!view) continue;
      if (now < effect.startMs) isMoving = true;
      else play(view, effect, order);
    }
  }

  // Each move starts from where those before it have the part now, so overlapping moves blend without a jump.
  forgetMoves(effects.moves, views);
  playDue(effects.moves, (view, move) => {
    const isInstant = isReducedMotion || move.secs <= 0;
    const progress = isInstant ? 1 : Math.min(1, (now - move.startMs) / (move.secs * secondMs));
    glide(view, move, easeInOutCubic(progress));
    if (progress < 1) isMoving = true;
  });
  const paints = new Map<PartView, Paint>();
  playDue(effects.recolors, (view, recolor, order) => {
    const color = colorOf(recolor);
    if (color) paints.set(view, { color, order });
  });
  repaint(views, paints);
  playDue(effects.labels, (view, { text }) => {
    view.label = text;
  });
  return isMoving;
}

/** Rests each moved part where its move will leave it, one move after another, for the caller to look at. */
export function* rehearseMoves(moves: MoveEffect[], views: PartViews): Generator<{ view: PartView; endMs: number }> {
  forgetMoves(moves, views);
  for (const move of moves) {
    const view = views.get(move.target);
    if (!view) continue;
    glide(view, move, 1);
    view.rest();
    yield { view, endMs: move.startMs + move.secs * secondMs };
  }
}

function forgetMoves(moves: MoveEffect[], views: PartViews): void {
  for (const { target } of moves) views.get(target)?.forgetMoves();
}

function glide(view: PartView, { to, rotation }: MoveEffect, share: number): void {
  if (to?.length === 3) view.basePosition.lerp(new Vector3(...to), share);
  if (rotation) view.baseQuaternion.slerp(quaternionFromDegrees(rotation), share);
}

function colorOf(recolor: Recolor): Color | null {
  if (!parsedColors.has(recolor)) parsedColors.set(recolor, parseColor(recolor.color));
  return parsedColors.get(recolor) ?? null;
}

/** Each part takes the latest of its own paint and its ancestors'. Parents come before their children in `views`. */
function repaint(views: PartViews, paints: Map<PartView, Paint>): void {
  for (const view of views.values()) {
    const paint = paints.get(view);
    if (!paint) continue;
    view.repaint(paint.color);
    for (const child of view.children) if ((paints.get(child)?.order ?? -1) < paint.order) paints.set(child, paint);
  }
}
