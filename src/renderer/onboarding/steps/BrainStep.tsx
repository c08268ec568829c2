/*
 * Lets the user choose between the cloud brain and one that runs on their own API key. The choice
 * isn't held here: a click sends the preferred brain as an action, and the cards redraw when the
 * companion state brings it back. The provider derived from that preference drives the rest,
 * including which card is selected, whether the key field unfolds and whether the note about key
 * storage is shown.
 */
import {
  apiKeyProviderForBrain,
  apiKeyProviderLabels,
  type BrainId,
  brainIdForApiKeyProvider,
} from '@common/brain/brainState';
import type { CompanionState } from '@common/companion/companionState';
import { apiKeyProviders } from '@common/shell/apiKeys';
import { Segmented } from '@renderer/shared/controls/Segmented';
import { CheckIcon, CloudIcon, type IconProps, KeyIcon, ShieldIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { ApiKeyField } from '@renderer/shared/setup/ApiKeyField';
import clsx from 'clsx';
import type { ComponentType, ReactNode } from 'react';
import { StepHeading } from '../StepHeading';

/**
 * Built once outside the component, pairing the provider ids with their labels for the segmented
 * control.
 */
const providerChoices = { values: apiKeyProviders, labels: apiKeyProviderLabels };

/**
 * Only sends the request. The selection on screen moves once the state reports the new preferred
 * brain.
 */
const prefer = (brainId: BrainId) => sendAction({ type: 'setPreferredBrain', brainId });

/**
 * Choosing the own-key card goes to Anthropic first, but only from the cloud. When a provider is
 * already set the click does nothing, so pressing the card with OpenAI chosen doesn't throw the
 * user back to Anthropic. ApiKeyField is keyed by provider, so switching mounts a fresh field
 * rather than carrying one provider's input over to the other. The note's line has a fixed height
 * and keeps its space while empty.
 */
export function BrainStep({ companionState: { brain } }: { companionState: CompanionState }) {
  // Null for the cloud brain, which has no provider. For 'anthropic-key' it is the Anthropic
  // provider, whose key status is then passed to the field.
  const provider = apiKeyProviderForBrain[brain.preferredBrainId];
  return (
    // At full height, so that the heading stays where it is when the key's card unfolds.
    <div className="flex h-full flex-col items-center pt-3">
      <StepHeading
        eyebrow="Intelligence"
        title="Choose Pavu's brain"
        subtitle="Pavu is the presence on your screen. The thinking comes from Pavu Cloud, or from your own Anthropic or OpenAI key."
      />
      <div className="mt-5 flex items-start gap-4">
        <BrainChoiceCard
          glyph={CloudIcon}
          title="Pavu Cloud"
          description="Nothing to set up. Fast and smart models, cloud voices and memory that follows you."
          isSelected={!provider}
          onSelect={() => prefer('cloud')}
        />
        <BrainChoiceCard
          glyph={KeyIcon}
          title="Use my own key"
          description="Bring an Anthropic or OpenAI API key. Pavu calls them directly from your Mac, billed to your account."
          isSelected={provider !== null}
          onSelect={() => provider ?? prefer('anthropic-key')}
        >
          {provider && (
            <>
              <Segmented
                label="Provider"
                value={provider}
                choices={providerChoices}
                onChange={(chosen) => prefer(brainIdForApiKeyProvider[chosen])}
                isFluid
              />
              <ApiKeyField key={provider} provider={provider} status={brain.apiKeys[provider]} />
            </>
          )}
        </BrainChoiceCard>
      </div>
      <p className="mt-4 flex h-[18px] shrink-0 items-center gap-2 text-[12px] text-pavu-text-tertiary">
        {provider && (
          <>
            <ShieldIcon className="text-pavu-success" />
            Your key is checked, then stored encrypted on this Mac. It never goes to Pavu Cloud.
          </>
        )}
      </p>
    </div>
  );
}

/**
 * The card doesn't tie children to isSelected; the caller decides when there is something to
 * unfold. Passing null leaves out the lower part and its margin.
 */
interface BrainChoiceCardProps {
  glyph: ComponentType<IconProps>;
  title: string;
  description: string;
  isSelected: boolean;
  onSelect(): void;
  children?: ReactNode;
}

/** The button is stretched over the whole card, and the card's own controls lie above it rather than inside it. */
function BrainChoiceCard({ glyph: Glyph, title, description, isSelected, onSelect, children }: BrainChoiceCardProps) {
  // The order and positioning here matter. The button is absolute and so lies over the plain text
  // and icons, which lets a click on them select the card. The children come later and are
  // relative, which paints them above the button; without that the button would take their clicks.
  // Putting them inside the button would nest controls, which HTML doesn't allow. The button has
  // no text of its own, so its name comes from aria-label and its state from aria-pressed.
  return (
    <div
      className={clsx(
        'relative min-h-44 w-[330px] rounded-3xl border p-5 transition duration-200',
        isSelected
          ? 'border-pavu-indigo/70 bg-pavu-indigo/10 shadow-[0_0_44px_-12px_rgb(91_124_255/0.6)]'
          : 'border-pavu-border bg-white/3 hover:border-pavu-border-strong hover:bg-white/6',
      )}
    >
      <button
        type="button"
        aria-label={title}
        aria-pressed={isSelected}
        className="absolute inset-0 rounded-3xl"
        onClick={onSelect}
      />
      <div className="flex items-start justify-between">
        <span
          className={clsx(
            'grid size-10 place-items-center rounded-xl',
            isSelected ? 'bg-pavu-gradient text-white' : 'bg-white/7 text-pavu-periwinkle',
          )}
        >
          <Glyph size={19} />
        </span>
        <span
          className={clsx(
            'grid size-5 place-items-center rounded-full',
            isSelected ? 'bg-pavu-indigo text-white' : 'border border-pavu-border-strong',
          )}
        >
          {isSelected && <CheckIcon />}
        </span>
      </div>
      <h2 className="mt-3 font-semibold text-[16px]">{title}</h2>
      <p className="mt-1 text-pretty text-[12px] text-pavu-text-secondary leading-[18px]">{description}</p>
      {children && <div className="relative mt-3.5 flex flex-col gap-2.5">{children}</div>}
    </div>
  );
}
