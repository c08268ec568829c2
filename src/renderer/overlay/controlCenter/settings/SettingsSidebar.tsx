/*
 * Draws the settings navigation column, from the back buttons at the top to the app version at the
 * bottom. Clicks call navigate with a partial change, either a view or a section, and the
 * highlight comes back through the navigation prop. While a gate is up, About is the one section
 * that can be opened from the list, and an extra back button leads from it to the gate.
 */
import { adoptLostFocus } from '@renderer/shared/dom/focus';
import { tourAnchor } from '@renderer/shared/dom/tourAnchor';
import { ArrowLeftIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { backTabFor, type Gate, gateFor } from '../availability';
import { dragHandle } from '../dragHandle';
import { AppVersion, ColumnHeader } from '../frame/ControlCenterColumn';
import { selectedClassName, tabLooks } from '../frame/tabLooks';
import { firstNavigation, type PageProps } from '../navigation';
import { offeredSections, type SettingsSection } from './settingsSections';

/**
 * Used while About is open over a gate. Selecting another section is enough to bring the gate
 * back, since the page drops the gate for About alone.
 */
const gateBackLabels: Record<Gate, string> = {
  setup: 'Back to setup',
  'sign-in': 'Back to sign-in',
  permissions: 'Back to permissions',
};

/**
 * Shared by the back buttons and the section rows, so that both line up in the column.
 */
const rowClassName =
  'flex h-9 w-full items-center gap-3 rounded-xl px-3 font-medium text-[13px] -outline-offset-1 transition-colors duration-200';
/**
 * The enabled: prefix keeps hover colours off rows that a gate has disabled.
 */
const restingRowClassName =
  'text-pavu-text-secondary enabled:hover:bg-white/5 enabled:hover:text-pavu-text-primary disabled:opacity-40';

export function SettingsSidebar({ companionState, navigation, navigate }: PageProps) {
  const { selectedSectionId, lastControlCenterTab } = navigation;
  // Asked for even when About is selected, unlike in the page, because the other rows must stay
  // disabled there and the way back must be offered.
  const gate = gateFor(companionState);
  // A falsy result means there is no tab to return to, and the first back button is left out.
  const backTab = backTabFor(lastControlCenterTab, companionState);

  return (
    <aside className="flex h-full flex-col">
      <ColumnHeader dragHandle={dragHandle} />
      {backTab && <BackButton label={tabLooks[backTab].backLabel} onClick={() => navigate({ view: backTab })} />}
      {gate && selectedSectionId === 'about' && (
        <BackButton
          label={gateBackLabels[gate]}
          onClick={() => navigate({ selectedSectionId: firstNavigation.selectedSectionId })}
        />
      )}
      <nav aria-label="Settings" {...tourAnchor('settings')} className="mx-3 flex flex-col gap-0.5">
        {offeredSections(companionState).map((section) => (
          <SectionButton
            key={section.id}
            section={section}
            isHighlighted={!gate && section.id === selectedSectionId}
            isDisabled={gate !== null && section.id !== 'about'}
            onClick={() => navigate({ selectedSectionId: section.id })}
          />
        ))}
      </nav>
      <footer className="mt-auto flex h-13 shrink-0 items-center pl-4">
        <AppVersion version={companionState.appVersion} />
      </footer>
    </aside>
  );
}

function BackButton({ label, onClick }: { label: string; onClick(): void }) {
  return (
    <div className="mx-3 mb-2 border-white/6 border-b pb-2">
      <button type="button" onClick={onClick} className={clsx(rowClassName, restingRowClassName)}>
        <ArrowLeftIcon size={15} />
        {label}
      </button>
    </div>
  );
}

interface SectionButtonProps {
  section: SettingsSection;
  /**
   * False for all rows while a gate is up, because the match on the selected section counts only
   * without one.
   */
  isHighlighted: boolean;
  isDisabled: boolean;
  onClick(): void;
}

/**
 * The ref is set on the highlighted row alone, so adoptLostFocus is given the button of the
 * current section and not whichever row rendered last. When the highlight moves, the ref moves
 * with it.
 */
function SectionButton({ section: { label, icon: Icon }, isHighlighted, isDisabled, onClick }: SectionButtonProps) {
  return (
    <button
      ref={isHighlighted ? adoptLostFocus : undefined}
      type="button"
      aria-current={isHighlighted ? 'page' : undefined}
      disabled={isDisabled}
      onClick={onClick}
      className={clsx(rowClassName, isHighlighted ? selectedClassName : restingRowClassName)}
    >
      <Icon size={15} className={isHighlighted ? 'text-pavu-periwinkle' : undefined} />
      {label}
    </button>
  );
}
