import type { AppAction } from '@common/actions/appAction';
import type { WhisperSettings } from '@common/whisper/whisperSettings';
import type { WhisperState } from '@common/whisper/whisperState';
import { type Choices, Segmented } from '@renderer/shared/controls/Segmented';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { GlassCard } from '../../controlCenter/blocks/GlassCard';
import { Toggle } from '../../controlCenter/blocks/Toggle';
import { chordKeys, formatChoices, lensChoices, whisperHotkeys } from '../labels';
import { Chord } from '../parts/Chord';
import { Section } from '../parts/Section';

const autoSuggestLabels = { off: 'Off', interview_sales: 'Interview & sales', always: 'Always' };
const autoSuggestChoices: Choices<WhisperSettings['autoSuggest']> = {
  values: ['off', 'interview_sales', 'always'],
  labels: autoSuggestLabels,
};

const hotkeyLegend = [
  { keys: chordKeys(whisperHotkeys.toggle), text: 'Start or stop Whisper' },
  { keys: chordKeys(whisperHotkeys.answer), text: 'Answer that' },
  { keys: chordKeys(whisperHotkeys.missed), text: 'Missed that' },
  { keys: chordKeys(whisperHotkeys.screen), text: 'About my screen' },
  { keys: chordKeys(whisperHotkeys.notes), text: 'Also take meeting notes' },
  { keys: ['Esc'], text: 'Hide the latest whisper' },
];

export function WhisperSettingsPane({ whisper: { settings, hasCalendar } }: { whisper: WhisperState }) {
  return (
    <>
      <Section title="Settings">
        <SettingRows settings={settings} />
        <p className="px-1 text-[12px] text-pavu-text-tertiary leading-[17px]">
          Nothing is recorded or kept unless you turn on Keep transcripts.
          {hasCalendar && ' Your calendar is connected, so Pavu arms Whisper a few minutes before calls with a link.'}
        </p>
      </Section>
      <Section title="Hotkeys">
        <dl className="grid grid-cols-[auto_1fr] items-center gap-x-4 gap-y-2 text-[13px]">
          {hotkeyLegend.map(({ keys, text }) => (
            <div key={text} className="contents">
              <dt className="flex">
                <Chord keys={keys} />
              </dt>
              <dd className={clsx('text-pavu-text-secondary', !settings.isHotkeysEnabled && 'opacity-45')}>{text}</dd>
            </div>
          ))}
        </dl>
      </Section>
    </>
  );
}

function SettingRows({ settings }: { settings: WhisperSettings }) {
  return (
    <GlassCard className="divide-y divide-white/6 rounded-2xl">
      <SwitchRow
        title="Start on calls"
        hint="Start on its own when a call window appears. Off: a quiet offer by the orb instead."
        name="autoStartOnCall"
        settings={settings}
      />
      <ChoiceSettingRow
        title="Suggest on its own"
        hint="When the other side asks a question, Pavu whispers an answer without being asked."
        name="autoSuggest"
        choices={autoSuggestChoices}
        settings={settings}
        isStacked
      />
      <ChoiceSettingRow
        title="Default lens"
        hint="Who you're usually talking to; you can change it on each call."
        name="defaultLens"
        choices={lensChoices}
        settings={settings}
        isStacked
      />
      <ChoiceSettingRow
        title="Default format"
        hint="A line, a few bullets, or a short script to read from."
        name="defaultFormat"
        choices={formatChoices}
        settings={settings}
      />
      <SwitchRow
        title="Keep transcripts"
        hint="Keep each session's transcript on this computer. Off: only the summary and the whispers stay."
        name="keepTranscripts"
        settings={settings}
      />
      <SwitchRow
        title="Hotkeys"
        hint="Control + Option chords to start Whisper and ask from any call."
        name="isHotkeysEnabled"
        settings={settings}
      />
    </GlassCard>
  );
}

interface RowProps {
  title: string;
  hint: string;
  /** The control stands under the text instead of beside it. */
  isStacked?: boolean;
}

interface SettingProps<Name> extends RowProps {
  name: Name;
  settings: WhisperSettings;
}

function change(changes: Partial<WhisperSettings>): AppAction {
  return { type: 'setWhisperSettings', changes };
}

function SwitchRow({
  name,
  settings,
  ...row
}: SettingProps<'autoStartOnCall' | 'keepTranscripts' | 'isHotkeysEnabled'>) {
  return (
    <SettingRow {...row}>
      <Toggle label={row.title} isOn={settings[name]} action={(isOn) => change({ [name]: isOn })} />
    </SettingRow>
  );
}

function ChoiceSettingRow<Name extends 'autoSuggest' | 'defaultLens' | 'defaultFormat'>(
  props: SettingProps<Name> & { choices: Choices<WhisperSettings[Name]> },
) {
  const { name, settings, choices, ...row } = props;
  return (
    <SettingRow {...row}>
      <Segmented
        label={row.title}
        value={settings[name]}
        choices={choices}
        onChange={(value) => sendAction(change({ [name]: value }))}
      />
    </SettingRow>
  );
}

function SettingRow({ title, hint, isStacked = false, children }: RowProps & { children: ReactNode }) {
  return (
    <div className={clsx('flex px-4.5 py-3', isStacked ? 'flex-col gap-2.5' : 'items-center gap-6')}>
      <div className="min-w-0 flex-1">
        <p className="font-semibold text-[14px] leading-5">{title}</p>
        <p className="mt-0.5 text-[12px] text-pavu-text-secondary leading-[17px]">{hint}</p>
      </div>
      {children}
    </div>
  );
}
