/*
 * Tells the user how to start and stop a conversation and holds the captions switch. The key name
 * is looked up from the platform in the companion state, so the wording fits the machine it runs
 * on.
 */
import { pushToTalkKeysFor } from '@common/companion/pushToTalkKeys';
import { GlassCard } from '../../blocks/GlassCard';
import { GroupLabel } from '../../blocks/labels';
import { SectionHeading } from '../../blocks/SectionHeading';
import { CardStack, SettingCard } from '../../blocks/SettingCard';
import { Toggle } from '../../blocks/Toggle';
import type { SectionProps } from '../../viewProps';

/**
 * The portal sentence appears when the portalSummon flag is on; a false flag renders as nothing.
 * The space at the end of that string is needed, because JSX drops the line break before the next
 * sentence.
 */
export function GeneralSection({ companionState: { platform, cloud, areCaptionsEnabled } }: SectionProps) {
  return (
    <>
      <SectionHeading eyebrow="General" title="Talking with Pavu" />
      <CardStack>
        <GlassCard className="p-6">
          <GroupLabel>Talk to Pavu</GroupLabel>
          <p className="font-semibold text-[20px] tracking-tight">
            Hold <span className="text-pavu-gradient">{pushToTalkKeysFor(platform).label}</span>, ask, then let go.
          </p>
          <p className="mt-1.5 text-[13px] text-pavu-text-secondary">
            {cloud.featureFlags.portalSummon && 'Or circle your pointer to open a portal. '}
            Press esc anytime to stop Pavu.
          </p>
        </GlassCard>
        <SettingCard title="Show captions" hint="Display what Pavu says beside the orb">
          <Toggle isOn={areCaptionsEnabled} action={(enabled) => ({ type: 'setCaptionsEnabled', enabled })} />
        </SettingCard>
      </CardStack>
    </>
  );
}
