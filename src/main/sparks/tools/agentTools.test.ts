/*
 * Calls the tool entry points as the brain would and checks both what is offered and what each
 * call returns. Permissions, memory and the connected Gmail tools are set up by each test or by
 * the shared hook, so that one switch at a time decides the outcome. File tools run on a real
 * workspace folder, while sending mail is mocked. The last test covers the previews that go to the
 * log.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { recordOf } from '@common/records';
import { agentPermissionsSchema } from '@common/sparks/agentSettings';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { sparkToolContext } from '@dev/testing/samples/sparkToolContext';
import { testMemoryStore } from '@dev/testing/underTest/testMemory';
import { integrationManager } from '@main/integrations/integrationManager';
import { beforeEach, expect, test, vi } from 'vitest';
import { buildAgentServerTools, buildAgentToolSchemas, runAgentTool } from './agentTools';
import { logPreview, logPreviewOfInput } from './logPreview';

/**
 * Gives every permission the same value, with the names taken from the schema so that a new switch
 * is included.
 */
const everySwitch = (isOn: boolean) => recordOf(agentPermissionsSchema.keyof().options, () => isOn);

const gmailTool = (slug: string, name: string, isOutward: boolean) =>
  ({ slug, name, isOutward, integrationId: 'gmail', description: name, inputSchema: {}, isVoice: false }) as const;

beforeEach(() => {
  installFakeDesktop();
  // Replaces the getter, so the manager reports one tool that only reads and one that acts
  // outwardly.
  vi.spyOn(integrationManager, 'usableTools', 'get').mockReturnValue([
    gmailTool('GMAIL_FETCH_EMAILS', 'Fetch emails', false),
    gmailTool('GMAIL_SEND_EMAIL', 'Send email', true),
  ]);
});

test('the brain is offered what the permissions allow', () => {
  const offered = (isOn: boolean, memoryStore: ReturnType<typeof testMemoryStore> | null) =>
    buildAgentToolSchemas(sparkToolContext({ permissions: everySwitch(isOn), memoryStore }));
  // With all switches on and memory present nothing is filtered out, so the other offers are
  // compared against this list.
  const all = offered(true, testMemoryStore());
  const names = (tools: typeof all) => tools.map(({ name }) => name);
  const lackedBy = (tools: typeof all) =>
    names(all)
      .filter((name) => !names(tools).includes(name))
      .join(' ');

  // The 18 are the built-in tools, and the 2 are the Gmail tools from the hook.
  expect(all).toHaveLength(18 + 2);
  // Both memory switches are on here; the missing store alone removes the two tools.
  expect(lackedBy(offered(true, null))).toBe('recall remember');
  // Control and place tools are absent from this list because they stay on offer with every switch
  // off.
  expect(lackedBy(offered(false, testMemoryStore()))).toBe(
    'write_file append_file read_file list_files write_csv run_command recall remember GMAIL_FETCH_EMAILS GMAIL_SEND_EMAIL',
  );
  expect(JSON.stringify(all)).not.toMatch(/\$schema|oneOf/);
  // The first tool is the progress report, and its length limit has to survive the conversion to
  // JSON Schema.
  expect(JSON.stringify(all[0])).toContain('"maxLength":80');
  // A limit of 0 drops web search altogether rather than offering it with no uses.
  expect(buildAgentServerTools({ maxSearchesPerRequest: 0, maxFetchesPerRequest: 2 })).toEqual([
    { type: 'web_fetch_20250910', name: 'web_fetch', max_uses: 2, max_content_tokens: 30_000 },
  ]);
});

