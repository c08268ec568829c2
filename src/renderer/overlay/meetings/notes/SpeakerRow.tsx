/*
 * Shows one voice of a meeting with an initial, its label and a sample quote, and lets the user
 * name it. Whether the label is generic decides most of the row: an unnamed voice gets a muted "?"
 * and shortcuts for naming, a named one just its editable label. A typed name and an accepted
 * suggestion both end in the same store call.
 */
import type { MeetingSpeaker } from '@common/meetings/meeting';
import { TextButton } from '@renderer/shared/controls/TextButton';
import clsx from 'clsx';
import { EditButton, InlineField } from '../parts/InlineField';
import { nameSpeaker } from '../store/edits';
import { isGenericSpeakerLabel } from './speakers';

export function SpeakerRow({ meetingId, speaker }: { meetingId: string; speaker: MeetingSpeaker }) {
  const { id, label, suggestedName, sampleQuote } = speaker;
  const isUnnamed = isGenericSpeakerLabel(label);
  // Destructuring a string takes its first whole character, and the default steps in when there is
  // none. "sam" gives "S", while a generic label such as "Speaker 2" gives "?" and not a
  // misleading "S".
  const [initial = '?'] = isUnnamed ? '' : label.trim().toUpperCase();
  // Binds both ids, so the field and the suggestion need to pass just the new name.
  const name = (newLabel: string) => nameSpeaker(meetingId, id, newLabel);

  // The draft is separate from the value so that a label like "Speaker 2" is displayed but not
  // offered as text to edit. The suggestion and the text button vanish once the label is no longer
  // generic; clicking the label still allows a later correction.
  return (
    <li className="flex items-start gap-3 py-1.5">
      <span
        aria-hidden
        className={clsx(
          'mt-0.5 grid size-8 shrink-0 place-items-center rounded-full font-semibold text-[13px] inset-ring inset-ring-white/12',
          isUnnamed ? 'bg-white/5 text-pavu-text-tertiary' : 'bg-linear-to-br from-pavu-violet/55 to-pavu-indigo/30',
        )}
      >
        {initial}
      </span>
      <div className="min-w-0 flex-1">
        <div className="flex h-6 items-center gap-2.5 font-medium text-[13.5px]">
          <InlineField
            value={label}
            draft={isUnnamed ? '' : label}
            label="Their name"
            placeholder="Their name"
            className="h-6 w-56"
            onCommit={name}
          >
            {(edit) => (
              <>
                <EditButton title="Name this voice" pencilSize={11} onClick={edit}>
                  {label}
                </EditButton>
                {isUnnamed && suggestedName && <Suggestion name={suggestedName} onTake={name} />}
                {isUnnamed && <TextButton onClick={edit}>{suggestedName ? 'Someone else' : 'Name them'}</TextButton>}
              </>
            )}
          </InlineField>
        </div>
        {sampleQuote && (
          <p className="line-clamp-2 text-[12.5px] text-pavu-text-tertiary italic leading-[18px]">“{sampleQuote}”</p>
        )}
      </div>
    </li>
  );
}

/**
 * Takes the name with one click, without opening the field. Spaces around the suggestion are
 * trimmed here, before it is handed on.
 */
function Suggestion({ name, onTake }: { name: string; onTake(name: string): void }) {
  return (
    <button
      type="button"
      title={`Name this voice ${name}`}
      onClick={() => onTake(name.trim())}
      className="h-5.5 shrink-0 rounded-full border border-pavu-cyan/40 bg-pavu-cyan/10 px-2.5 text-[11.5px] text-pavu-cyan transition-colors hover:bg-pavu-cyan/20"
    >
      {name}?
    </button>
  );
}
