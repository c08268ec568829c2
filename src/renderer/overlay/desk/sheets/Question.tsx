/*
 * Renders one question as a group of option buttons with a free text field below. It is fully
 * controlled: each press or keystroke builds a new `AnswerDraft` and hands it to `onChange`, and
 * the marks change only when that draft comes back as a prop. The choice rules live in
 * `withOptionToggled`, so this component decides only how single and multiple choice look and are
 * announced.
 */
import type { DeskQuestion } from '@common/desk/deskApproval';
import { isEnter } from '@renderer/shared/dom/inputEvents';
import { CheckIcon } from '@renderer/shared/icons';
import clsx from 'clsx';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { type AnswerDraft, withOptionToggled } from './approvalForm';

interface QuestionProps {
  question: DeskQuestion;
  /** A question that comes alone is carried by the sheet's heading. */
  isTitled: boolean;
  draft: AnswerDraft;
  onChange(draft: AnswerDraft): void;
  /**
   * Called for Enter in the text field only; Enter on an option button is an ordinary press that
   * toggles it.
   */
  onEnter(): void;
}

export function Question({ question, isTitled, draft, onChange, onEnter }: QuestionProps) {
  const { header, multiSelect, options } = question;
  // The wording follows how `answersOf` treats the text: it joins the picks of a multiple choice
  // but replaces the pick of a single one.
  const ownWordsHint = multiSelect ? 'Or add your own' : 'Or answer in your own words';

  return (
    <fieldset aria-label={question.question} className="flex min-w-0 flex-col gap-1.5">
      {isTitled && (
        <div>
          {header && <PaneSectionLabel>{header}</PaneSectionLabel>}
          <p className="font-medium">{question.question}</p>
        </div>
      )}
      {options.map(({ label, description }) => {
        // An option is known by its label alone, here, in the draft and as the React key, so
        // labels must differ within a question. Two options with the same label would be marked
        // and toggled together.
        const isPicked = draft.picked.includes(label);
        return (
          <button
            key={label}
            type="button"
            {...{ role: multiSelect ? 'checkbox' : 'radio', 'aria-checked': isPicked }}
            onClick={() => onChange(withOptionToggled(question, draft, label))}
            className={clsx(
              'flex items-start gap-2.5 rounded-xl border px-3 py-1.5 text-left transition-colors disabled:opacity-55',
              isPicked
                ? 'border-pavu-indigo/60 bg-pavu-indigo/15'
                : 'border-pavu-border bg-white/3 enabled:hover:bg-white/6',
            )}
          >
            <span
              className={clsx(
                'mt-0.5 grid size-4 shrink-0 place-items-center border',
                multiSelect ? 'rounded-[5px]' : 'rounded-full',
                isPicked ? 'border-transparent bg-pavu-indigo' : 'border-white/30',
              )}
            >
              {isPicked &&
                (multiSelect ? <CheckIcon size={11} /> : <span className="size-1.5 rounded-full bg-white" />)}
            </span>
            <span>
              {label}
              {description && (
                <span className="block text-[11.5px] text-pavu-text-secondary leading-4">{description}</span>
              )}
            </span>
          </button>
        );
      })}
      <input
        aria-label={ownWordsHint}
        placeholder={ownWordsHint}
        value={draft.ownWords}
        onChange={({ target }) => onChange({ ...draft, ownWords: target.value })}
        onKeyDown={(event) => isEnter(event) && onEnter()}
        className="text-field shrink-0 disabled:opacity-55"
      />
    </fieldset>
  );
}
