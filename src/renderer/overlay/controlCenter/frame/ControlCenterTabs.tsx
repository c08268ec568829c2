/*
 * Chooses the tabs that the current state makes available and draws them in one of two forms: the
 * scrolling row for a column, or a bar of equal buttons for a header. Both forms share their looks
 * and their arrow key handling.
 */
import type { CompanionState } from '@common/companion/companionState';
import { adoptLostFocus } from '@renderer/shared/dom/focus';
import clsx from 'clsx';
import { availableTabs } from '../availability';
import { ColumnTabRow } from './ColumnTabRow';
import { moveTabFocus, type TabListProps } from './tabKeyboard';
import { restingClassName, selectedClassName, tabLooks } from './tabLooks';

const narrowestBarWidth = 300;
/**
 * Counts that aren't listed get the narrowest width. Five tabs in 360px, less 6px of padding and
 * 8px of gaps, get 69.2px each.
 */
const barWidthByTabCount: Record<number, number> = { 5: 360, 6: 430 };

interface ControlCenterTabsProps extends Omit<TabListProps, 'tabs'> {
  companionState: CompanionState;
  variant?: 'column' | 'bar';
}

export function ControlCenterTabs({ companionState, variant = 'column', ...listProps }: ControlCenterTabsProps) {
  const tabs = availableTabs(companionState);
  // A single tab would have nothing to switch to, so no tab list is drawn.
  if (tabs.length < 2) return null;
  return variant === 'bar' ? <TabBar tabs={tabs} {...listProps} /> : <ColumnTabRow tabs={tabs} {...listProps} />;
}

function TabBar({ tabs, current, onSelect }: TabListProps) {
  return (
    <div
      role="tablist"
      aria-label="Views"
      onKeyDown={moveTabFocus}
      className="inset-ring inset-ring-white/7 flex shrink-0 gap-0.5 rounded-xl bg-white/4 p-[3px]"
      style={{ width: barWidthByTabCount[tabs.length] ?? narrowestBarWidth }}
    >
      {tabs.map((tab) => (
        <button
          key={tab}
          ref={tab === current ? adoptLostFocus : undefined}
          type="button"
          role="tab"
          aria-selected={tab === current}
          onClick={() => onSelect(tab)}
          className={clsx(
            'h-7 min-w-0 flex-1 rounded-[9px] font-semibold text-[12px] -outline-offset-1 transition-colors duration-200',
            tab === current ? selectedClassName : restingClassName,
          )}
        >
          {tabLooks[tab].label}
        </button>
      ))}
    </div>
  );
}
