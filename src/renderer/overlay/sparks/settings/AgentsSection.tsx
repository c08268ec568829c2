/*
 * Builds the settings page for sparks: what new ones may do, the morning brief, the time limit and
 * how the user is told. Values are read from the companion state and no copy is kept here, so a
 * control shows a change once the state brings it back. Every change made here takes the form of
 * one action with just the changed settings. Toggles are given a function that makes this action,
 * while chips send it themselves.
 */
import type { AppAction } from '@common/actions/appAction';
import type { AgentSettingsChanges } from '@common/actions/sparksAction';
import { Chip } from '@renderer/shared/controls/Chip';
import { sendAction } from '@renderer/shared/pavuBridge';
import { Notice } from '../../controlCenter/blocks/Notice';
import { SectionHeading } from '../../controlCenter/blocks/SectionHeading';
import { SettingCard } from '../../controlCenter/blocks/SettingCard';
import { SettingsGroup } from '../../controlCenter/blocks/SettingsGroup';
import { Toggle } from '../../controlCenter/blocks/Toggle';
import type { SectionProps } from '../../controlCenter/viewProps';
import { agentPermissionKeys, agentPermissionLabels } from '../agentPermissionLabels';
import { MorningBriefSettingsGroup } from './MorningBriefSettingsGroup';

const runtimeChoices = [15, 30, 60, 120];

/**
 * `as const` keeps each key as a literal type, so that `settings[key]` below can be checked
 * against the real settings.
 */
const tellingSwitches = [
  {
    key: 'notifyOnDone',
    title: 'Notify when a spark is done',
    hint: 'A notification and a soft chime; the daughter orb merges back into Pavu',
  },
  { key: 'notifyOnNeedsYou', title: 'Notify when a spark needs you', hint: 'Its orb turns amber until you reply' },
  {
    key: 'speakSummaries',
    title: 'Speak summaries',
    hint: 'Pavu tells you what a spark found, or asks its question, at the next quiet moment',
  },
] as const;

export function AgentsSection({ companionState }: SectionProps) {
  const { settings, brainSupport } = companionState.agents;
  const { permissionDefaults, maxRuntimeMinutes } = settings;
  // Used for the label of the default chip alone; choosing that chip stores null and not this
  // number.
  const { defaultMaxRuntimeMinutes } = companionState.cloud.agentsConfig;

  // Null is a real choice among the time limits and stands for the default, so it is sent as a
  // value. A chip is selected on an exact match: with a stored limit of 45, none of them would be
  // lit. The permissions are sent as a whole set with one key replaced, whereas the switches under
  // "Telling you" send their single key.
  return (
    <>
      <SectionHeading
        eyebrow="Sparks"
        title="Pavu's background helpers"
        subtitle="A spark works on a task while you keep working: it never touches your mouse or keyboard. New sparks start with these permissions; each spark's chat can change its own."
      />
      <div className="flex flex-col gap-7">
        {brainSupport === 'local-only' && (
          <Notice tone="info">
            With only an OpenAI key, sparks can't search the web. Add an Anthropic key, or use Pavu Cloud, for research.
          </Notice>
        )}
        <SettingsGroup label="New sparks may">
          {agentPermissionKeys.map((key) => (
            <SettingCard key={key} {...agentPermissionLabels[key]}>
              <Toggle
                isOn={permissionDefaults[key]}
                action={(isOn) => change({ permissionDefaults: { ...permissionDefaults, [key]: isOn } })}
              />
            </SettingCard>
          ))}
        </SettingsGroup>
        <MorningBriefSettingsGroup companionState={companionState} />
        <SettingsGroup
          label="Time limit"
          note="Working time per run; waiting for your reply doesn't count. A stopped spark can be resumed."
        >
          <div className="flex flex-wrap gap-1.5">
            {[null, ...runtimeChoices].map((minutes) => (
              <Chip
                key={minutes ?? 'default'}
                isSelected={minutes === maxRuntimeMinutes}
                onClick={() => sendAction(change({ maxRuntimeMinutes: minutes }))}
              >
                {minutes === null ? `Default (${defaultMaxRuntimeMinutes} min)` : runtimeLabel(minutes)}
              </Chip>
            ))}
          </div>
        </SettingsGroup>
        <SettingsGroup
          label="Telling you"
          note="Esc stops only the foreground Pavu. Stop a spark from its chat, with “Stop all sparks”, or by simply telling Pavu to drop it. Sparks' history stays on this Mac, and their files are in ~/Pavu/Agents."
        >
          {tellingSwitches.map(({ key, title, hint }) => (
            <SettingCard key={key} title={title} hint={hint}>
              <Toggle isOn={settings[key]} action={(isOn) => change({ [key]: isOn })} />
            </SettingCard>
          ))}
        </SettingsGroup>
      </div>
    </>
  );
}

/**
 * Only builds the action; sending it is up to the control that calls this.
 */
function change(changes: AgentSettingsChanges): AppAction {
  return { type: 'setAgentSettings', changes };
}

function runtimeLabel(minutes: number): string {
  // Below an hour the minutes stand as they are, so 30 gives "30 min". From 60 on they are
  // divided: 60 gives "1 h" and 120 gives "2 h". A choice of 90 would read "1.5 h".
  return minutes < 60 ? `${minutes} min` : `${minutes / 60} h`;
}
