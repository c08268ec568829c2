import type { CompanionState } from '@common/companion/companionState';
import { pushToTalkKeysFor } from '@common/companion/pushToTalkKeys';
import { type GuidedPermission, guidedPermissionsFor } from '@common/onboarding/permissionGuideState';
import type { ComponentType } from 'react';
import { HandRaisedIcon, type IconProps, MicrophoneIcon, ScreenRecordIcon } from '../icons';

export interface PermissionRow {
  key: GuidedPermission;
  title: string;
  description: string;
  icon: ComponentType<IconProps>;
  isGranted: boolean;
}

/** The permissions that this platform asks for, and how each stands. */
export function permissionRows(state: CompanionState): PermissionRow[] {
  const rows: Record<GuidedPermission, Omit<PermissionRow, 'key'>> = {
    microphone: {
      title: 'Microphone',
      description: 'Hear you while you hold the shortcut.',
      icon: MicrophoneIcon,
      isGranted: state.hasMicrophonePermission,
    },
    accessibility: {
      title: 'Accessibility',
      description: `Hear ${pushToTalkKeysFor(state.platform).label}, and click or type when you ask.`,
      icon: HandRaisedIcon,
      isGranted: state.hasAccessibilityPermission,
    },
    'screen-recording': {
      title: 'Screen Recording',
      description: 'See your screen, only at the moment you ask.',
      icon: ScreenRecordIcon,
      isGranted: state.hasScreenRecordingPermission,
    },
  };
  return guidedPermissionsFor(state.platform).map((key) => ({ key, ...rows[key] }));
}
