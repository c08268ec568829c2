import type { MemoryOverview } from '@common/memory/memoryRecords';
import { useCompanionState } from '@renderer/shared/companionStore';
import { useState } from 'react';
import { MemoryHeader } from './MemoryHeader';
import { type MemoryTab, MemoryTabs, tabId, tabPanelId } from './MemoryTabs';
import { SearchField } from './SearchField';
import { SwitchPill } from './SwitchPill';
import { DataSettings } from './tabs/DataSettings';
import { Facts } from './tabs/Facts';
import { Moments } from './tabs/Moments';
import { Procedures } from './tabs/Procedures';
import { ProfileEditor } from './tabs/ProfileEditor';
import { Timeline } from './tabs/Timeline';
import { useMemoryRequest } from './useMemoryRequest';

const searchableTabs: MemoryTab[] = ['Facts', 'Procedures', 'Moments'];

const loadOverview = () => pavu.getMemoryOverview();

/** Starts afresh for each account, so that the memory of one is not on show while that of the next is loading. */
export function MemoryApp() {
  const userId = useCompanionState((state) => state.account.userId);
  return <UserMemory key={userId} />;
}

function UserMemory() {
  const overview = useMemoryRequest(loadOverview);
  return (
    <div className="flex h-full flex-col bg-pavu-void bg-radial-[90%_45%_at_15%_0%] from-pavu-violet/16 to-transparent text-[13px]">
      {overview && <MemoryContents overview={overview} />}
    </div>
  );
}

function MemoryContents({ overview }: { overview: MemoryOverview }) {
  const [tab, setTab] = useState<MemoryTab>('Facts');
  const [searchText, setSearchText] = useState('');
  const [isHistoryShown, setIsHistoryShown] = useState(false);

  const panels = {
    // The key starts the editor afresh whenever the stored profile changes.
    Profile: <ProfileEditor key={overview.profile} profile={overview.profile} lastDreamAt={overview.lastDreamAt} />,
    Facts: <Facts facts={overview.facts} searchText={searchText} isHistoryShown={isHistoryShown} />,
    Procedures: <Procedures procedures={overview.procedures} searchText={searchText} />,
    Moments: <Moments moments={overview.episodes} searchText={searchText} />,
    Timeline: <Timeline />,
    Data: <DataSettings />,
  };

  return (
    <>
      <MemoryHeader />
      <div className="flex h-11 shrink-0 items-center gap-2 border-b border-pavu-border pr-6 pl-4">
        <MemoryTabs selected={tab} onSelect={setTab} />
        {tab === 'Facts' && (
          <SwitchPill
            isOn={isHistoryShown}
            onChange={setIsHistoryShown}
            className="aria-checked:border-pavu-violet/60 aria-checked:bg-pavu-violet/25"
          >
            History
          </SwitchPill>
        )}
        {searchableTabs.includes(tab) && <SearchField value={searchText} onChange={setSearchText} />}
      </div>
      <div
        key={tab}
        id={tabPanelId}
        role="tabpanel"
        aria-labelledby={tabId(tab)}
        className="min-h-0 flex-1 overflow-y-auto px-6 py-5 motion-safe:animate-pavu-fade-in"
      >
        {panels[tab]}
      </div>
    </>
  );
}
