/*
 * Checks the requests for system permissions and for the guide that leads through them.
 * `startPermissionGuide` may leave out `permission`, but one that is given must be in
 * `guidedPermissions`, otherwise the whole action is refused.
 */
import { z } from 'zod';
import { guidedPermissions } from '../onboarding/permissionGuideState';
import { action } from './action';

export const permissionActionSchema = z.discriminatedUnion('type', [
  action('requestMicrophonePermission'),
  action('requestAccessibilityPermission'),
  action('revealAppForAccessibility'),
  action('requestScreenRecordingPermission'),
  action('requestScreenContentPermission'),
  action('openAutomationSettings'),
  action('startPermissionGuide', { permission: z.enum(guidedPermissions).optional() }),
  action('permissionGuideProceed'),
  action('closePermissionGuide'),
]);
export type PermissionAction = z.infer<typeof permissionActionSchema>;
