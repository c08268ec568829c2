/*
 * Checks the requests sent during onboarding. The tour has a single action whose `command` must be
 * listed in `tourCommands`, so a new command is added to that list and not here.
 */
import { z } from 'zod';
import { trueUnlessFalse } from '../fieldSchemas';
import { tourCommands } from '../onboarding/tourState';
import { action } from './action';

export const onboardingActionSchema = z.discriminatedUnion('type', [
  action('setOnboardingStep', { step: z.number() }),
  action('completeOnboarding', { withTour: trueUnlessFalse }),
  action('startMicCheck'),
  action('stopMicCheck'),
  action('prepareTourVoice'),
  action('tour', { command: z.enum(tourCommands) }),
]);
export type OnboardingAction = z.infer<typeof onboardingActionSchema>;
