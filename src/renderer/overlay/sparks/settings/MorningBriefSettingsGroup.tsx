/*
 * Lets the user turn the morning brief on, pick its time and days, and start one right away. The
 * companion state supplies the settings, whether there are sources to read, and the date of the
 * last brief. The time, the days and the start button appear only while the brief is on. Setting
 * changes go out as partial updates, and the start button sends an action of its own.
 */
import type { AppAction } from '@common/actions/appAction';
import { monthAndDay } from '@common/dates';
import { formatTimeOfDay, fromDateKey } from '@common/dayLabels';
import type { MorningBriefSettings } from '@common/sparks/morningBrief';
import { Button } from '@renderer/shared/controls/Button';
import { Chip } from '@renderer/shared/controls/Chip';
import { sendAction } from '@renderer/shared/pavuBridge';
import { SettingCard } from '../../controlCenter/blocks/SettingCard';
import { SettingsGroup } from '../../controlCenter/blocks/SettingsGroup';
import { Toggle } from '../../controlCenter/blocks/Toggle';
import type { SectionProps } from '../../controlCenter/viewProps';

/**
 * Kept as 24-hour text with two digits each, because the value is compared as text with the stored
 * time and is also put into a date string for display. "7:30" would fit neither.
 */
const morningBriefTimeChoices = ['07:00', '07:30', '08:00', '08:30', '09:00', '09:30', '10:00', '10:30', '11:00'];
/**
 * `as const` keeps the `days` values as literal types, which the settings action asks for.
 */
const dayChoices = [
  { days: 'weekdays', label: 'Weekdays' },
  { days: 'everyday', label: 'Every day' },
] as const;

export function MorningBriefSettingsGroup({ companionState }: SectionProps) {
  const { settings, hasSources, lastBriefDate } = companionState.morningBrief;
  const lastBrief = lastBriefDate ? `Last brief: ${formatBriefDate(lastBriefDate)}.` : 'No brief yet.';
  // Missing sources change the hint and disable "Brief me now", but the switch still works, so the
  // brief can be turned on before anything is connected.
  const hint = hasSources
    ? "A spark reads your Slack, calendar and mail, then Pavu tells you who needs you and what your day holds. If your Mac is asleep at that time, it waits until you're back."
    : 'Connect Slack, a calendar or mail in Integrations first: the brief is made from them.';

  return (
    <SettingsGroup
      label="Morning brief"
      note={`${lastBrief} You can also just ask Pavu: “brief me”, or “what's my day look like?”`}
    >
      <SettingCard title="Brief me every morning" hint={hint}>
        <Toggle isOn={settings.isEnabled} action={(isEnabled) => change({ isEnabled })} />
      </SettingCard>
      {settings.isEnabled && (
        <>
          <div className="flex flex-wrap gap-1.5">
            {morningBriefTimeChoices.map((time) => (
              <Chip key={time} isSelected={time === settings.time} onClick={() => sendAction(change({ time }))}>
                {formatBriefTime(time)}
              </Chip>
            ))}
          </div>
          <div className="flex gap-1.5">
            {dayChoices.map(({ days, label }) => (
              <Chip key={days} isSelected={days === settings.days} onClick={() => sendAction(change({ days }))}>
                {label}
              </Chip>
            ))}
            <Button
              variant="secondary"
              size="sm"
              className="ml-auto"
              disabled={!hasSources}
              onClick={() => sendAction({ type: 'startMorningBrief' })}
            >
              Brief me now
            </Button>
          </div>
        </>
      )}
    </SettingsGroup>
  );
}

/**
 * Carries just the keys that changed, so picking a time doesn't send the days along.
 */
function change(changes: Partial<MorningBriefSettings>): AppAction {
  return { type: 'setMorningBriefSettings', changes };
}

/** On a fixed day, so that a change of the clocks never shifts the hour. */
function formatBriefTime(time: string): string {
  // "07:30" becomes "2000-01-01T07:30", which has no zone and is therefore read as local time.
  return formatTimeOfDay(`2000-01-01T${time}`);
}

function formatBriefDate(dateKey: string): string {
  // The empty locale list means the user's default locale, which decides the language and order of
  // weekday, month and day.
  return fromDateKey(dateKey).toLocaleDateString([], { weekday: 'long', ...monthAndDay });
}
