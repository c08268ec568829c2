import type { GlobalPoint, GlobalRect } from '@common/geometry/spaces';
import { z } from 'zod';
import type { ScreenCapture } from '../capture/screenCapture';

/** PowerShell prints a list of one as its only item, and an empty list as nothing. */
function listOf<Item extends z.ZodType>(item: Item) {
  return z.preprocess((value) => [value ?? []].flat(), z.array(item));
}

const box = { x: z.number(), y: z.number(), w: z.number(), h: z.number() };

export const rectSchema = z.object({ x: z.number(), y: z.number(), width: z.number(), height: z.number() });

export const controlsSchema = listOf(
  z
    .object({ role: z.string(), name: z.string(), ...box })
    .transform(({ role, name, x, y, w, h }) => ({ role, name, frame: { x, y, width: w, height: h } })),
);

export const recognizedTextSchema = z.object({
  width: z.number().default(0),
  height: z.number().default(0),
  lines: listOf(z.object({ text: z.string(), confidence: z.number(), ...box })).default([]),
});

export const focusedElementSchema = z.object({
  appName: z.string(),
  role: z.string().nullable(),
  isEditable: z.boolean(),
  value: z.string().nullable(),
  label: z.string().nullable(),
  isSecure: z.boolean(),
});

const namedElement = { role: z.string(), name: z.string() };

export const elementHitSchema = z.object({
  appName: z.string().nullable(),
  pid: z
    .number()
    .nullable()
    .transform((pid) => pid || null),
  hit: z.object(namedElement),
  control: z
    .object({ ...namedElement, frame: rectSchema, canPress: z.boolean() })
    .nullable()
    .catch(null),
  /** Null when no press was asked for, or there was no control to press. */
  pressed: z.boolean().nullable(),
});

export interface ControlRecord {
  /** A role word of the screen map. */
  role: string;
  name: string;
  frame: GlobalRect;
}

/** Boxes are in pixels of the image that was read, which is `width` by `height`. */
export type RecognizedText = z.infer<typeof recognizedTextSchema>;

/** The element with keyboard focus. Its `value` is null when it is secure, too long or no text field. */
export type FocusedElement = z.infer<typeof focusedElementSchema>;

/** The element under a point, and the control that would take a click there, with its frame in global points. */
export type ElementHit = z.infer<typeof elementHitSchema>;

/** What one kind of desktop can tell about the apps on its screen. Every member may fail. */
export interface ScreenProbes {
  frontAppName(): Promise<string | null>;
  frontWindow(): Promise<GlobalRect | null>;
  frontWindowTitle(): Promise<string | null>;
  focusedElement(): Promise<FocusedElement | null>;
  hitTest(point: GlobalPoint, shouldPress: boolean): Promise<ElementHit | null>;
  readControls(capture: ScreenCapture): Promise<ControlRecord[]>;
  readText(capture: ScreenCapture): Promise<RecognizedText | null>;
}
