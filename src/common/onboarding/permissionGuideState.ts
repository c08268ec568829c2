export const guidedPermissions = ['microphone', 'accessibility', 'screen-recording'] as const;
export type GuidedPermission = (typeof guidedPermissions)[number];

/** The permissions that a platform asks the user for, in the order in which they are guided. */
export function guidedPermissionsFor(platform: string): readonly GuidedPermission[] {
  return platform === 'darwin' ? guidedPermissions : ['microphone'];
}

/** macOS holds a program that was started from a terminal to that terminal's permissions. */
export function hasTerminalsPermissions({ platform, isPackaged }: { platform: string; isPackaged: boolean }): boolean {
  return platform === 'darwin' && !isPackaged;
}

const permissionFlags = {
  microphone: 'hasMicrophonePermission',
  accessibility: 'hasAccessibilityPermission',
  'screen-recording': 'hasScreenRecordingPermission',
} as const;

type PermissionFlags = Record<(typeof permissionFlags)[GuidedPermission], boolean>;

export function isPermissionGranted(permission: GuidedPermission, state: PermissionFlags): boolean {
  return state[permissionFlags[permission]];
}

type PermissionGuidePhase = 'ask' | 'waiting' | 'granted' | 'needs-relaunch';

export interface PermissionGuideState {
  /** `null` while the guide is not running. */
  step: GuidedPermission | null;
  phase: PermissionGuidePhase;
  /** Every missing permission is guided in turn, not a single one. */
  isSequence: boolean;
  /** Presses of the panel's button on this step. */
  attempts: number;
}

export const idlePermissionGuideState: PermissionGuideState = {
  step: null,
  phase: 'ask',
  isSequence: false,
  attempts: 0,
};
