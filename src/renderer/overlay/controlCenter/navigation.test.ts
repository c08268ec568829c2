/*
 * Checks which view shows for a given state and how a route changes the navigation. The states
 * come from stateWith, which passes all the gates and turns on the named tabs; single tests then
 * close a gate or add sparks. The functions under test take plain values and return new ones, so
 * nothing is rendered or mocked.
 */
import { type CompanionState, emptyCompanionState as empty } from '@common/companion/companionState';
import type { ControlCenterView } from '@common/controlCenter/route';
import { sparkSummary } from '@dev/testing/samples/sparkSummary';
import { describe, expect, it } from 'vitest';
import { backTabFor, type ControlCenterTab, gateFor, shownViewFor } from './availability';
import { applyRoute, firstNavigation, type Navigation, navigated } from './navigation';

/**
 * Tasks and Whisper have no flag here: the cases below find Tasks available alongside meetings.
 */
function stateWith(...tabs: ControlCenterTab[]): CompanionState {
  return {
    ...empty,
    hasCompletedOnboarding: true,
    allPermissionsGranted: true,
    account: { ...empty.account, isSignedIn: true },
    places: { ...empty.places, isAvailable: tabs.includes('map') },
    desk: { ...empty.desk, isAvailable: tabs.includes('desk') },
    agents: { ...empty.agents, isEnabled: tabs.includes('agents') },
    meetings: { ...empty.meetings, isAvailable: tabs.includes('meetings') },
  };
}

describe('the view that shows', () => {
  // The fallback depends on the view asked for. Sparks give way to meetings before the map, while
  // a missing map leads to the settings even though other tabs are there.
  it.each<[ControlCenterView, ControlCenterTab[], ControlCenterView]>([
    ['tasks', ['map', 'meetings'], 'tasks'],
    ['desk', ['map', 'agents'], 'map'],
    ['whisper', ['agents', 'meetings'], 'agents'],
    ['map', ['desk', 'meetings'], 'settings'],
    ['agents', ['map', 'meetings'], 'meetings'],
    ['agents', ['map'], 'map'],
  ])('for %s among %j is %s', (asked, tabs, shown) => {
    expect(shownViewFor(asked, stateWith(...tabs))).toBe(shown);
  });

  it('is the settings page, with no way to a tab, until setup, sign-in and permissions are done in that order', () => {
    // Each state fails one more check than the one before, so `fresh` fails all three and still
    // has to report the earliest.
    const unpermitted = { ...stateWith('map'), allPermissionsGranted: false };
    const signedOut = { ...unpermitted, account: empty.account };
    const fresh = { ...signedOut, hasCompletedOnboarding: false };
    expect([fresh, signedOut, unpermitted].map(gateFor)).toEqual(['setup', 'sign-in', 'permissions']);
    expect([shownViewFor('map', unpermitted), backTabFor('map', unpermitted)]).toEqual(['settings', null]);
  });

  it('leads back from the settings to the last tab, or to the first that is left', () => {
    // Going to the settings leaves the last tab alone, so it is still `tasks` after both steps.
    const { lastControlCenterTab } = navigated(navigated(firstNavigation, { view: 'tasks' }), { view: 'settings' });
    expect(backTabFor(lastControlCenterTab, stateWith('desk', 'meetings'))).toBe('tasks');
    expect(backTabFor(lastControlCenterTab, stateWith('desk', 'agents'))).toBe('desk');
    expect(backTabFor(lastControlCenterTab, stateWith())).toBeNull();
  });
});

describe('a route', () => {
  // Every selection set here differs from the first navigation, so a reset by mistake would show.
  const before: Navigation = {
    ...firstNavigation,
    view: 'desk',
    selectedSectionId: 'about',
    selectedPlaceId: 'p_1',
    selectedAgentId: 'a_1',
    isComposing: true,
  };

  it('changes only the selection that it names', () => {
    // No route means the map. The last tab is already `map` in `before`, so the view is the sole
    // difference.
    const onMap = { ...before, view: 'map' };
    expect(applyRoute(before, undefined, stateWith())).toEqual(onMap);
    // A null place is a named one and clears the selection; a left-out place keeps it.
    expect(applyRoute(before, { view: 'map', placeId: null }, stateWith())).toEqual({
      ...onMap,
      selectedPlaceId: null,
    });
    // No spark waits for the user in this state, so the draft stays open.
    expect(applyRoute(before, { view: 'agents' }, stateWith())).toMatchObject({
      selectedAgentId: 'a_1',
      isComposing: true,
    });
  });

  it('opens the spark that waits for the user, unless it names another', () => {
    // The waiting spark stands second, so taking simply the first one would fail.
    const summaries = [sparkSummary('a_2'), sparkSummary('a_3', 'needs_you')];
    const state = { ...stateWith(), agents: { ...empty.agents, summaries } };
    expect(applyRoute(before, { view: 'agents' }, state)).toMatchObject({ selectedAgentId: 'a_3', isComposing: false });
    expect(applyRoute(before, { view: 'agents', agentId: 'a_2' }, state).selectedAgentId).toBe('a_2');
  });

  it('uncovers a gate that About was hiding', () => {
    // With the sign-in gate closed, `about` gives way to the first navigation's section,
    // `account`.
    const signedOut = { ...stateWith(), account: empty.account };
    expect(applyRoute(before, { view: 'settings' }, signedOut).selectedSectionId).toBe('account');
  });
});
