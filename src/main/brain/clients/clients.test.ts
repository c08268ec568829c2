/*
 * Runs the three brains' clients against a test service that plays scripted replies and records
 * what it was asked. The tests check the bodies sent, how failures map to problems and notices,
 * and the helpers that shape messages, thinking and reasoning effort. Cases that apply to every
 * brain run over brainIds, so a new brain is covered as soon as it is listed there.
 */
import { type BrainId, brainIds } from '@common/brain/brainState';
import { fault, stopWith } from '@dev/cloud/brain/replyParts';
import { brainUnderTest } from '@dev/testing/underTest/brainUnderTest';
import { vendorURL } from '@main/shell/vendors';
import { expect, it, onTestFinished, vi } from 'vitest';
import { imageBlock, textBlock, textMessage } from '../messages';
import { type BrainRequest, completeText } from '../modelClient';
import { toChatMessages } from './chatMessages';
import { buildMessagesBody } from './messagesBody';
import { OpenAIKeyBrainClient } from './openAIKeyBrainClient';
import { setSpokenThinkingLevel, spokenTurnThinking } from './spokenThinking';

/**
 * Shared by the tests below, which spread it and override single fields instead of changing it.
 * Its signal is never aborted.
 */
const request: BrainRequest = {
  system: 'be brief',
  messages: [textMessage('user', 'hello')],
  tools: [],
  maxTokens: 40,
  tier: 'fast',
  signal: new AbortController().signal,
};

// Each row lists only the fields that matter, as toMatchObject ignores the rest. All three ask for
// 40 tokens, yet the OpenAI request is expected to allow 4096.
it.each<[BrainId, object]>([
  ['cloud', { tier: 'fast', purpose: 'background', max_tokens: 40 }],
  ['anthropic-key', { model: 'claude-sonnet-5-5', thinking: { type: 'between_tools' }, max_tokens: 40 }],
  ['openai-key', { model: 'gpt-5.1', reasoning_effort: 'low', max_completion_tokens: 4096 }],
])('%s completes a text', async (brainId, body) => {
  const { brain, client } = await brainUnderTest(brainId);
  // The malformed event sits between two good pieces, so the expected 'one two' shows that it is
  // skipped without ending the stream.
  brain.willReply(['one ', fault.malformed(), 'two']);
  expect(await completeText(client, { system: 's', userText: 'u', maxTokens: 40, signal: request.signal })).toBe(
    'one two',
  );
  expect(brain.asked[0]?.body).toMatchObject(body);
});

it.each(brainIds)('%s never sends half an emoji', async (brainId) => {
  const { brain, client } = await brainUnderTest(brainId);
  // The emoji takes two UTF-16 units, so cutting one off leaves a lone surrogate at the end.
  // Encoding the body must turn it into the replacement character U+FFFD.
  await client.streamMessage({ ...request, messages: [textMessage('user', 'cut 🎉'.slice(0, -1))] });
  expect(brain.asked[0]?.userText).toBe('cut \ufffd');
});

it('asks Anthropic to stream a drawing while it is written', async () => {
  const { brain, client } = await brainUnderTest('anthropic-key');
  // One tool that should be streamed eagerly and one that should not, so the test fails both when
  // the flag is missing and when it is set on everything.
  const tools = ['draw', 'click'].map((name) => ({ name, description: name, input_schema: { type: 'object' } }));
  await client.streamMessage({ ...request, tools });
  expect(brain.asked[0]?.body).toHaveProperty('tools.0.eager_input_streaming', true);
  expect(brain.asked[0]?.body).not.toHaveProperty('tools.1.eager_input_streaming');
});

it("leaves a spark's thinking to the model", async () => {
  const { brain, client } = await brainUnderTest('anthropic-key');
  // With the purpose 'agent' the client adds no thinking settings, so the field must be absent,
  // not merely set to some default.
  await client.streamMessage({ ...request, purpose: 'agent' });
  expect(brain.asked[0]?.body).not.toHaveProperty('thinking');
});

