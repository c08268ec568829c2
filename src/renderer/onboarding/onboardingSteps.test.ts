/*
 * Checks which steps the wizard has, how a position is read and when the brain step lets the user
 * go on.
 */
import { type CompanionState, emptyCompanionState } from '@common/companion/companionState';
import { expect, it } from 'vitest';
import { onboardingStepsFor, stepAt } from './onboardingSteps';

const { cloud, brain } = emptyCompanionState;
/**
 * One allowed provider is enough to bring in the brain step.
 */
const withOwnKeys: CompanionState = {
  ...emptyCompanionState,
  cloud: { ...cloud, allowedApiKeyProviders: { anthropic: false, openai: true } },
};

// Position 3 follows sign-in, abilities and permissions, so it shows whether the brain step was
// inserted. Position 9 is past the end of both lists.
it('has a brain step only where own keys are allowed, and reads a position past the end as the last step', () => {
  const idsAt = (position: number) =>
    [emptyCompanionState, withOwnKeys].map((state) => stepAt(onboardingStepsFor(state), position).id);
  expect(idsAt(3)).toEqual(['mic-check', 'brain']);
  expect(idsAt(9)).toEqual(['tour', 'tour']);
});

it.each([
  ['cloud', true],
  ['anthropic-key', true],
  ['openai-key', false],
] as const)('with only an Anthropic key, lets the %s brain go on: %s', (preferredBrainId, canContinue) => {
  // Only the Anthropic key is set, so choosing the OpenAI brain has to block.
  const apiKeys = { ...brain.apiKeys, anthropic: { isSet: true, lastFour: '1234' } };
  const state = { ...withOwnKeys, brain: { ...brain, preferredBrainId, apiKeys } };
  expect(stepAt(onboardingStepsFor(state), 3).canContinue(state)).toBe(canContinue);
});
