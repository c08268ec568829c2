/*
 * Keeps the table of settings sections and answers two questions from it: which rows the sidebar
 * lists, and which component the page shows for an id. Both answers go through offeredSections, so
 * a section hidden from the sidebar cannot be opened through a leftover selection either.
 * Availability is worked out from the state passed in and never stored.
 */
import type { CompanionState } from '@common/companion/companionState';
import {
  BrainIcon,
  type IconProps,
  InfoIcon,
  MemoryIcon,
  MicrophoneIcon,
  NotesIcon,
  OrbIcon,
  PlugIcon,
  SlidersIcon,
  SparkIcon,
  SpeakerIcon,
  UserIcon,
} from '@renderer/shared/icons';
import type { ComponentType } from 'react';
import { IntegrationsSection } from '../../integrations/IntegrationsSection';
import { MeetingsSection } from '../../meetings/settings/MeetingsSection';
import { AgentsSection } from '../../sparks/settings/AgentsSection';
import type { SectionId } from '../navigation';
import type { SectionProps } from '../viewProps';
import { AboutSection } from './sections/AboutSection';
import { AccountSection, accountLabel } from './sections/AccountSection';
import { BrainSection } from './sections/BrainSection';
import { GeneralSection } from './sections/GeneralSection';
import { MemorySection } from './sections/MemorySection';
import { MicrophoneSection } from './sections/MicrophoneSection';
import { OrbSection } from './sections/OrbSection';
import { VoiceSection } from './sections/VoiceSection';

/**
 * The id must be unique in the table, as the lookup takes the first match and the sidebar uses it
 * as a React key. The content component gets the companion state and nothing else, so whatever a
 * section needs has to come from there.
 */
export interface SettingsSection {
  id: SectionId;
  label: string;
  icon: ComponentType<IconProps>;
  content: ComponentType<SectionProps>;
  /** Left out for a section that is always there. */
  isOffered?(state: CompanionState): boolean;
}

/**
 * The order here is the order of the sidebar rows. The array type does not check that each
 * SectionId has an entry; an id without one compiles and shows the account section.
 */
const settingsSections: readonly SettingsSection[] = [
  { id: 'account', label: accountLabel, icon: UserIcon, content: AccountSection },
  { id: 'brain', label: 'Brain', icon: BrainIcon, content: BrainSection },
  {
    id: 'agents',
    label: 'Sparks',
    icon: SparkIcon,
    content: AgentsSection,
    // Runs again on each call with the current state, so the row comes and goes as the feature is
    // switched on or off.
    isOffered: ({ agents }) => agents.isEnabled,
  },
  {
    id: 'meetings',
    label: 'Meetings',
    icon: NotesIcon,
    content: MeetingsSection,
    isOffered: ({ meetings }) => meetings.isAvailable,
  },
  { id: 'integrations', label: 'Integrations', icon: PlugIcon, content: IntegrationsSection },
  { id: 'voice', label: 'Voice', icon: SpeakerIcon, content: VoiceSection },
  { id: 'microphone', label: 'Microphone', icon: MicrophoneIcon, content: MicrophoneSection },
  { id: 'memory', label: 'Memory', icon: MemoryIcon, content: MemorySection },
  { id: 'orb', label: 'Orb & portal', icon: OrbIcon, content: OrbSection },
  { id: 'general', label: 'General', icon: SlidersIcon, content: GeneralSection },
  { id: 'about', label: 'About', icon: InfoIcon, content: AboutSection },
];

export function offeredSections(state: CompanionState): SettingsSection[] {
  // A section without isOffered gives undefined, which ?? turns into true, while a false answer
  // stays false. Using || here would turn that false into true and list the section anyway.
  return settingsSections.filter(({ isOffered }) => isOffered?.(state) ?? true);
}

/** The account stands in for a section whose feature has been switched off. */
export function sectionContentFor(sectionId: SectionId, state: CompanionState): ComponentType<SectionProps> {
  // If 'meetings' is selected and meetings.isAvailable turns false, find returns undefined and the
  // account section shows. The selection itself is not changed, so the meetings section returns
  // once it is available again.
  return offeredSections(state).find(({ id }) => id === sectionId)?.content ?? AccountSection;
}
