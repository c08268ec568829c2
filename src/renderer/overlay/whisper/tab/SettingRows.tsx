/*
 * Draws the card of whisper settings, each row being a title and hint with a switch or a segmented
 * control. Rows read their value from the settings prop and keep no copy, so a control shows a new
 * value once changed settings come back down. A change travels as a setWhisperSettings action
 * built by actionToChange. SwitchRow and ChoiceSettingRow differ in their control and share
 * SettingRow for the layout.
 */
import type { AppAction } from '@common/actions/appAction';
import type { WhisperSettings } from '@common/whisper/whisperSettings';
import { type Choices, Segmented } from '@renderer/shared/controls/Segmented';
import { sendAction } from '@renderer/shared/pavuBridge';
import clsx from 'clsx';
import type { ReactNode } from 'react';
import { GlassCard } from '../../controlCenter/blocks/GlassCard';
import { SettingText } from '../../controlCenter/blocks/SettingCard';
import { Toggle } from '../../controlCenter/blocks/Toggle';
import { formatChoices, lensChoices } from '../labels';

/**
 * The keys are the stored values of the autoSuggest setting and have to match the strings in the
 * values list below; the texts are what the user reads.
 */
const autoSuggestLabels = { off: 'Off', interview_sales: 'Interview & sales', always: 'Always' };
const autoSuggestChoices: Choices<WhisperSettings['autoSuggest']> = {
  values: ['off', 'interview_sales', 'always'],
  labels: autoSuggestLabels,
};

export function SettingRows({ settings }: { settings: WhisperSettings }) {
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

/**
 * Name is the literal key of one setting. Keeping it generic lets settings[name] have the type of
 * that very setting instead of a union of them all.
 */
interface SettingProps<Name> extends RowProps {
  name: Name;
  settings: WhisperSettings;
}

/**
 * The action carries just the key that changed, such as { keepTranscripts: true }. A row therefore
 * can't send back an old value of another setting that was changed in the meantime.
 */
function actionToChange(changes: Partial<WhisperSettings>): AppAction {
  return { type: 'setWhisperSettings', changes };
}

/**
 * The three names allowed here are the on/off settings; another kind of setting needs
 * ChoiceSettingRow. What is left in row is the title, hint and layout for SettingRow. Toggle is
 * given a function that builds the action and nothing is sent here, unlike in ChoiceSettingRow,
 * where the handler calls sendAction itself.
 */
function SwitchRow({
  name,
  settings,
  ...row
}: SettingProps<'autoStartOnCall' | 'keepTranscripts' | 'isHotkeysEnabled'>) {
  return (
    <SettingRow {...row}>
      <Toggle label={row.title} isOn={settings[name]} action={(isOn) => actionToChange({ [name]: isOn })} />
    </SettingRow>
  );
}

/**
 * Name ties the choices to the setting: with name="defaultLens" the choices have to be those of
 * WhisperSettings['defaultLens'], so a list meant for another row fails the type check.
 */
function ChoiceSettingRow<Name extends 'autoSuggest' | 'defaultLens' | 'defaultFormat'>(
  props: SettingProps<Name> & { choices: Choices<WhisperSettings[Name]> },
) {
  // name, settings and choices are taken out first so that the spread passes on just the props
  // SettingRow knows.
  const { name, settings, choices, ...row } = props;
  return (
    <SettingRow {...row}>
      <Segmented
        label={row.title}
        value={settings[name]}
        choices={choices}
        onChange={(value) => sendAction(actionToChange({ [name]: value }))}
      />
    </SettingRow>
  );
}

/**
 * Stacked rows give the control the line under the text, for choices with long labels; otherwise
 * both share one line, centred on each other.
 */
function SettingRow({ title, hint, isStacked = false, children }: RowProps & { children: ReactNode }) {
  return (
    <div className={clsx('flex px-4.5 py-3', isStacked ? 'flex-col gap-2.5' : 'items-center gap-6')}>
      <SettingText title={title} hint={hint} />
      {children}
    </div>
  );
}
