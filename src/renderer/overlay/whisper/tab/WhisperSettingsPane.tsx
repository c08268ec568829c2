/*
 * Puts the whisper settings above a legend of the keyboard chords. The setting rows do their own
 * sending, so this pane just reads the state: hasCalendar adds a sentence about arming, and
 * isHotkeysEnabled decides how the legend looks.
 */
import type { WhisperState } from '@common/whisper/whisperState';
import clsx from 'clsx';
import { chordKeys, whisperHotkeys } from '../labels';
import { Chord } from '../parts/Chord';
import { Section } from '../parts/Section';
import { SettingRows } from './SettingRows';

/**
 * Built once when the module loads, from the same whisperHotkeys table that the start form reads.
 * Each text is also the React key of its row, so no two may be alike. Esc is written out by hand
 * and does not come from that table.
 */
const hotkeyLegend = [
  { keys: chordKeys(whisperHotkeys.toggle), text: 'Start or stop Whisper' },
  { keys: chordKeys(whisperHotkeys.answer), text: 'Answer that' },
  { keys: chordKeys(whisperHotkeys.missed), text: 'Missed that' },
  { keys: chordKeys(whisperHotkeys.screen), text: 'About my screen' },
  { keys: chordKeys(whisperHotkeys.notes), text: 'Also take meeting notes' },
  { keys: ['Esc'], text: 'Hide the latest whisper' },
];

/**
 * With hotkeys switched off the legend stays and its descriptions fade, so the user can still see
 * what the switch would bring. The chords themselves keep their full strength.
 */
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
