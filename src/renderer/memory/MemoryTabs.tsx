/*
 * Draws the tab bar and owns the tab names and the element ids that tie each tab to the panel. The
 * selection belongs to the parent: clicks and arrow keys both report through onSelect. Counts
 * beside the names come from the companion state, not from the loaded lists.
 */
import type { MemoryStats } from '@common/memory/memoryRecords';
import { useCompanionState } from '@renderer/shared/companionStore';
import { arrowStep } from '@renderer/shared/dom/inputEvents';
import type { KeyboardEvent } from 'react';

const memoryTabs = ['Profile', 'Facts', 'Procedures', 'Moments', 'Timeline', 'Data'] as const;
export type MemoryTab = (typeof memoryTabs)[number];

/**
 * One id serves all tabs, since a single panel element shows whichever is selected.
 */
export const tabPanelId = 'memory-panel';
export const tabId = (tab: MemoryTab) => `memory-tab-${tab}`;

const countedTabs: Partial<Record<MemoryTab, keyof MemoryStats>> = {
  Facts: 'factCount',
  Procedures: 'procedureCount',
  Moments: 'episodeCount',
};

export function MemoryTabs({ selected, onSelect }: { selected: MemoryTab; onSelect(tab: MemoryTab): void }) {
  function followArrowKey(event: KeyboardEvent): void {
    const step = arrowStep(event);
    // The remainder wraps at the right end and at() at the left: from Data, (5 + 1) % 6 is 0,
    // Profile; from Profile, (0 - 1) % 6 is -1, which at() reads as the last, Data. A key that
    // gives no step ends at the next line.
    const tab = step && memoryTabs.at((memoryTabs.indexOf(selected) + step) % memoryTabs.length);
    if (!tab) return;
    onSelect(tab);
    // Focus has to follow the selection, because the other tabs have a tabIndex of -1 and are
    // reached by script or click, not by the Tab key.
    document.getElementById(tabId(tab))?.focus();
  }

  return (
    <div role="tablist" aria-label="Memory" className="mr-auto flex h-full" onKeyDown={followArrowKey}>
      {memoryTabs.map((tab) => (
        <button
          key={tab}
          id={tabId(tab)}
          type="button"
          role="tab"
          aria-selected={tab === selected}
          aria-controls={tabPanelId}
          tabIndex={tab === selected ? 0 : -1}
          onClick={() => onSelect(tab)}
          className="relative flex items-center gap-1.5 rounded-lg px-2 font-medium text-pavu-text-secondary -outline-offset-4 transition hover:text-pavu-text-primary aria-selected:text-pavu-text-primary"
        >
          {tab} <TabCount statistic={countedTabs[tab]} />
          {tab === selected && <span className="absolute inset-x-2 -bottom-px h-0.5 rounded-full bg-pavu-gradient" />}
        </button>
      ))}
    </div>
  );
}

function TabCount({ statistic }: { statistic?: keyof MemoryStats }) {
  const count = useCompanionState((state) => statistic && state.memoryStats[statistic]);
  // Compared with undefined so that a count of 0 is still shown; a tab without a statistic shows
  // nothing.
  return count !== undefined && <span className="text-[11px] text-pavu-text-tertiary tabular-nums">{count}</span>;
}
