/*
 * Paints one frame of the map onto a canvas, from nothing but the frame it is given. A dim
 * vignette goes down first; then each region gets a curved tendril from the core and its
 * constellation, and the core comes last, over the tendrils' inner ends. Every light is added to
 * what lies below it. A region's colour and strength are worked out once per frame and shared by
 * its tendril and constellation. Motion derives from `time` alone, so equal frames give equal
 * pictures.
 */
import { cssColor, hexToRgb, mixColors, type Rgb } from '@common/color';
import { lerpPoint, type Point } from '@common/geometry/point';
import type { Size } from '@common/geometry/rect';
import { clamp01 } from '@common/numbers';
import type { Place } from '@common/places/place';
import { fullnessOf, type ShapeNode, shapeFor } from './constellation';
import { coreOf, type Region } from './regions';
import { hash } from './seededRandom';

const violet = hexToRgb('#8b6cff');
const sky = hexToRgb('#8fd0ff');
const amber = hexToRgb('#ff9f3f');
const ash = hexToRgb('#acaac8');
const coreWhite = hexToRgb('#ece4ff');

const tendrilBend = 0.12;
const pulseTripMs = 1900;
const pulseRadius = 10;
/**
 * Milliseconds for each radian of a sine, so a full cycle takes about 6.28 times as long: roughly
 * 16 s here, 9 s for the twinkle and 11 s for the core.
 */
const breathMsPerRadian = 2600;
const twinkleMsPerRadian = 1400;
const coreBreathMsPerRadian = 1800;

export interface MindFrame extends Size {
  regions: readonly Region[];
  selectedId: string | null;
  hoveredId: string | null;
  time: number;
  isStill: boolean;
}

/** How one place shines in this frame. */
interface Light {
  color: Rgb;
  /** Above 1 under the pointer, below 1 while another place is open. */
  focus: number;
  /**
   * Already multiplied by `focus`, and can pass 1: a place of brightness 1 under the pointer has
   * 1.15. `rgba` clamps the resulting alpha.
   */
  strength: number;
  /**
   * False for a dark place even when the rest of the frame moves.
   */
  isMoving: boolean;
}

type Context = CanvasRenderingContext2D;
/**
 * The offset runs from 0 at the centre of a spot to 1 at its rim.
 */
type ColorStop = [offset: number, color: Rgb, alpha: number];

export function drawMind(context: Context, frame: MindFrame): void {
  context.clearRect(0, 0, frame.width, frame.height);
  drawVignette(context, frame);

  // Adding the lights makes crossing glows brighter instead of covering one another. The context
  // keeps this mode between calls, so it is set back at the end; otherwise the next frame's
  // vignette would be added too.
  context.globalCompositeOperation = 'lighter';
  for (const region of frame.regions) {
    const light = lightOf(region.place, frame);
    drawTendril(context, region, light, frame);
    drawConstellation(context, region, light, frame);
  }
  drawCore(context, frame);
  context.globalCompositeOperation = 'source-over';
}

/**
 * A dark place ignores its warmth and turns ash.
 */
function colorOf({ isDark, warmth }: Place): Rgb {
  return isDark ? ash : mixColors(mixColors(violet, sky, 0.5), amber, warmth);
}

/**
 * While a place is open, hovering changes nothing here: the open one keeps 1 and the others get
 * 0.5.
 */
function focusOf({ id }: Place, { selectedId, hoveredId }: MindFrame): number {
  if (selectedId) return id === selectedId ? 1 : 0.5;
  return id === hoveredId ? 1.15 : 1;
}

/**
 * For example, a lit place of brightness 0.5 has 0.12 + 0.44 = 0.56, and 0.28 while another place
 * is open. The 0.12 keeps a lit place of brightness 0 visible.
 */
function lightOf(place: Place, frame: MindFrame): Light {
  const focus = focusOf(place, frame);
  const strength = (place.isDark ? 0.55 : 0.12 + place.brightness * 0.88) * focus;
  return { color: colorOf(place), focus, strength, isMoving: !frame.isStill && !place.isDark };
}

function drawVignette(context: Context, { width, height }: Size): void {
  const [x, y] = [width / 2, height / 2];
  const gradient = context.createRadialGradient(
    x,
    y,
    Math.min(width, height) * 0.15,
    x,
    y,
    Math.max(width, height) * 0.75,
  );
  gradient.addColorStop(0, 'rgba(24, 20, 48, 0.55)');
  gradient.addColorStop(1, 'rgba(7, 8, 15, 0)');
  context.fillStyle = gradient;
  context.fillRect(0, 0, width, height);
}

