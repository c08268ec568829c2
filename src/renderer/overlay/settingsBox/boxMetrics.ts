import type { Size } from '@common/geometry/rect';

/** The content is laid out at this size, and zoomed where the display has less room. */
export const settingsBoxDesignSize: Size = { width: 920, height: 620 };
export const settingsBoxCornerRadius = 22;
export const settingsSidebarWidth = 264;
