/*
 * Sharpens a rough pointing position by cropping the screen around it, asking a fast model for the
 * target's pixel in the crop, and mapping that pixel back to global points. The whole trip shares
 * one time budget, and whatever goes wrong ends in null, so the caller can keep its rough point.
 * Overruns are counted in state kept per desktop, and two in a row start a pause. That pause is
 * enforced by `shouldRefine` alone, so callers must ask it before they start a refinement.
 */
import { minuteMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { distanceToRect, rectAroundWithin, type Size } from '@common/geometry/rect';
import { type GlobalPoint, type GlobalRect, type ScreenshotPoint, screenshotToGlobal } from '@common/geometry/spaces';
import { imageBlock, jpegImage, textBlock, textOf } from '@main/brain/messages';
import type { BrainRequest, ModelClient } from '@main/brain/modelClient';
import { oncePerDesktop } from '@main/shell/oncePerDesktop';
import { Timer } from '@main/shell/timing';
import type { DesktopImage } from '@platform/api/displays';
import { z } from 'zod';
import { captureRegion } from '../capture/regionCapture';
import type { ScreencaptureRun } from '../macos/screencapture';
import { screenProbes } from '../probes/screenProbes';

const cropSizePoints = 320;
const cropJPEGQuality = 88;
/**
 * The capture may take longer than the whole budget of 1200 ms, which is why the budget is checked
 * again once the crop is there.
 */
const cropRun: ScreencaptureRun = { folderPrefix: 'pavu-refine-', fileName: 'crop.png', timeoutMs: 1500 };
const refineBudgetMs = 1200;
const timeoutsBeforeBackingOff = 2;
const backOffMs = 10 * minuteMs;
const maximumAnswerTokens = 40;
const minimumLabelLength = 2;
/**
 * The word boundaries matter: "app" is passed over, but "apple logo" is not.
 */
const largeTargetPattern =
  /\b(?:window|app|page|screen|side ?bar|panel|dialog|toolbar|tab bar|document|section|area|list|editor|desktop)\b/i;

/**
 * An answer with `notFound` true fails here even if it also carries coordinates, and so do
 * coordinates given as strings.
 */
const foundSchema = z.object({ x: z.number(), y: z.number(), notFound: z.literal(false).nullish() });

/**
 * `backOffUntil` starts at 0, a time long past, so refining is allowed from the start.
 */
const overruns = oncePerDesktop(() => ({ consecutiveTimeouts: 0, backOffUntil: 0 }));

interface Refinement {
  globalPoint: GlobalPoint;
  /** The target as it looks on screen. */
  label: string;
  display: GlobalRect;
  modelClient: ModelClient;
}

/** A large target is hit well enough without a second look. */
export function shouldRefine(label: string | null | undefined): label is string {
  if (!label || label.trim().length < minimumLabelLength || largeTargetPattern.test(label)) return false;
  return Date.now() >= overruns().backOffUntil;
}

/** Shows the brain a sharp crop around its rough point and asks for the exact one. Null keeps the rough point. */
export async function refinePointWithZoom(refinement: Refinement): Promise<GlobalPoint | null> {
  if (!screenProbes()) return null;
  const { globalPoint, label, display, modelClient } = refinement;
  const startedAt = Date.now();
  const budget = new AbortController();
  const budgetTimer = new Timer();
  // The timer starts before the capture, so a slow capture leaves the model less time.
  budgetTimer.start(refineBudgetMs, () => budget.abort());

  let crop: DesktopImage | null = null;
  try {
    // The region may be smaller than 320 points a side on a small display, and near an edge the
    // rough point is not at its centre. The mapping back therefore uses the region and not the
    // rough point.
    const region = rectAroundWithin(globalPoint, { width: cropSizePoints, height: cropSizePoints }, display);
    crop = await captureRegion(region, cropRun);
    // A budget spent on the capture alone is not counted as an overrun, as the model was never
    // asked.
    if (!crop || budget.signal.aborted) return null;

    const { content } = await modelClient.streamMessage(requestFor(crop, label, budget.signal));
    // The model may wrap its JSON in prose, so the first pair of braces without nested ones is
    // taken.
    const braces = /\{[^{}]*\}/.exec(textOf(content));
    if (!braces) return null;
    const pixel = pixelIn(JSON.parse(braces[0]), crop);
    // Any parsed answer in time ends the row of overruns, even "not found" or a pixel outside the
    // crop. Text without braces or with broken JSON leaves the count as it was.
    overruns().consecutiveTimeouts = 0;
    if (!pixel) return null;

    const sizes = `${crop.width}x${crop.height} px, ${region.width}x${region.height} pt`;
    console.log(`🎯 Zoom-refined "${label}" in ${Date.now() - startedAt} ms (${sizes})`);
    // The region stands in for the display and the crop for its screenshot, which takes care of
    // the display's scale: pixel 40 of 640 across 320 points is 20 points from the region's left
    // edge.
    return screenshotToGlobal(pixel, {
      displayBounds: region,
      screenshotWidth: crop.width,
      screenshotHeight: crop.height,
    });
  } catch (error) {
    // An abort with a crop in hand means that time ran out while waiting for the model.
    if (crop && budget.signal.aborted) countOverrun();
    else console.warn('⚠️ Zoom-refine failed:', errorMessage(error));
    return null;
  } finally {
    budgetTimer.stop();
  }
}

function requestFor(crop: DesktopImage, label: string, signal: AbortSignal): BrainRequest {
  const image = imageBlock(jpegImage(crop.toJPEG(cropJPEGQuality)));
  const question = textBlock(
    `This crop is ${crop.width}x${crop.height} pixels. Return the exact center pixel of "${label}" in this crop ` +
      `as JSON {"x":number,"y":number}, or {"notFound":true} if it isn't in the crop.`,
  );
  return {
    system: 'You find one UI element in a cropped screenshot and answer with JSON only.',
    messages: [{ role: 'user', content: [image, question] }],
    tools: [],
    maxTokens: maximumAnswerTokens,
    tier: 'fast',
    signal,
  };
}

/**
 * The crop's edges count as inside, so x may equal the width.
 */
function pixelIn(answer: unknown, { width, height }: Size): ScreenshotPoint | null {
  const pixel = foundSchema.safeParse(answer).data;
  return pixel && distanceToRect(pixel, { x: 0, y: 0, width, height }) === 0 ? pixel : null;
}

function countOverrun(): void {
  const state = overruns();
  state.consecutiveTimeouts++;
  if (state.consecutiveTimeouts < timeoutsBeforeBackingOff) return;
  // Starting again from zero means that it takes two new overruns after the pause to bring on the
  // next one.
  state.consecutiveTimeouts = 0;
  state.backOffUntil = Date.now() + backOffMs;
  console.log('🎯 Zoom-refine keeps running out of time; pausing it for 10 minutes');
}