// The last column is the notice for the settings, null where the user can change nothing there.
// The same stream error gives 'busy' from the cloud and 'rate-limited' with an own key. The credit
// message also contains the word "model", which pins down that credit is checked first.
it.each([
  ['cloud', fault.status(400), 'unreachable', null],
  ['cloud', fault.streamError('rate_limit_error'), 'busy', null],
  ['anthropic-key', fault.streamError('rate_limit_error'), 'rate-limited', null],
  [
    'anthropic-key',
    fault.status(400, 'x', 'Credit balance too low for this model'),
    'no-credit',
    'Your Anthropic account is out of credit.',
  ],
  ['anthropic-key', fault.status(400, 'x', 'unknown model'), 'model-unavailable', expect.stringContaining('override')],
  ['anthropic-key', fault.status(403), 'key-rejected', 'Your Anthropic key was rejected. Replace it below.'],
  ['openai-key', fault.status(429, 'insufficient_quota'), 'no-credit', 'Your OpenAI account is out of credit.'],
  ['openai-key', fault.status(400, 'model_not_found'), 'model-unavailable', expect.stringContaining('override')],
  ['openai-key', fault.streamError('server_error'), 'unreachable', null],
] as const)('%s maps %j to %s', async (brainId, reply, problem, panelNotice) => {
  const { brain, client } = await brainUnderTest(brainId);
  brain.willReply(reply);
  await expect(client.streamMessage(request)).rejects.toMatchObject({ name: 'BrainError', problem, panelNotice });
});

// These rows need exact error bodies, so fetch itself is replaced. They show that a 429 is not
// enough to mean 'rate-limited': an exhausted quota or a spend limit, given in either the type or
// the code, must come out as 'no-credit'. Complaints about reasoning_effort count as
// 'model-unavailable', since choosing another model resolves them.
it.each([
  ['openai-key', 429, { type: 'insufficient_quota', code: 'credit_balance_exhausted' }, 'no-credit'],
  ['openai-key', 429, { type: 'insufficient_quota', code: null }, 'no-credit'],
  ['openai-key', 429, { type: 'requests', code: 'project_spend_limit_exceeded' }, 'no-credit'],
  ['openai-key', 429, { type: 'tokens', code: 'rate_limit_exceeded' }, 'rate-limited'],
  ['openai-key', 400, { message: 'Function tools with reasoning_effort are not supported' }, 'model-unavailable'],
  ['openai-key', 400, { param: 'reasoning_effort', message: 'Unsupported value' }, 'model-unavailable'],
  ['anthropic-key', 402, { type: 'billing_error' }, 'no-credit'],
  ['anthropic-key', 400, { message: 'You have reached your specified API usage limits.' }, 'no-credit'],
] as const)('%s takes a %i with %j for %s', async (brainId, status, error, problem) => {
  const { client } = await brainUnderTest(brainId);
  vi.stubGlobal('fetch', async () => Response.json({ error }, { status }));
  await expect(client.streamMessage(request)).rejects.toMatchObject({ problem });
});

// The reply does contain text, so without a check of the stop reason completeText would hand the
// refusal back as if it were the finished text.
it('takes no refusal for a completed text', async () => {
  const { brain, client } = await brainUnderTest('anthropic-key');
  brain.willReply(['I cannot write this up.', stopWith('refusal')]);
  const completion = { system: 's', userText: 'u', maxTokens: 40, signal: request.signal };
  await expect(completeText(client, completion)).rejects.toThrow('declined');
});

// The caller's own abort has to come through as a plain AbortError, not as a BrainError that would
// be spoken. Closing the service afterwards makes the same client fail for real, and that must be
// 'unreachable'.
it.each(brainIds)('%s tells an abort from a service that is gone', async (brainId) => {
  const { cloud, client } = await brainUnderTest(brainId);
  await expect(client.streamMessage({ ...request, signal: AbortSignal.abort() })).rejects.toMatchObject({
    name: 'AbortError',
  });
  await cloud.close();
  await expect(client.streamMessage(request)).rejects.toMatchObject({ problem: 'unreachable' });
});

it('marks the system text, the last own tool and the newest block for caching, on copies', () => {
  const tool = (name: string) => ({ name, description: '', input_schema: {} });
  const search = { type: 'web_search_20250305', name: 'web_search' };
  const messages = [textMessage('user', 'a'), textMessage('assistant', 'b'), textMessage('user', 'c')];
  // The server tool is added after the request's own tools, so the mark belongs on 'y', the last
  // of those, and not on the last entry of the list.
  const body = buildMessagesBody({ ...request, messages, tools: [tool('x'), tool('y')], serverTools: [search] });

  const mark = { cache_control: { type: 'ephemeral' } };
  expect(body).toEqual({
    system: [{ ...textBlock('be brief'), ...mark }],
    messages: [messages[0], messages[1], { role: 'user', content: [{ ...textBlock('c'), ...mark }] }],
    max_tokens: 40,
    tools: [tool('x'), { ...tool('y'), ...mark }, search],
  });
  // The caller's message must come out unmarked. If marks were written into the conversation
  // itself, they would pile up as it grows and is sent again.
  expect(messages[2]).toEqual(textMessage('user', 'c'));
});

