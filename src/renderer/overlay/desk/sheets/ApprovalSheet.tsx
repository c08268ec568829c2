/*
 * Shows one approval as a sheet and sends what the user decides. If it carries questions, each
 * keeps a draft, and the drafts together become the answers that "Answer" sends; without questions
 * an "Allow once" button takes that place. Each decision goes through decide, which locks the form
 * while the call runs, closes the sheet on success and shows the error otherwise.
 */
import {
  type DeskAnswers,
  type DeskApproval,
  type DeskDecision,
  incompleteApprovalNotice,
} from '@common/desk/deskApproval';
import type { DeskTask } from '@common/desk/deskTask';
import { Button } from '@renderer/shared/controls/Button';
import { useIsDeafAtFirst } from '@renderer/shared/hooks/useIsDeafAtFirst';
import { Fragment, useState } from 'react';
import { PaneSectionLabel } from '../../controlCenter/blocks/labels';
import { useDeskImage } from '../useDeskImage';
import { type AnswerDraft, answersOf, emptyDraft, factRows } from './approvalForm';
import { Question } from './Question';
import {
  FinePrint,
  LoadingBlock,
  ProblemLine,
  Sheet,
  SheetBody,
  SheetFooter,
  SheetHeader,
  SheetHeading,
} from './Sheet';

/**
 * For these kinds "Allow once" takes the caution look; the decision that it sends is the same.
 */
const riskyKinds = ['buy', 'delete'];
const screenshotHeight = 180;

interface ApprovalSheetProps {
  approval: DeskApproval;
  /**
   * When undefined, the section that quotes the task is left out.
   */
  task: DeskTask | undefined;
  /** The site of the page that the Desk is on, when the user could take that page over. */
  pageSite: string | null;
  onTakeOver(site: string): void;
  onClose(): void;
}

export function ApprovalSheet({ approval, task, pageSite, onTakeOver, onClose }: ApprovalSheetProps) {
  // Keyed by question id. A question without an entry reads as emptyDraft, so the map can start
  // empty. Each edit puts a new Map in its place, because React would not render again for the
  // same one changed in place.
  const [drafts, setDrafts] = useState<ReadonlyMap<string, AnswerDraft>>(new Map());
  const [isBusy, setIsBusy] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const isDeaf = useIsDeafAtFirst();

  // The defaults turn missing facts into an approval without questions and with the ordinary
  // button.
  const { site, kind = '', questions = [] } = approval.facts;
  const isAsking = questions.length > 0;
  // Worked out anew on each render from the drafts, and falsy as long as they do not make up a
  // full set of answers, which keeps "Answer" disabled.
  const answers = answersOf(questions, drafts);

  // A failed call leaves the sheet open with its drafts, and the form is unlocked again, so the
  // user can retry.
  async function decide(decision: DeskDecision, given?: DeskAnswers): Promise<void> {
    setIsBusy(true);
    const result = await pavu.decideDeskApproval(approval.id, decision, given);
    setIsBusy(false);
    if (result.ok) onClose();
    else setProblem(result.error);
  }

  // The check on answers is needed although the button is disabled without them, because this also
  // goes to each Question as onEnter.
  const sendAnswers = () => answers && void decide('answer', answers);

  // The fieldset disables the controls inside it during a call, so a decision is not sent twice;
  // the header with its onClose lies outside. An incomplete approval without questions can only be
  // denied here: both allow buttons are off, and a notice says so unless an error takes its place.
  // The "always" button needs both a site and "allow-always" among the allowed decisions.
  return (
    <Sheet label="Your Desk asks" isDeaf={isDeaf}>
      <SheetHeader onClose={onClose}>
        <p className="section-caption text-pavu-amber">Your Desk asks</p>
        <SheetHeading>{approval.title}</SheetHeading>
      </SheetHeader>
      <fieldset disabled={isBusy} className="contents">
        <SheetBody className="space-y-3.5">
          {!isAsking && approval.summary && <p className="select-text text-pavu-text-secondary">{approval.summary}</p>}
          {questions.map((question) => (
            <Question
              key={question.questionId}
              question={question}
              isTitled={questions.length > 1}
              draft={drafts.get(question.questionId) ?? emptyDraft}
              onChange={(draft) => setDrafts(new Map(drafts).set(question.questionId, draft))}
              onEnter={sendAnswers}
            />
          ))}
          <Evidence approval={approval} task={task} />
        </SheetBody>
        <SheetFooter>
          <ProblemLine problem={problem ?? (approval.isIncomplete && !isAsking ? incompleteApprovalNotice : null)} />
          <div className="grid grid-cols-2 gap-2">
            <Button variant="secondary" onClick={() => decide('deny')}>
              Not now
            </Button>
            {isAsking ? (
              <Button disabled={!answers} onClick={sendAnswers}>
                Answer
              </Button>
            ) : (
              <Button
                variant={riskyKinds.includes(kind) ? 'caution' : 'primary'}
                disabled={approval.isIncomplete}
                onClick={() => decide('allow-once')}
              >
                Allow once
              </Button>
            )}
          </div>
          {isAsking && <OtherWays pageSite={pageSite} onTakeOver={onTakeOver} />}
          {site && approval.allowedDecisions.includes('allow-always') && (
            <Button variant="ghost" size="sm" disabled={approval.isIncomplete} onClick={() => decide('allow-always')}>
              <span className="truncate">Always let it act on {site}</span>
            </Button>
          )}
        </SheetFooter>
      </fieldset>
    </Sheet>
  );
}

/** What the user needs to judge it by: the screen, the facts and the job. */
function Evidence({ approval, task }: Pick<ApprovalSheetProps, 'approval' | 'task'>) {
  // Hooks must run on every render, so the condition sits in the argument: null stands for no
  // screenshot to fetch. Until the picture is there, a block of fixed height holds its place.
  const shot = useDeskImage('approval', approval.hasScreenshot ? approval.id : null);
  return (
    <>
      {approval.hasScreenshot && !shot && <LoadingBlock height={screenshotHeight} />}
      {shot && (
        <img
          src={shot}
          alt="The Desk's screen when it asked"
          draggable={false}
          className="w-full rounded-xl border border-pavu-border-strong"
        />
      )}
      <dl className="grid select-text grid-cols-[86px_1fr] gap-y-1 text-[12.5px] empty:hidden">
        {factRows(approval).map(({ label, value }) => (
          <Fragment key={label}>
            <dt className="text-pavu-text-tertiary">{label}</dt>
            <dd className="whitespace-pre-wrap">{value}</dd>
          </Fragment>
        ))}
      </dl>
      {task && (
        <section>
          <PaneSectionLabel>For the task</PaneSectionLabel>
          <p className="select-text whitespace-pre-line text-pavu-text-secondary">{task.text}</p>
        </section>
      )}
    </>
  );
}

/**
 * Without a pageSite both the button and the sentence that explains it drop out, and only the note
 * on "Not now" remains. Taking over sends no decision from here, so the question still needs its
 * answer afterwards.
 */
function OtherWays({ pageSite, onTakeOver }: Pick<ApprovalSheetProps, 'pageSite' | 'onTakeOver'>) {
  return (
    <>
      {pageSite && (
        <Button variant="secondary" onClick={() => onTakeOver(pageSite)}>
          <span className="truncate">Do it yourself on {pageSite}</span>
        </Button>
      )}
      <FinePrint>
        {pageSite &&
          "Doing it yourself takes over the Desk's page with your mouse; come back and answer when you're done. "}
        Not now lets the Desk carry on with its best judgment.
      </FinePrint>
    </>
  );
}
