/*
 * Decides which brain is active and keeps the brain part of the store up to date. Changes to the
 * preferred brain or to a key end in recomputeBrain, which resolves the choice again from the
 * account, the cloud state and the stored keys, then emits recomputed. A model override skips that
 * step, because buildActiveModelClient reads the overrides from the store whenever it builds a
 * client.
 */
import { EventEmitter } from 'node:events';
import type { ApiKeySaveResult, BrainId, BrainState } from '@common/brain/brainState';
import { errorMessage } from '@common/errors';
import type { ApiKeyProvider } from '@common/shell/apiKeys';
import { cutTo } from '@common/text';
import { buildModelClient, resolveActiveBrain } from '@main/brain/brainChoice';
import { spokenHintForUnavailableBrain } from '@main/brain/brainErrors';
import { validateApiKey } from '@main/brain/keyCheck';
import type { ModelClient } from '@main/brain/modelClient';
import { clearApiKey, describeApiKeys, getApiKey, setApiKey } from '@main/shell/apiKeyStore';
import { setSetting } from '@main/shell/settingsStore';
import type { CompanionParts } from '../companionParts';

const maximumModelNameLength = 100;
const modelOverrideSettings = { anthropic: 'anthropicModelOverride', openai: 'openaiModelOverride' } as const;

/** Which brain thinks, and with which of the user's own keys and models. */
export class BrainSettings extends EventEmitter<{ recomputed: [] }> {
  constructor(private readonly parts: CompanionParts<'store'>) {
    super();
  }

  /** What Pavu says when it is asked something and has no brain. */
  get unavailableHint(): string {
    // With no reason recorded, the hint is the one for a missing key.
    return spokenHintForUnavailableBrain[this.brain.unavailableReason ?? 'needs-key'];
  }

  buildActiveModelClient(): ModelClient | null {
    const { activeBrainId, modelOverrides } = this.brain;
    if (!activeBrainId) return null;
    // The user's own model name wins for each provider, and a null override falls through to the
    // one in the cloud state.
    const { byokModels } = this.parts.store.getState().cloud;
    return buildModelClient(activeBrainId, {
      anthropic: modelOverrides.anthropic ?? byokModels.anthropic,
      openai: modelOverrides.openai ?? byokModels.openai,
    });
  }

  recomputeBrain(): void {
    const { account, cloud, brain } = this.parts.store.getState();
    const active = resolveActiveBrain({
      isSignedIn: account.isSignedIn,
      cloud,
      preferredBrainId: brain.preferredBrainId,
      hasApiKey: (provider) => getApiKey(provider) !== null,
    });
    // Compared with the state from before the update, so the log gets a line only when the active
    // brain changes. The event below is emitted on every pass, changed or not.
    if (active.activeBrainId !== brain.activeBrainId) {
      console.log(`🧠 Brain: ${active.activeBrainId ?? `none (${active.unavailableReason})`}`);
    }
    this.updateBrainState({ ...active, apiKeys: describeApiKeys() });
    this.emit('recomputed');
  }

  setNotice(notice: string | null): void {
    if (notice !== this.brain.notice) this.updateBrainState({ notice });
  }

  setPreferredBrain(preferredBrainId: BrainId): void {
    setSetting('preferredBrainId', preferredBrainId);
    // The store must hold the new preference before recomputeBrain runs, as that reads it from
    // there.
    this.updateBrainState({ preferredBrainId, notice: null });
    this.recomputeBrain();
  }

  async saveApiKey(provider: ApiKeyProvider, keyText: string): Promise<ApiKeySaveResult> {
    const key = keyText.trim();
    // A key that fails the check is never stored, so the one saved before stays in use. A failure
    // to store is also returned as a message and not thrown.
    const problem = await validateApiKey(provider, key);
    if (problem) return { isSaved: false, message: problem };
    try {
      await setApiKey(provider, key);
    } catch (error) {
      return { isSaved: false, message: errorMessage(error) || "Couldn't save the key." };
    }
    this.setNotice(null);
    this.recomputeBrain();
    return { isSaved: true, message: null };
  }

  clearApiKey(provider: ApiKeyProvider): void {
    clearApiKey(provider);
    this.recomputeBrain();
  }

  setBrainModelOverride(provider: ApiKeyProvider, modelText: string | null): void {
    // Blank text becomes null, which means no override: "  " trims to an empty string, and ||
    // turns that into null. Keeping the empty string would defeat the ?? in
    // buildActiveModelClient.
    const model = cutTo(modelText?.trim() ?? '', maximumModelNameLength) || null;
    setSetting(modelOverrideSettings[provider], model);
    this.updateBrainState({ modelOverrides: { ...this.brain.modelOverrides, [provider]: model }, notice: null });
  }

  private get brain(): BrainState {
    return this.parts.store.getState().brain;
  }

  private updateBrainState(changes: Partial<BrainState>): void {
    // Merges one level deep, so a nested value such as modelOverrides has to be passed whole.
    this.parts.store.updateState({ brain: { ...this.brain, ...changes } });
  }
}
