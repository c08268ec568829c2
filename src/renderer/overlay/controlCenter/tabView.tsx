/*
 * Turns the current tab into the element to show for it. The props common to the six views are
 * built once, and the case for the tab adds what its view needs beyond them. Selections come down
 * from `navigation`, and the callbacks send partial changes back through `navigate`, so nothing is
 * stored here.
 */
import type { ReactElement } from 'react';
import { DeskView } from '../desk/DeskView';
import { MeetingsView } from '../meetings/MeetingsView';
import { TasksView } from '../meetings/tasks/TasksView';
import { MapView } from '../places/MapView';
import { AgentsView } from '../sparks/AgentsView';
import { WhisperView } from '../whisper/tab/WhisperView';
import type { ControlCenterTab } from './availability';
import { dragHandle } from './dragHandle';
import { ControlCenterTabs } from './frame/ControlCenterTabs';
import { isFullWidthTab } from './frame/tabLooks';
import type { PageProps } from './navigation';
import type { ControlCenterViewProps } from './viewProps';

/** The view behind a tab, with its selection and its callbacks. */
export function tabView(tab: ControlCenterTab, page: PageProps): ReactElement {
  const { companionState, navigation, navigate, isContentVisible } = page;
  const shared: ControlCenterViewProps = {
    companionState,
    dragHandle,
    onOpenSettings: () => navigate({ view: 'settings' }),
    tabs: (
      <ControlCenterTabs
        companionState={companionState}
        current={tab}
        variant={isFullWidthTab(tab) ? 'bar' : 'column'}
        onSelect={(view) => navigate({ view })}
      />
    ),
  };

  // There is no default case: under strict null checks, a tab added to `ControlCenterTab` without
  // a case here fails to compile, because the function could then end without an element.
  switch (tab) {
    // The map, desk and agents views take `isActive`; the props of the other three have no such
    // field.
    case 'map':
      return (
        <MapView
          {...shared}
          isActive={isContentVisible}
          selectedPlaceId={navigation.selectedPlaceId}
          onSelectPlace={(selectedPlaceId) => navigate({ selectedPlaceId })}
        />
      );
    case 'desk':
      return <DeskView {...shared} isActive={isContentVisible} />;
    // Selection and composer change in one call: picking 'a_1' closes the composer, and picking
    // null opens it.
    case 'agents':
      return (
        <AgentsView
          {...shared}
          isActive={isContentVisible}
          selectedAgentId={navigation.selectedAgentId}
          isComposing={navigation.isComposing}
          onSelectAgent={(selectedAgentId) => navigate({ selectedAgentId, isComposing: selectedAgentId === null })}
          onCompose={() => navigate({ isComposing: true })}
        />
      );
    case 'meetings':
      return (
        <MeetingsView
          {...shared}
          selectedMeetingId={navigation.selectedMeetingId}
          onSelectMeeting={(selectedMeetingId) => navigate({ selectedMeetingId })}
        />
      );
    // Opening a meeting leaves this tab, so the view and the selection go into the same change.
    case 'tasks':
      return (
        <TasksView
          {...shared}
          onOpenMeeting={(selectedMeetingId) => navigate({ view: 'meetings', selectedMeetingId })}
        />
      );
    case 'whisper':
      return (
        <WhisperView
          {...shared}
          selectedSessionId={navigation.selectedWhisperSessionId}
          onSelectSession={(selectedWhisperSessionId) => navigate({ selectedWhisperSessionId })}
        />
      );
  }
}
