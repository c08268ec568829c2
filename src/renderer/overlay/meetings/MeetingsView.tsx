/*
 * Lays out the meetings page: recording control and meeting list in the left column, the shown
 * meeting or an empty state on the right. The chosen id lives in the parent, while the list comes
 * from the meetings store. Both meet in shownId, which drives the highlight in the list and the
 * detail pane alike, so the two can't disagree.
 */
import { MicrophoneIcon } from '@renderer/shared/icons';
import { AppVersion, ControlCenterColumn } from '../controlCenter/frame/ControlCenterColumn';
import { DetailTopBar } from '../controlCenter/frame/DetailTopBar';
import type { MeetingsViewProps } from '../controlCenter/viewProps';
import { MeetingList } from './MeetingList';
import { MeetingDetailPane } from './notes/MeetingDetailPane';
import { EmptyPane } from './parts/EmptyPane';
import { RecordingControl } from './RecordingControl';
import { useMeetingsList } from './store/meetingsHooks';

export function MeetingsView(props: MeetingsViewProps) {
  const { companionState, tabs, dragHandle, selectedMeetingId, onSelectMeeting, onOpenSettings } = props;
  const list = useMeetingsList();
  // An explicit choice wins, even before the list has loaded. Without one the first meeting is
  // shown, so with meetings A and B and no choice it is A, and another meeting takes over if it
  // becomes first. It is undefined when there is neither a choice nor a meeting.
  const shownId = selectedMeetingId ?? list.value?.[0]?.id;

  // The key on the detail pane makes React build a fresh pane for each meeting, so local state
  // such as an open transcript doesn't carry over to the next one. After a deletion the choice is
  // set to null, which falls back to the first meeting.
  return (
    <>
      <ControlCenterColumn
        dragHandle={dragHandle}
        tabs={tabs}
        onOpenSettings={onOpenSettings}
        footerLeading={<AppVersion version={companionState.appVersion} />}
      >
        <RecordingControl meetings={companionState.meetings} />
        <MeetingList list={list} shownId={shownId} onSelect={onSelectMeeting} />
      </ControlCenterColumn>
      <main className="relative flex min-w-0 flex-1 flex-col">
        {shownId ? (
          <MeetingDetailPane
            key={shownId}
            meetingId={shownId}
            dragHandle={dragHandle}
            onDeleted={() => onSelectMeeting(null)}
          />
        ) : (
          <>
            <DetailTopBar dragHandle={dragHandle} />
            <MeetingsEmptyState isLoading={list.status === 'loading'} error={list.error} />
          </>
        )}
      </main>
    </>
  );
}

/**
 * Loading is tested first, so "No meetings yet" isn't claimed before the list is known.
 */
function MeetingsEmptyState({ isLoading, error }: { isLoading: boolean; error: string | null }) {
  if (isLoading) return <EmptyPane>Loading…</EmptyPane>;
  return (
    <EmptyPane icon={MicrophoneIcon} heading={error ? "Couldn't load your meetings" : 'No meetings yet'}>
      {error ??
        'Start notes when a call begins. Pavu records your side and the call, then writes the summary, what was decided, and who said they would do what.'}
    </EmptyPane>
  );
}