// What 'off' means depends on the model: some accept disabled thinking, claude-opus-5 gets low
// effort instead, and claude-sonnet-4-5 gets no options at either level.
it.each([
  ['off', 'claude-sonnet-5', { thinking: { type: 'disabled' } }],
  ['off', 'claude-haiku-5-5', { thinking: { type: 'disabled' } }],
  ['off', 'claude-opus-5', { output_config: { effort: 'low' } }],
  ['off', 'claude-sonnet-4-5', {}],
  ['medium', 'claude-sonnet-4-5', {}],
  ['medium', 'claude-sonnet-5-5', { thinking: { type: 'adaptive' }, output_config: { effort: 'medium' } }],
])('with thinking %s, %s gets %j', (level, model, options) => {
  setSpokenThinkingLevel(level);
  // The level is shared by the whole module, so it is put back even when the expectation fails.
  // Otherwise it would leak into later tests.
  onTestFinished(() => setSpokenThinkingLevel());
  expect(spokenTurnThinking(model)).toEqual(options);
});

it('asks each OpenAI model for the least reasoning it takes', () => {
  // Collecting into a set means every model in a list must give the same effort, since one that
  // differs would add a second entry.
  const effortsOf = (...models: string[]) =>
    new Set(models.map((model) => new OpenAIKeyBrainClient('', model).reasoningEffort));
  // The minor version has to be compared as a whole number: gpt-5.10 comes after gpt-5.4, though
  // as a decimal 5.10 would be smaller.
  expect(effortsOf('gpt-5.4', 'gpt-5.5-mini', 'gpt-5.10', 'gpt-6-mini', 'gpt-7')).toEqual(new Set(['none']));
  // The date in gpt-5-2025-08-07 must not be taken for a minor version, which would put the model
  // on the 'none' side.
  expect(effortsOf('gpt-5', 'gpt-5-2025-08-07', 'gpt-5.3', 'o3')).toEqual(new Set(['low']));
  // Models before the fifth generation get no effort at all, and the 35 in gpt-35-turbo must not
  // pass for a major version above 5.
  expect(effortsOf('gpt-4o', 'gpt-4.5', 'gpt-35-turbo')).toEqual(new Set([undefined]));
});

it("sends OpenAI a tool's images after its tool messages", () => {
  const image = imageBlock({ mimeType: 'image/png', base64Data: 'AA==' });
  // The leading system message is skipped. The assistant turn holds only thinking, so it must come
  // out as the silence text.
  const [, ...chat] = toChatMessages('s', [
    { role: 'assistant', content: [{ type: 'thinking', thinking: 'hm', signature: 's' }] },
    {
      role: 'user',
      content: [
        { type: 'tool_result', tool_use_id: 'a', content: [image] },
        { type: 'tool_result', tool_use_id: 'b', content: [textBlock('no')], is_error: true },
      ],
    },
  ]);
  // Both tool messages stand together before the images, although the images belong to the first
  // result. Putting them in between would separate result 'b' from the assistant message.
  expect(chat).toEqual([
    { role: 'assistant', content: '…' },
    { role: 'tool', tool_call_id: 'a', content: '(no output)' },
    { role: 'tool', tool_call_id: 'b', content: 'Error: no' },
    {
      role: 'user',
      content: [
        textBlock('screenshots returned by a:'),
        { type: 'image_url', image_url: { url: 'data:image/png;base64,AA==' } },
      ],
    },
  ]);
});

it('never redirects a key off this computer', () => {
  // The host only begins like a loopback address and really belongs to another domain, so
  // comparing prefixes would accept it. The override must be ignored and the vendor's own address
  // used.
  vi.stubEnv('PAVU_VENDOR_BASE_URL', 'https://127.0.0.1.elsewhere.example');
  expect(vendorURL('anthropic', '/v1/messages')).toBe('https://api.anthropic.com/v1/messages');
});
