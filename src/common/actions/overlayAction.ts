/*
 * Checks what the overlay windows send, in two unions that are joined at the end. One holds
 * actions that concern the companion as a whole, the other those that matter to the sending window
 * alone. Each half exports its own type, so a handler can accept just its part.
 */
import { z } from 'zod';
import { falseUnlessTrue } from '../fieldSchemas';
import { action } from './action';

/** What the user did to the orb, the settings box or a drawing. */
const overlayCompanionActionSchema = z.discriminatedUnion('type', [
  action('welcomeAnimationFinished'),
  action('toggleSettingsBox'),
  action('closeSettingsBox'),
  action('settingsBoxSettled'),
  action('openAgent', { agentId: z.string() }),
  action('orbDropped', { globalX: z.number(), globalY: z.number() }),
  action('drawingClosed', { id: z.string() }),
  action('askFollowUp', { text: z.string() }),
  action('drawingMoved', { id: z.string(), dx: z.number(), dy: z.number(), isTurned: falseUnlessTrue }),
]);
export type OverlayCompanionAction = z.infer<typeof overlayCompanionActionSchema>;

/** What concerns only the window that sent it. */
const overlayWindowActionSchema = z.discriminatedUnion('type', [
  action('overlayReady'),
  action('setMouseInteractive', { isInteractive: z.boolean() }),
  action('setKeyboardWanted', { isWanted: z.boolean() }),
  action('settingsBoxClosed'),
]);
export type OverlayWindowAction = z.infer<typeof overlayWindowActionSchema>;

/**
 * Zod finds the member by `type` across both nested unions, so a name may not occur in both.
 */
export const overlayActionSchema = z.discriminatedUnion('type', [
  overlayCompanionActionSchema,
  overlayWindowActionSchema,
]);
export type OverlayAction = z.infer<typeof overlayActionSchema>;
