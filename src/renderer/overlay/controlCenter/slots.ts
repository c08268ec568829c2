/*
 * Gathers the view components and settings sections of the neighbouring areas into one object,
 * keyed by component name. `Slots` ties each key to its props type from viewProps.ts, so a
 * component whose props do not fit fails to compile here. The object holds components, not
 * elements: whoever renders one supplies the props.
 */
import type { ComponentType } from 'react';
import { DeskView } from '../desk/DeskView';
import { IntegrationsSection } from '../integrations/IntegrationsSection';
import { MeetingsView } from '../meetings/MeetingsView';
import { MeetingsSection } from '../meetings/settings/MeetingsSection';
import { TasksView } from '../meetings/tasks/TasksView';
import { MapView } from '../places/MapView';
import { AgentsView } from '../sparks/AgentsView';
import { AgentsSection } from '../sparks/settings/AgentsSection';
import { WhisperView } from '../whisper/tab/WhisperView';
import type {
  AgentsViewProps,
  DeskViewProps,
  MapViewProps,
  MeetingsViewProps,
  SectionProps,
  TasksViewProps,
  WhisperViewProps,
} from './viewProps';

/**
 * Each field is optional, so leaving an entry out of `slots` is no type error, and code that reads
 * one has to handle undefined.
 */
interface Slots {
  MapView?: ComponentType<MapViewProps>;
  DeskView?: ComponentType<DeskViewProps>;
  AgentsView?: ComponentType<AgentsViewProps>;
  MeetingsView?: ComponentType<MeetingsViewProps>;
  TasksView?: ComponentType<TasksViewProps>;
  WhisperView?: ComponentType<WhisperViewProps>;
  AgentsSection?: ComponentType<SectionProps>;
  MeetingsSection?: ComponentType<SectionProps>;
  IntegrationsSection?: ComponentType<SectionProps>;
}

/** The views and sections that belong to other areas. This is the control center's only tie to them. */
export const slots: Slots = {
  WhisperView,
  AgentsView,
  AgentsSection,
  MapView,
  DeskView,
  MeetingsView,
  TasksView,
  MeetingsSection,
  IntegrationsSection,
};
