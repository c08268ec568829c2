/*
 * Lays out the settings page as a sidebar beside a column that holds a draggable top bar and one
 * scrolling content area. The content area shows either the view for the gate that gateFor reports
 * or the section chosen in navigation, never both. Nothing is kept in local state: what appears
 * follows from companionState, navigation and isContentVisible, and the companion state is handed
 * on to whichever view is picked.
 */
import type { CompanionState } from '@common/companion/companionState';
import { PermissionsStep } from '@renderer/shared/setup/PermissionsStep';
import { SignInStep } from '@renderer/shared/setup/SignInStep';
import type { ComponentType } from 'react';
import { settingsSidebarWidth } from '../../settingsBox/boxMetrics';
import { type Gate, gateFor } from '../availability';
import { CloseBoxButton } from '../blocks/IconButton';
import { dragHandle } from '../dragHandle';
import { RevealPart } from '../frame/RevealPart';
import type { PageProps, SectionId } from '../navigation';
import type { SectionProps } from '../viewProps';
import { SettingsBanners } from './SettingsBanners';
import { SettingsSidebar } from './SettingsSidebar';
import { SetupPrompt } from './SetupPrompt';
import { StatusPill } from './StatusPill';
import { sectionContentFor } from './settingsSections';

/**
 * The Record type makes the compiler demand a view for each Gate, so a gate added to the type
 * cannot go without a screen here.
 */
const gateViews: Record<Gate, ComponentType<SectionProps>> = {
  setup: SetupPrompt,
  'sign-in': SignInStep,
  permissions: PermissionsStep,
};

export function SettingsPage(page: PageProps) {
  const { companionState, navigation, isContentVisible } = page;
  const { selectedSectionId } = navigation;
  // About skips the gate, which keeps updates and quitting within reach before setup is done. With
  // a 'sign-in' gate and 'voice' selected the sign-in step shows; with 'about' selected, About
  // does.
  const gate = selectedSectionId === 'about' ? null : gateFor(companionState);

  return (
    <div className="absolute inset-0 flex">
      <RevealPart isVisible={isContentVisible} order={0} className="shrink-0" style={{ width: settingsSidebarWidth }}>
        <SettingsSidebar {...page} />
      </RevealPart>
      <div className="flex min-w-0 flex-1 flex-col">
        <RevealPart
          isVisible={isContentVisible}
          order={1}
          {...dragHandle}
          className="flex h-16 shrink-0 items-center justify-end gap-2.5 px-5"
        >
          <StatusPill companionState={companionState} />
          <CloseBoxButton label="Close settings" />
        </RevealPart>
        <RevealPart isVisible={isContentVisible} order={2} className="min-h-0 flex-1">
          {/* Keyed, so that each section starts at its top and rises in. */}
          <main
            key={gate ?? selectedSectionId}
            className="scrolled-edge h-full overflow-y-auto overflow-x-hidden overscroll-contain"
          >
            {gate ? (
              <GateView gate={gate} companionState={companionState} />
            ) : (
              <Section sectionId={selectedSectionId} companionState={companionState} />
            )}
          </main>
        </RevealPart>
      </div>
    </div>
  );
}

function GateView({ gate, companionState }: { gate: Gate; companionState: CompanionState }) {
  // The capital letter matters, because JSX reads a lower-case tag as a plain HTML element.
  const View = gateViews[gate];
  return (
    <div className="flex min-h-full items-center justify-center px-7 pb-12">
      <View companionState={companionState} />
    </div>
  );
}

function Section({ sectionId, companionState }: { sectionId: SectionId; companionState: CompanionState }) {
  // The lookup returns a component defined at module level, so rendering again with new state
  // updates the section in place instead of remounting it and losing what was typed.
  const Content = sectionContentFor(sectionId, companionState);
  return (
    <div className="px-10 pt-1 pb-10 motion-safe:animate-pavu-rise">
      <SettingsBanners companionState={companionState} />
      <Content companionState={companionState} />
    </div>
  );
}
