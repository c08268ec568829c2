import { z } from 'zod';

/** Holds `BrowserSettings` as JSON. */
export const browserSettingsVariable = 'PAVU_BROWSER_SETTINGS';

const displaySchema = z.object({
  x: z.number().default(0),
  y: z.number().default(0),
  width: z.number(),
  height: z.number(),
  scaleFactor: z.number().default(1),
});

const settingsSchema = z.object({
  /** The first is the primary one. */
  displays: z
    .array(displaySchema)
    .min(1)
    .prefault([{ width: 1440, height: 900 }]),
  appearance: z.enum(['light', 'dark']).default('light'),
  isReducedMotion: z.boolean().default(false),
  /** A limit on the pages' animation frames, which are costly without a graphics card. */
  framesPerSecond: z.number().positive().optional(),
  isHeadless: z.boolean().default(true),
  /** The system that the app believes it runs on. Under "linux" it runs no script that would reach the real screen. */
  os: z.enum(['darwin', 'win32', 'linux']).default('linux'),
  /** The app believes that it is an installed one. */
  isPackaged: z.boolean().default(false),
  /** Takes the place of the user's home folder, for the app's data too. */
  homeFolder: z.string().optional(),
  /** A WAV file that the microphone hears from its start whenever it is opened. */
  microphoneFile: z.string().optional(),
  /** The pages reach nothing beyond this machine, so no model weights are downloaded. */
  isOffline: z.boolean().default(false),
  /** Opens Chromium's debugging port, so that a test can look into the pages. */
  isInspectable: z.boolean().default(false),
});

export type BrowserSettings = z.output<typeof settingsSchema>;
export type BrowserSettingsInput = z.input<typeof settingsSchema>;

export function readBrowserSettings(): BrowserSettings {
  return settingsSchema.parse(JSON.parse(process.env[browserSettingsVariable] || '{}'));
}
