/*
 * Keeps the words, icons and colours of the tabs in one place, so that the column row and the
 * header bar look alike. It also tells which views go without a column.
 */
import type { ControlCenterView } from '@common/controlCenter/route';
import {
  DeskIcon,
  type IconProps,
  MapIcon,
  NotesIcon,
  SparkIcon,
  TasksIcon,
  WhisperIcon,
} from '@renderer/shared/icons';
import type { ComponentType } from 'react';
import type { ControlCenterTab } from '../availability';

interface TabLook {
  label: string;
  Icon: ComponentType<IconProps>;
  /** On the settings page's way back to it. */
  backLabel: string;
}

/**
 * The record type demands an entry for each tab, so a new tab doesn't compile until it has a look.
 * The keys are internal names and can differ from the label, as `agents` does.
 */
export const tabLooks: Record<ControlCenterTab, TabLook> = {
  map: { label: 'Map', Icon: MapIcon, backLabel: 'Back to the map' },
  desk: { label: 'Desk', Icon: DeskIcon, backLabel: 'Back to the Desk' },
  agents: { label: 'Sparks', Icon: SparkIcon, backLabel: 'Back to sparks' },
  meetings: { label: 'Meetings', Icon: NotesIcon, backLabel: 'Back to meetings' },
  tasks: { label: 'Tasks', Icon: TasksIcon, backLabel: 'Back to tasks' },
  whisper: { label: 'Whisper', Icon: WhisperIcon, backLabel: 'Back to Whisper' },
};

export const selectedClassName =
  'bg-linear-to-r from-pavu-violet/28 to-pavu-cyan/14 text-pavu-text-primary inset-ring inset-ring-white/12';
export const restingClassName = 'text-pavu-text-tertiary enabled:hover:bg-white/5 enabled:hover:text-pavu-text-primary';

/** These views have no column, and carry their tabs as a bar in their header. */
export function isFullWidthTab(view: ControlCenterView): boolean {
  // `settings` is a view but not a tab, and gives false here.
  return view === 'map' || view === 'desk';
}
