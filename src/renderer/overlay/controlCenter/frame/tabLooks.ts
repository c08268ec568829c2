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

export const tabLabels: Record<ControlCenterTab, string> = {
  map: 'Map',
  desk: 'Desk',
  agents: 'Sparks',
  meetings: 'Meetings',
  tasks: 'Tasks',
  whisper: 'Whisper',
};

export const tabIcons: Record<ControlCenterTab, ComponentType<IconProps>> = {
  map: MapIcon,
  desk: DeskIcon,
  agents: SparkIcon,
  meetings: NotesIcon,
  tasks: TasksIcon,
  whisper: WhisperIcon,
};

export const selectedClassName =
  'bg-linear-to-r from-pavu-violet/28 to-pavu-cyan/14 text-pavu-text-primary inset-ring inset-ring-white/12';
export const restingClassName = 'text-pavu-text-tertiary enabled:hover:bg-white/5 enabled:hover:text-pavu-text-primary';

/** These views have no column, and carry their tabs as a bar in their header. */
export function isFullWidthTab(view: ControlCenterView): boolean {
  return view === 'map' || view === 'desk';
}
