/*
 * Signs in to the cloud, points the vendor address at it, builds a client for each brain and
 * returns the one asked for, together with the brain state that a test can script.
 */
import type { BrainId } from '@common/brain/brainState';
import { emptyCloudState } from '@common/shell/cloudState';
import { AnthropicKeyBrainClient } from '@main/brain/clients/anthropicKeyBrainClient';
import { OpenAIKeyBrainClient } from '@main/brain/clients/openAIKeyBrainClient';
import { PavuCloudBrainClient } from '@main/brain/clients/pavuCloudBrainClient';
import type { ModelClient } from '@main/brain/modelClient';
import { vi } from 'vitest';
import { standInApiKeys } from '../../cloud/brain/brainRoutes';
import { standInBrain } from '../../cloud/brain/standInBrain';
import { signedInCloud } from '../signedInCloud';

/** A real client of one of the three brains, and the stand-in that answers it. */
export async function brainUnderTest(brainId: BrainId = 'cloud') {
  const cloud = await signedInCloud();
  // Set before the clients are built, so that it holds from their constructors on.
  vi.stubEnv('PAVU_VENDOR_BASE_URL', cloud.webBaseURL);
  const { byokModels } = emptyCloudState;
  // The `Record` type makes the compiler ask for a client here when a `BrainId` is added.
  const clients: Record<BrainId, ModelClient> = {
    cloud: new PavuCloudBrainClient(),
    'anthropic-key': new AnthropicKeyBrainClient(standInApiKeys.anthropic, byokModels.anthropic),
    'openai-key': new OpenAIKeyBrainClient(standInApiKeys.openai, byokModels.openai),
  };
  return { cloud, brain: cloud.stateOf(standInBrain), client: clients[brainId] };
}