function drawTendril(context: Context, region: Region, { color, focus, strength }: Light, frame: MindFrame): void {
  const { place } = region;
  const core = coreOf(frame);
  const middle = lerpPoint(core, region, 0.5);
  // Shifts the midpoint at right angles to the line by 12% of its length. A region 100 px right of
  // the core gets its control point 12 px above the middle, so all tendrils curve the same way
  // round.
  const bend = { x: middle.x + (region.y - core.y) * tendrilBend, y: middle.y - (region.x - core.x) * tendrilBend };

  // Focus counts twice for a lit place, since `strength` holds it as well. At brightness 0.5 the
  // alpha is about 0.26, and about 0.09 while another place is open.
  context.strokeStyle = rgba(color, (place.isDark ? 0.22 : 0.1 + strength * 0.28) * focus);
  context.lineWidth = place.isDark ? 0.9 : 1 + fullnessOf(place);
  context.beginPath();
  context.moveTo(core.x, core.y);
  context.quadraticCurveTo(bend.x, bend.y, region.x, region.y);
  context.stroke();

  if (!place.isWorking || frame.isStill) return;
  // The fraction of the trip from core to region, starting over every 1900 ms. The hash shifts
  // each place's start so that pulses don't run in step: with a shift of 0.2, time 3800 gives 2.2
  // and thus 0.2.
  const along = (frame.time / pulseTripMs + hash(place.id)) % 1;
  // Interpolating twice with the same fraction gives the point on the very quadratic curve stroked
  // above, so the pulse stays on its tendril.
  const pulse = lerpPoint(lerpPoint(core, bend, along), lerpPoint(bend, region, along), along);
  drawSpot(context, pulse, pulseRadius, [[0, sky, 0.9]]);
}

function drawConstellation(context: Context, region: Region, light: Light, { time }: MindFrame): void {
  const { place, r } = region;
  const { color, strength, isMoving } = light;
  const { nodes, links } = shapeFor(place);
  // Shape nodes lie within the unit circle, so scaling by `r` keeps their centres inside the
  // region.
  const pointOf = (node: ShapeNode) => ({ x: region.x + node.x * r, y: region.y + node.y * r });

  // The hash, spread over almost a full turn, keeps the places from breathing in unison.
  const breath = isMoving ? Math.sin(time / breathMsPerRadian + hash(place.id) * 6) * 0.08 : 0;
  drawSpot(context, region, r * 1.6, [[0, color, 0.16 * strength + breath * 0.02]]);

  context.strokeStyle = rgba(color, 0.1 + strength * 0.22);
  context.lineWidth = 0.7;
  context.beginPath();
  // All links go into one path that is stroked once, so where they cross the line does not get
  // brighter.
  for (const [from, to] of links) {
    const [start, end] = [pointOf(from), pointOf(to)];
    context.moveTo(start.x, start.y);
    context.lineTo(end.x, end.y);
  }
  context.stroke();

  const nodeScale = place.isDark ? 0.7 : 0.7 + place.brightness * 0.5;
  for (const node of nodes) {
    // Swings between 0.7 and 1 times the strength, so twinkling only dims a node. Each node's own
    // phase keeps them out of step.
    const shine = strength * (isMoving ? 0.85 + Math.sin(time / twinkleMsPerRadian + node.phase) * 0.15 : 1);
    drawSpot(context, pointOf(node), node.size * nodeScale * 3, [
      [0, color, 0.9 * shine],
      [0.35, color, 0.35 * shine],
    ]);
  }
}

function drawCore(context: Context, frame: MindFrame): void {
  const breath = frame.isStill ? 1 : 1 + Math.sin(frame.time / coreBreathMsPerRadian) * 0.04;
  // On a 920 × 560 map this is 33.6 px before breathing, and the glow reaches 3.2 times as far,
  // about 108 px.
  const radius = Math.min(frame.width, frame.height) * 0.06 * breath;
  drawSpot(context, coreOf(frame), radius * 3.2, [
    [0, coreWhite, 0.95],
    [0.18, violet, 0.75],
    [0.5, sky, 0.18],
  ]);
}

/** A round light that fades out in its last colour: a canvas would fade "transparent" through black. */
function drawSpot(context: Context, { x, y }: Point, radius: number, stops: ColorStop[]): void {
  const gradient = context.createRadialGradient(x, y, 0, x, y, radius);
  for (const [offset, color, alpha] of stops) gradient.addColorStop(offset, rgba(color, alpha));
  gradient.addColorStop(1, rgba(stops.at(-1)?.[1] ?? sky, 0));
  context.fillStyle = gradient;
  // The square just encloses the circle. Its corners lie beyond the last stop and take that stop's
  // colour, which has alpha 0.
  context.fillRect(x - radius, y - radius, radius * 2, radius * 2);
}

function rgba(color: Rgb, alpha: number): string {
  return cssColor(color, clamp01(alpha));
}
