/*
 * Shows which brain is in use, lets the user choose another and manages the API keys. Two
 * conditions shape the page: cloud.allowedApiKeyProviders decides which key cards appear, and a
 * stored key decides whether its brain joins the choices. A key is therefore entered in a card
 * first, then its brain can be picked, which sends setPreferredBrain. The heading and the selected
 * row both follow brain.activeBrainId, not the click.
 */
import { apiKeyProviderForBrain, apiKeyProviderLabels, type BrainId, brainOptions } from '@common/brain/brainState';
import { type ApiKeyProvider, apiKeyProviders } from '@common/shell/apiKeys';
import { sendAction } from '@renderer/shared/pavuBridge';
import { ApiKeyField } from '@renderer/shared/setup/ApiKeyField';
import { ChoiceRow } from '../../blocks/ChoiceRow';
import { GlassCard } from '../../blocks/GlassCard';
import { GroupLabel } from '../../blocks/labels';
import { Notice } from '../../blocks/Notice';
import { SectionHeading } from '../../blocks/SectionHeading';
import { CardStack } from '../../blocks/SettingCard';
import type { SectionProps } from '../../viewProps';
import { ModelOverrideField } from './ModelOverrideField';

/**
 * These finish the sentence "Thinking with …", hence the lower-case 'your'.
 */
const brainLabels: Record<BrainId, string> = {
  cloud: 'Pavu Cloud',
  'anthropic-key': 'your Anthropic key',
  'openai-key': 'your OpenAI key',
};

export function BrainSection({ companionState }: SectionProps) {
  const { brain, cloud } = companionState;
  // Keeps the order of apiKeyProviders. A provider that is not allowed loses its card here and its
  // brain in BrainChoices, even if a key is stored for it.
  const providers = apiKeyProviders.filter((provider) => cloud.allowedApiKeyProviders[provider]);
  const status = brain.activeBrainId ? (
    `Thinking with ${brainLabels[brain.activeBrainId]}.`
  ) : (
    <span className="text-pavu-warning">Add an API key so Pavu can think.</span>
  );

  return (
    <>
      <SectionHeading eyebrow="Intelligence" title="Pavu's brain" subtitle={status} />
      <CardStack>
        {brain.notice && <Notice tone="warning">{brain.notice}</Notice>}
        <BrainChoices companionState={companionState} />
        {brain.activeBrainId === 'cloud' && (
          <GlassCard className="rounded-2xl px-4.5 py-3.5 text-[13px] text-pavu-text-secondary">
            Pavu thinks with Pavu Cloud.{' '}
            {providers.length > 0 ? 'Any keys that you add below stay stored.' : "There's nothing to set up."}
          </GlassCard>
        )}
        {providers.map((provider) => (
          <KeyCard key={provider} provider={provider} companionState={companionState} />
        ))}
      </CardStack>
    </>
  );
}

/** Storing a key does not change the brain, so the choice appears once there is a key to choose. */
function BrainChoices({ companionState: { brain, cloud } }: SectionProps) {
  // A brain without a provider needs no key and passes at once. The others need their provider to
  // be allowed and its key to be set.
  const usable = brainOptions.filter(({ brainId }) => {
    const provider = apiKeyProviderForBrain[brainId];
    return !provider || (cloud.allowedApiKeyProviders[provider] && brain.apiKeys[provider].isSet);
  });
  // A single option is no choice. With one keyless brain and one stored, allowed key there are two
  // rows; once that key is gone, one is left and the whole group disappears.
  if (usable.length < 2) return null;

  return (
    <div className="mb-3">
      <GroupLabel>Think with</GroupLabel>
      <CardStack>
        {usable.map(({ brainId, label, description }) => (
          <ChoiceRow
            key={brainId}
            title={label}
            description={description}
            isSelected={brainId === brain.activeBrainId}
            onSelect={() => sendAction({ type: 'setPreferredBrain', brainId })}
          />
        ))}
      </CardStack>
    </div>
  );
}

/**
 * The key status, the override and the recommended model are all looked up by the same provider,
 * so each card edits its own entry. The model field waits until a key is set.
 */
function KeyCard({ provider, companionState: { brain, cloud } }: SectionProps & { provider: ApiKeyProvider }) {
  const status = brain.apiKeys[provider];
  return (
    <GlassCard className="rounded-2xl px-4.5 py-4">
      <GroupLabel>{apiKeyProviderLabels[provider]} key</GroupLabel>
      <ApiKeyField provider={provider} status={status} />
      {status.isSet && (
        <ModelOverrideField
          provider={provider}
          override={brain.modelOverrides[provider]}
          recommendedModel={cloud.byokModels[provider]}
        />
      )}
    </GlassCard>
  );
}
