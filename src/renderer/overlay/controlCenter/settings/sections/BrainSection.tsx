import { apiKeyProviderLabels, type BrainId } from '@common/brain/brainState';
import { type ApiKeyProvider, apiKeyProviders } from '@common/shell/apiKeys';
import { ApiKeyField } from '@renderer/shared/setup/ApiKeyField';
import { GlassCard } from '../../blocks/GlassCard';
import { GroupLabel } from '../../blocks/labels';
import { Notice } from '../../blocks/Notice';
import { SectionHeading } from '../../blocks/SectionHeading';
import { CardStack } from '../../blocks/SettingCard';
import type { SectionProps } from '../../viewProps';
import { ModelOverrideField } from './ModelOverrideField';

const brainLabels: Record<BrainId, string> = {
  cloud: 'Pavu Cloud',
  'anthropic-key': 'your Anthropic key',
  'openai-key': 'your OpenAI key',
};

export function BrainSection({ companionState }: SectionProps) {
  const { brain, cloud } = companionState;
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
        {brain.activeBrainId === 'cloud' && (
          <GlassCard className="rounded-2xl px-4.5 py-3.5 text-[13px] text-pavu-text-secondary">
            Pavu thinks with Pavu Cloud.{' '}
            {providers.length > 0 ? 'The keys below stay stored.' : "There's nothing to set up."}
          </GlassCard>
        )}
        {providers.map((provider) => (
          <KeyCard key={provider} provider={provider} companionState={companionState} />
        ))}
      </CardStack>
    </>
  );
}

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
