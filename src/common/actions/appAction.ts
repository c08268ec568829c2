import { z } from 'zod';
import { companionActionSchema } from './companionAction';
import { integrationActionSchema } from './integrationAction';
import { meetingsActionSchema } from './meetingsAction';
import { memoryActionSchema } from './memoryAction';
import { onboardingActionSchema } from './onboardingAction';
import { permissionActionSchema } from './permissionAction';
import { shellActionSchema } from './shellAction';
import { sparksActionSchema } from './sparksAction';
import { whisperActionSchema } from './whisperAction';

/** A one-way request from any page. Its outcome shows in the next state; one that does not parse is dropped. */
export const appActionSchema = z.discriminatedUnion('type', [
  shellActionSchema,
  companionActionSchema,
  memoryActionSchema,
  permissionActionSchema,
  onboardingActionSchema,
  meetingsActionSchema,
  whisperActionSchema,
  integrationActionSchema,
  sparksActionSchema,
]);
export type AppAction = z.infer<typeof appActionSchema>;
