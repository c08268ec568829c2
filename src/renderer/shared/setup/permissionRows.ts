/*
 * Joins fixed titles, descriptions and icons with the live state to give the rows of the
 * permissions step. The result is a plain list, computed anew from the state at each call.
 */
import type { CompanionState } from '@common/companion/companionState';
import { pushToTalkKeysFor } from '@common/companion/pushToTalkKeys';
import {
  type GuidedPermission,
  guidedPermissionsFor,
  isPermissionGranted,
} from '@common/onboarding/permissionGuideState';
import type { ComponentType } from 'react';
import { HandRaisedIcon, type IconProps, MicrophoneIcon, ScreenRecordIcon } from '../icons';

export interface PermissionRow {
  /**
   * Serves as the list key in the page and as the permission named when the guide is started for
   * one row.
   */
  key: GuidedPermission;
  title: string;
  description: string;
  icon: ComponentType<IconProps>;
  isGranted: boolean;
}

/** The permissions that this platform asks for, and how each stands. */
export function permissionRows(state: CompanionState): PermissionRow[] {
  // Texts exist for every guided permission, whatever the platform. The `Record` type makes the
  // compiler demand an entry when a new permission is added.
  const rows: Record<GuidedPermission, Omit<PermissionRow, 'key' | 'isGranted'>> = {
    microphone: {
      title: 'Microphone',
      description: 'Hear you while you hold the shortcut.',
      icon: MicrophoneIcon,
    },
    accessibility: {
      title: 'Accessibility',
      description: `Hear ${pushToTalkKeysFor(state.platform).label}, and click or type when you ask.`,
      icon: HandRaisedIcon,
    },
    'screen-recording': {
      title: 'Screen Recording',
      description: 'See your screen, only at the moment you ask.',
      icon: ScreenRecordIcon,
    },
  };
  // `guidedPermissionsFor` decides which rows appear and in what order. `PermissionsStep` picks
  // its introduction by the length of this list.
  return guidedPermissionsFor(state.platform).map((key) => ({
    key,
    ...rows[key],
    isGranted: isPermissionGranted(key, state),
  }));
}
