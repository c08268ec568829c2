/*
 * Checks the pure functions behind the approval form: how clicks and typed words become answers,
 * which facts are listed and in what words, and how long blanks are shown. Drafts are built by
 * replaying clicks through `withOptionToggled`, so the answer cases cover toggling as well.
 */
import { deskApprovalSchema } from '@common/desk/deskApproval';
import { expect, it } from 'vitest';
import { answersOf, emptyDraft, factRows, withOptionToggled } from './approvalForm';

const one = { questionId: 'one', question: '?', multiSelect: false, options: [] };
const many = { ...one, questionId: 'many', multiSelect: true };

/**
 * Each character of `labels` is one click, in order. On `many`, "cabc" picks c, a and b, and the
 * last c takes the first away, leaving a and b.
 */
function clicked(question: typeof one, labels: string, ownWords = '') {
  const draft = [...labels].reduce((sofar, label) => withOptionToggled(question, sofar, label), emptyDraft);
  return [question.questionId, { ...draft, ownWords }] as const;
}

it.each([
  [clicked(one, 'ab'), clicked(many, 'cabc', ' mine '), { one: ['b'], many: ['a', 'b', 'mine'] }],
  [clicked(one, 'a', 'mine'), clicked(many, 'b'), { one: ['mine'], many: ['b'] }],
  [clicked(one, 'aa', '  '), clicked(many, 'b'), null],
])('answers only when every question has an answer (%#)', (first, second, answers) => {
  expect(answersOf([one, many], new Map([first, second]))).toEqual(answers);
});

it('lists the facts that have a value', () => {
  // `constructor` is a name every plain object inherits; it must fall back to "Use" like any
  // unknown action. The empty site must give no row.
  const facts = { site: '', action: 'constructor', element: 'Pay', typed: 'hi', reason: 'spends money' };
  const approval = deskApprovalSchema.parse({
    id: '',
    taskId: '',
    title: '',
    kind: '',
    hasScreenshot: false,
    allowedDecisions: [],
    facts,
  });
  expect(factRows(approval).map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'It will: Use Pay',
    'Typing: “hi”',
    'Why it asks: It spends money',
  ]);
});

// The last case has a run of 11 characters over four lines, within both limits, so it stays as it
// is.
it.each([
  [`echo ok${'\n'.repeat(900)}rm -r ~`, 'echo ok [900 blank characters] rm -r ~'],
  [`echo ok${' \u200b\u2800'.repeat(300)}; sh`, 'echo ok [900 blank characters] ; sh'],
  ['cd app\n\n\n        make', 'cd app\n\n\n        make'],
])('lets no run of blanks push the end of a fact out of sight (%#)', (command, shown) => {
  expect(factRows({ facts: { command } })).toEqual([{ label: 'Command', value: shown }]);
});
