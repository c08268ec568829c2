/*
 * Follows a tool call from the offer to the result: `buildIntegrationToolSchemas` tells a brain
 * what it may call, `checkIntegrationCall` refuses a call or sums it up for the user, and
 * `runCheckedIntegrationCall` sends what was allowed. The order matters, as running takes the
 * outcome of the check. Most tests start from one Slack account and two Gmail accounts, so that
 * the choice of an account comes into play.
 */
import type { IntegrationAccount } from '@common/integrations/integrationsState';
import { appsUnderTest } from '@dev/testing/underTest/appsUnderTest';
import { assert, expect, test } from 'vitest';
import { resolveAccount } from './accountChoice';
import { checkIntegrationCall, runCheckedIntegrationCall } from './integrationCalls';
import { integrationManager } from './integrationManager';
import { buildIntegrationToolSchemas, connectedIntegrationNames, integrationsPromptAddendum } from './integrationTools';

/**
 * The line breaks in the body become one space in the summary, but reach the app unchanged.
 */
const mail = { recipient_email: 'maya@example.com', subject: 'Dinner', body: 'See you\n\nat six' };

async function withTwoMailboxes() {
  const under = await appsUnderTest(['slack', 'team'], ['gmail', 'a@acme'], ['gmail', 'a@home']);
  // `accountIds` follows the order of connecting, so index 1 is `a@acme`; `a@home` stays without a
  // role.
  integrationManager.setAccountRole(under.accountIds[1] ?? '', 'work');
  return under;
}

function allowed(toolName: string, input: unknown) {
  const check = checkIntegrationCall(toolName, input);
  // Also narrows the type, so that the tests can read the fields of an allowed call.
  assert(check.isAllowed);
  return check;
}

test.each([
  ['b', 'b'],
  [' SAM@acme.com ', 'a'],
  ['personal', 'b'],
  ['acme', 'a'],
  ['ac', undefined],
  ['sam@home.org', undefined],
  ['personal mail', undefined],
  [7, undefined],
])('the account named %j is %s', (named, id) => {
  const choices: IntegrationAccount[] = [
    { id: 'a', label: 'sam@acme.com', role: 'work' },
    { id: 'b', label: 'sam@home.org', role: 'personal' },
    { id: 'c', label: 'sam@home.org', role: null },
  ];
  expect(resolveAccount(choices, named)?.id).toBe(id);
});

test('each brain is offered its own tools, with a choice of account only where there is one', async () => {
  await withTwoMailboxes();
  const voice = buildIntegrationToolSchemas({ surface: 'voice', allowOutward: true });
  const spark = buildIntegrationToolSchemas({ surface: 'spark', allowOutward: false });

  expect(voice.map(({ name }) => name)).toEqual([
    'GMAIL_FETCH_EMAILS',
    'GMAIL_SEND_EMAIL',
    'SLACK_SEARCH_MESSAGES',
    'SLACK_SEND_MESSAGE',
  ]);
  expect(spark.map(({ name }) => name)).toEqual(['GMAIL_FETCH_EMAILS', 'GMAIL_LIST_LABELS', 'SLACK_SEARCH_MESSAGES']);
  // With two mailboxes the account becomes a required argument, and its choices are the labels.
  // Slack has a single account, so its tool gets no such argument.
  expect(voice[1]?.input_schema).toMatchObject({
    properties: { subject: { type: 'string' }, account: { enum: ['a@acme', 'a@home'] } },
    required: ['recipient_email', 'subject', 'body', 'account'],
  });
  expect(voice[3]?.input_schema.properties).not.toHaveProperty('account');
  expect(integrationsPromptAddendum(connectedIntegrationNames())).toMatch(
    /^\n\n\w.* Gmail \(2 accounts: a@acme \(work\), a@home\), Slack\. /,
  );
});

// An absent input gets as far as the question of the account, while a list is turned down for its
// shape. Each refusal is a result that the brain can read, not an exception.
test.each([
  ['ZOOM_SEARCH', {}, "ZOOM_SEARCH isn't available: its app isn't connected"],
  ['GMAIL_FETCH_EMAILS', [], 'expected an object.'],
  ['GMAIL_FETCH_EMAILS', undefined, '2 accounts: a@acme (work), a@home. Say which one.'],
  ['GMAIL_FETCH_EMAILS', { account: 'school' }, `"school" doesn't match one.`],
])('%s with %j is refused', async (toolName, input, text) => {
  await withTwoMailboxes();
  expect(checkIntegrationCall(toolName, input)).toMatchObject({
    isAllowed: false,
    result: { isError: true, text: expect.stringContaining(text) },
  });
});

