/*
 * Holds the settings for how Pavu appears on screen, for the portal gesture and for approving
 * actions. Each switch shows a value from the companion state and builds an action from the new
 * one, with nothing kept locally. The two feature flags work differently: without portalSummon the
 * portal row stays but is locked off, while without computerUse the approval row is left out.
 */
import { Button } from '@renderer/shared/controls/Button';
import { RefreshIcon } from '@renderer/shared/icons';
import { sendAction } from '@renderer/shared/pavuBridge';
import { SectionHeading } from '../../blocks/SectionHeading';
import { CardStack, SettingCard } from '../../blocks/SettingCard';
import { Toggle } from '../../blocks/Toggle';
import type { SectionProps } from '../../viewProps';

export function OrbSection({ companionState: state }: SectionProps) {
  const { portalSummon, computerUse } = state.cloud.featureFlags;
  // One entry is enough, so an orb moved on a single display counts as moved. With an empty object
  // the hint says docked and the reset button is disabled.
  const isMoved = Object.keys(state.orbHomeByDisplay).length > 0;
  // Describes how things are now, not what the switch would do, so the text changes along with the
  // setting.
  const stealthHint = state.isStealthModeEnabled
    ? 'Pavu stays out of screenshots, recordings and screen shares'
    : 'Pavu shows up in screenshots, recordings and screen shares';
  // Reads the same isMoved as the reset button, so the hint and the button cannot disagree.
  const positionHint = isMoved ? 'Resting where you dropped it' : 'Docked at the right edge of the screen';
  // Explains the locked switch when the flag is off. The switch then shows off even if
  // isPortalGestureEnabled is true, but that setting is not changed, so it shows on again once the
  // flag returns.
  const portalHint = portalSummon
    ? 'Circle your pointer fast to open a portal and talk hands-free'
    : 'Turned off by Pavu for now';

  return (
    <>
      <SectionHeading
        eyebrow="Orb & portal"
        title="Pavu on your screen"
        subtitle="Drag the orb anywhere and it rests there. Click it for these settings."
      />
      <CardStack>
        <SettingCard title="Show orb on screen" hint="When off, Pavu appears only while you talk">
          <Toggle isOn={state.isOrbEnabled} action={(enabled) => ({ type: 'setOrbEnabled', enabled })} />
        </SettingCard>
        <SettingCard title="Stealth mode" hint={stealthHint}>
          <Toggle
            isOn={state.isStealthModeEnabled}
            action={(enabled) => ({ type: 'setStealthModeEnabled', enabled })}
          />
        </SettingCard>
        <SettingCard
          title="Shapeshift"
          hint="Pavu turns into a pointer when she shows you something, and a face when she talks to you"
        >
          <Toggle isOn={state.isShapeshiftEnabled} action={(enabled) => ({ type: 'setShapeshiftEnabled', enabled })} />
        </SettingCard>
        <SettingCard title="Orb position" hint={positionHint}>
          <Button
            variant="secondary"
            size="sm"
            disabled={!isMoved}
            onClick={() => sendAction({ type: 'resetOrbPosition' })}
          >
            <RefreshIcon /> Reset
          </Button>
        </SettingCard>
        <SettingCard title="Portal summon" hint={portalHint}>
          <Toggle
            isOn={state.isPortalGestureEnabled && portalSummon}
            isDisabled={!portalSummon}
            action={(enabled) => ({ type: 'setPortalGestureEnabled', enabled })}
          />
        </SettingCard>
        {computerUse && (
          <SettingCard title="Ask before acting" hint="Approve the first action of each request">
            <Toggle
              isOn={state.shouldAskBeforeActing}
              action={(enabled) => ({ type: 'setAskBeforeActing', enabled })}
            />
          </SettingCard>
        )}
      </CardStack>
    </>
  );
}
