import { cssColor, type Rgb } from '@common/color';
import { clamp01, fullTurn, lerp } from '@common/numbers';
import { seededRandom } from '@common/seededRandom';
import { CanvasTexture, type Color, SRGBColorSpace, type Texture } from 'three';

const blobPixels = 128;
const glowRingPixels = 512;
const streakCount = 46;
const streakSeed = 7;
const streakColor: Rgb = [1, 0.9, 0.7];

function canvasTexture(size: number, draw: (context: CanvasRenderingContext2D) => void): Texture {
  const canvas = Object.assign(document.createElement('canvas'), { width: size, height: size });
  const context = canvas.getContext('2d');
  if (context) draw(context);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** The material colour under which a white texture looks like one that was painted in `color`. */
export function asTint(color: Color): Color {
  return color.clone().convertSRGBToLinear();
}

/** A soft round spot. Its channels are written in linear light, which makes it deeper than the colour named. */
export function blobTexture({ r, g, b }: Color, innerAlpha: number): Texture {
  return canvasTexture(blobPixels, (context) => {
    const center = blobPixels / 2;
    const gradient = context.createRadialGradient(center, center, 0, center, center, center);
    gradient.addColorStop(0, cssColor([r, g, b], innerAlpha));
    gradient.addColorStop(0.45, cssColor([r, g, b], 0.45 * innerAlpha));
    // A straight fall to nothing would show as a rim once the light is encoded for the screen.
    gradient.addColorStop(0.72, cssColor([r, g, b], 0.11 * innerAlpha));
    gradient.addColorStop(1, cssColor([r, g, b], 0));
    context.fillStyle = gradient;
    context.fillRect(0, 0, blobPixels, blobPixels);
  });
}

/** White-hot at the inner edge and fading outward, with streaks that show it turning. */
export function glowRingTexture({ r, g, b }: Color, innerFraction: number): Texture {
  return canvasTexture(glowRingPixels, (context) => {
    const center = glowRingPixels / 2;
    const gradient = context.createRadialGradient(center, center, center * innerFraction, center, center, center);
    const heated: Rgb = [clamp01(1.15 * r + 0.15), clamp01(1.15 * g + 0.1), clamp01(b + 0.08)];
    gradient.addColorStop(0, cssColor([1, 0.96, 0.86], 0.9));
    gradient.addColorStop(0.14, cssColor(heated, 0.75));
    gradient.addColorStop(0.55, cssColor([r, g, b], 0.35));
    gradient.addColorStop(1, cssColor([0.8 * r, 0.6 * g, 0.5 * b], 0));
    context.fillStyle = gradient;
    context.fillRect(0, 0, glowRingPixels, glowRingPixels);
    drawStreaks(context, center, innerFraction);
  });
}

function drawStreaks(context: CanvasRenderingContext2D, center: number, innerFraction: number): void {
  const random = seededRandom(streakSeed);
  context.globalCompositeOperation = 'lighter';
  for (let streak = 0; streak < streakCount; streak++) {
    const radius = center * lerp(innerFraction, 1, 0.85 * random());
    const start = fullTurn * random();
    context.strokeStyle = cssColor(streakColor, 0.05 + 0.12 * random());
    context.lineWidth = 1 + 3 * random();
    context.beginPath();
    context.arc(center, center, radius, start, start + 0.4 + 1.4 * random());
    context.stroke();
  }
}
