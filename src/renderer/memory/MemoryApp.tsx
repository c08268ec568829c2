/*
 * Draws the memory window: header, tab bar, notices and the panel of the selected tab. One
 * overview request feeds Facts, Procedures, Moments and the profile editor, while Timeline and
 * Data receive nothing from here and fetch or act for themselves. Selected tab, search text and
 * history switch live above the panel, so they outlast a change of tab, and the three searchable
 * tabs share one search text. A card that could not be forgotten reports upwards through a
 * context, and the message appears above the panel.
 */
import type { MemoryOverview } from '@common/memory/memoryRecords';
import { useCompanionState } from '@renderer/shared/companionStore';
import { useState } from 'react';
import { EmptyNote } from './EmptyNote';
import { ShowForgetFailure } from './MemoryCard';
import { MemoryHeader } from './MemoryHeader';
import { MemoryNotice } from './MemoryNotice';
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

/**
 * Besides deciding where the search field appears, this should match the panels below that are
 * given searchText.
 */
const searchableTabs: MemoryTab[] = ['Facts', 'Procedures', 'Moments'];

/** A request of a new identity is asked again. */
const newOverviewRequest = () => () => pavu.getMemoryOverview();

/** Starts afresh for each account, so that the memory of one is not on show while that of the next is loading. */
export function MemoryApp() {
  const userId = useCompanionState((state) => state.account.userId);
  return <UserMemory key={userId} />;
}

function UserMemory() {
  // React calls a function passed to useState or to its setter, so the outer function runs and the
  // inner one is stored as the request. Passing the inner one directly would store its promise
  // instead. Each reload thus stores a new function, which makes useMemoryRequest ask again.
  const [loadOverview, setLoadOverview] = useState(newOverviewRequest);
  const overview = useMemoryRequest(loadOverview);
  return (
    <div className="flex h-full flex-col bg-pavu-void bg-radial-[90%_45%_at_15%_0%] from-pavu-violet/16 to-transparent text-[13px]">
      {overview && <MemoryContents overview={overview} onReload={() => setLoadOverview(newOverviewRequest)} />}
    </div>
  );
}

function MemoryContents({ overview, onReload }: { overview: MemoryOverview; onReload(): void }) {
  const [tab, setTab] = useState<MemoryTab>('Facts');
  const [searchText, setSearchText] = useState('');
  const [isHistoryShown, setIsHistoryShown] = useState(false);
  const [forgetFailure, setForgetFailure] = useState<string | null>(null);
  // A save replaces the whole profile, so only the real one is edited. An outage leaves it, and the draft, in place.
  const [lastWhole, setLastWhole] = useState<MemoryOverview | null>(null);
  // Setting state while rendering makes React render again at once. The comparison with lastWhole
  // ends that after one extra pass, and a partial overview never gets in.
  if (!overview.isPartial && overview !== lastWhole) setLastWhole(overview);

  // These are just element descriptions; the selected one alone is mounted. Leaving a tab unmounts
  // its panel, so state kept inside it, such as an unsaved profile draft or a widened timeline
  // range, is lost.
  const panels = {
    // The key starts the editor afresh whenever the stored profile changes.
    Profile: lastWhole ? (
      <ProfileEditor key={lastWhole.profile} profile={lastWhole.profile} lastDreamAt={lastWhole.lastDreamAt} />
    ) : (
      <EmptyNote>Your profile is kept in Pavu Cloud. You can read and edit it once that is back in reach.</EmptyNote>
    ),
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
      {overview.isPartial && (
        <MemoryNotice actionLabel="Try again" onAction={onReload}>
          Couldn't reach Pavu Cloud. This is only the part of your memory that is on this computer.
        </MemoryNotice>
      )}
      {forgetFailure && (
        <MemoryNotice actionLabel="Dismiss" onAction={() => setForgetFailure(null)}>
          Not forgotten. {forgetFailure}
        </MemoryNotice>
      )}
      <div
        key={tab}
        id={tabPanelId}
        role="tabpanel"
        aria-labelledby={tabId(tab)}
        className="min-h-0 flex-1 overflow-y-auto px-6 py-5 motion-safe:animate-pavu-fade-in"
      >
        <ShowForgetFailure value={setForgetFailure}>{panels[tab]}</ShowForgetFailure>
      </div>
    </>
  );
}