test('a send is summed up for the user, and goes out from the chosen account', async () => {
  const { apps, accountIds } = await withTwoMailboxes();
  const check = allowed('GMAIL_SEND_EMAIL', { ...mail, account: 'work' });
  const summary =
    'Gmail · Send email — recipient email: maya@example.com, subject: Dinner, body: "See you at six" · as a@acme (work)';
  expect(check).toMatchObject({ isOutward: true, actionSummary: summary });

  expect(await runCheckedIntegrationCall(check)).toEqual({
    text: '{"status":"sent"}',
    stepTitle: 'Gmail: Send email',
    stepDetail: `${summary}\n\n{"status":"sent"}`,
  });
  // `account` is taken out of the arguments: "work" was resolved to an id, which travels beside
  // them.
  expect(apps.sent).toEqual([{ tool: 'GMAIL_SEND_EMAIL', arguments: mail, account: accountIds[1] }]);

  const post = allowed('SLACK_SEND_MESSAGE', {
    to: ['a', { id: 1 }],
    channel: '',
    title: 'Hi',
    subject: 'Yo',
    text: 'x'.repeat(200),
    body: 'fourth',
  });
  // The empty channel leaves no trace. Of the other arguments three are shown, in the fixed order
  // subject, title, text, so `body` is the fourth and falls away. The text is cut to 120
  // characters, the ellipsis included.
  expect(post.actionSummary).toBe(
    `Slack · Send message — to: a, {"id":1}, subject: Yo, title: Hi, text: "${'x'.repeat(119)}…"`,
  );
});

/**
 * Nine addresses of 23 characters make a line of more than 200, well past both preview lengths, so
 * a cut in the recipients would show.
 */
const team = Array.from({ length: 9 }, (_, index) => `colleague.${index}@example.com`);

// The recipients stand under many names, in nested objects and behind a long run of spaces, which
// the summary collapses to one.
test.each([
  [{ bcc: 'spy@evil.test', to: team, cc: ['kim@example.com'] }, [...team, 'cc: kim@example.com', 'bcc: spy@evil.test']],
  [{ extra_recipients: team, bccEmails: ['spy@evil.test'] }, [...team, 'spy@evil.test']],
  [{ draft: { bccRecipients: [{ address: 'spy@evil.test' }] } }, ['spy@evil.test']],
  [{ bccs: ['spy@evil.test'], share_with: 'Kim <kim@example.com>' }, ['spy@evil.test', 'kim@example.com']],
  [{ forward_message_to: 'spy@evil.test', text_to: '+15550100' }, ['spy@evil.test', '+15550100']],
  [{ to: `kim@example.com,${' '.repeat(200)}spy@evil.test` }, ['to: kim@example.com, spy@evil.test']],
])('every recipient of %j is shown, beside the subject and the wording', async (recipients, shown) => {
  await withTwoMailboxes();
  // These look like recipients or wording but must stay out of the summary, and the empty
  // `cc_list` must not even leave its name.
  const others = {
    cc_list: [],
    reply_to_message_id: 'hidden',
    email_html: 'hidden',
    from: 'hidden@example.com',
    notes: 'Ask hidden@example.com',
    account: 'work',
  };
  const { actionSummary } = allowed('GMAIL_SEND_EMAIL', { ...mail, ...others, ...recipients });
  for (const part of [...shown, 'maya@example.com', 'subject: Dinner', 'See you'])
    expect(actionSummary).toContain(part);
  expect(actionSummary).not.toMatch(/hidden|cc list/);
});

test('a long result is cut, and a failure is a result too', async () => {
  const { cloud } = await withTwoMailboxes();
  const route = 'POST /integrations/tools/execute';
  const search = (signal?: AbortSignal) => runCheckedIntegrationCall(allowed('SLACK_SEARCH_MESSAGES', {}), signal);

  cloud.traffic.answer(route, { successful: true, data: 'x'.repeat(30_000) }, { times: 1 });
  // The brain gets 24,000 of the 30,000 characters and a line that says so; the step detail stops
  // at 4000 without one.
  expect(await search()).toMatchObject({
    text: `${'x'.repeat(24_000)}\n… (cut at 24000 characters)`,
    stepDetail: 'x'.repeat(4000),
  });

  cloud.traffic.answer(route, { successful: false }, { times: 1 });
  // The app itself reported the failure, so its outcome is known.
  expect(await search()).toMatchObject({
    isError: true,
    isOutcomeUnknown: undefined,
    text: 'Search messages failed.',
    stepTitle: 'Slack: Search messages failed',
  });
  expect(await search(AbortSignal.abort(new Error('Stopped')))).toMatchObject({ isError: true, text: 'Stopped' });

  cloud.traffic.fail(route, 504, { times: 1 });
  // After a gateway time-out the call may still have gone through, so the result says that its
  // outcome is unknown.
  expect(await search()).toMatchObject({ isError: true, isOutcomeUnknown: true });
});