// The rows stop at different points of a call. finish is a known tool but has nothing to run here;
// a missing file fails only while running, and its ENOENT comes back as text. show_place gets past
// the permission check with every switch off and is turned down by the tool itself.
test.each([
  ['finish', { summary: 'All done.' }, true, 'There is no tool called finish.'],
  ['read_file', { path: 'a' }, false, "You don't have permission to use read_file right now."],
  ['read_file', { path: 'a' }, true, 'ENOENT'],
  ['read_file', { path: '  ' }, true, 'A file path is required.'],
  ['write_file', { path: 'x'.repeat(401), content: '' }, true, 'Invalid arguments for write_file: path: '],
  ['recall', { from: 'last week' }, true, 'Invalid arguments for recall: from: must be an ISO date like 2026-10-03'],
  ['show_place', { place: 'Home' }, false, 'The map is not available right now (signed out).'],
  ['GMAIL_FETCH_EMAILS', {}, false, "You don't have permission to use connected apps right now."],
])('%s with %j (allowed: %s) is an error that the brain can read', async (name, input, isAllowed, text) => {
  const context = sparkToolContext({ permissions: everySwitch(isAllowed), memoryStore: testMemoryStore() });
  expect(await runAgentTool(context, name, input)).toMatchObject({
    isError: true,
    text: expect.stringContaining(text),
  });
});

test('a CSV is appended to without its header, even a header that holds a line break', async () => {
  const context = sparkToolContext();
  // The header contains a line break, so it fills two lines of the file. Code that took the header
  // for a single line would go wrong on it.
  const table = { path: 'leads', headers: ['a\r\nb'] };
  await runAgentTool(context, 'write_csv', { ...table, rows: [[1]] });
  expect(await runAgentTool(context, 'write_csv', { ...table, rows: [[2], [3]], mode: 'append' })).toMatchObject({
    text: 'Appended 2 row(s) × 1 column(s) to leads.csv.',
    stepTitle: 'Added rows to leads.csv (2 rows)',
    didChangeFiles: true,
  });
  // The header appears once, in quotes because of its line break, followed by the first row and
  // the two appended ones.
  expect(readFileSync(join(context.workspacePath, 'leads.csv'), 'utf8')).toBe('"a\r\nb"\r\n1\r\n2\r\n3\r\n');
});

test('what a spark remembers it can recall', async () => {
  // Both calls share this context, and with it the store that the first one writes to.
  const context = sparkToolContext({ permissions: everySwitch(true), memoryStore: testMemoryStore() });
  await runAgentTool(context, 'remember', { statement: 'The user works at Norda' });
  expect(await runAgentTool(context, 'recall', { query: 'Norda' })).toMatchObject({
    text: expect.stringContaining('The user works at Norda'),
    stepTitle: 'Recalled "Norda"',
    stepKind: 'memory',
  });
});

test('mail is sent only with outward actions on', async () => {
  const execute = vi.spyOn(integrationManager, 'execute').mockResolvedValue({ isSuccessful: true, text: 'ok' });
  // The default context is built anew for each call and doesn't allow outward actions.
  const send = (context = sparkToolContext()) => runAgentTool(context, 'GMAIL_SEND_EMAIL', { to: 'ana@a.example' });
  // The refusal describes the action, recipient included, so that the brain can tell the user what
  // would have happened. The mock must not have been called by then.
  expect((await send()).text).toMatch(/^This would [a-z].*ana@a.example.*, an outward action you don't have/);
  expect(execute).not.toHaveBeenCalled();
  const sent = await send(sparkToolContext({ permissions: everySwitch(true) }));
  expect(sent).toMatchObject({ text: 'ok', stepTitle: 'Gmail: Send email', stepKind: 'integration' });
});

test('secrets stay out of the log, also at the cut and inside JSON', () => {
  // The filler puts the key where the preview is cut, so a key of which only the beginning is left
  // must not show either.
  expect(logPreview(`${'x'.repeat(145)} sk-${'a'.repeat(30)}`)).not.toContain('sk-');
  // In JSON the line break is written as a backslash and an n, which puts a letter directly before
  // "sk-". A pattern that expects a word to begin there would miss the key. The password has no
  // such prefix and has to be hidden because of its field name.
  expect(logPreviewOfInput({ password: 'hunter2', content: `key:\nsk-${'a'.repeat(30)}` })).not.toMatch(/hunter2|sk-/);
});
