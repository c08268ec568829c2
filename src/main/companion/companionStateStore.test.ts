import { emptyCompanionState } from '@common/companion/companionState';
import { expect, it } from 'vitest';
import { CompanionStateStore } from './companionStateStore';

it('derives whether all permissions are granted, and leaves earlier snapshots alone', () => {
  const store = new CompanionStateStore(emptyCompanionState);
  const snapshots = [store.getState()];
  store.on('stateChange', (state) => snapshots.push(state));

  store.updateState({ hasAccessibilityPermission: true, hasMicrophonePermission: true, allPermissionsGranted: true });
  store.updateState({ hasScreenRecordingPermission: true, hasScreenContentPermission: true });
  store.updateState({});
  expect(snapshots.map((state) => state.allPermissionsGranted)).toEqual([false, false, true, true]);
});
