/**
 * Lists the app's page names once and derives their type.
 */
export const pageNames = ['overlay', 'audio', 'consent', 'memory', 'onboarding', 'permissionGuide'] as const;
export type PageName = (typeof pageNames)[number];
