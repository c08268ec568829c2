import { PavuCloudBrainClient } from '@main/brain/clients/pavuCloudBrainClient';
import { type ConversationMessage, textBlock, textMessage, textOf } from '@main/brain/messages';
import { expect, it } from 'vitest';
import { signedInCloud } from '../../testing/signedInCloud';
import { agentUnderTest } from '../../testing/underTest/agentUnderTest';
import { toolCall } from './replyParts';

const question = textMessage('user', 'hello');
/**
 * This call and the result below share the id 'a', so they fit together; either one alone makes a
 * conversation that must be refused.
 */
const call: ConversationMessage = {
  role: 'assistant',
  content: [{ type: 'tool_use', id: 'a', name: 'wait', input: {} }],
};
const result = { type: 'tool_result' as const, tool_use_id: 'a', content: [textBlock('ok')] };

function ask(messages: ConversationMessage[]) {
  const { signal } = new AbortController();
  return new PavuCloudBrainClient().streamMessage({
    system: 's',
    messages,
    tools: [],
    maxTokens: 9,
    tier: 'fast',
    signal,
  });
}

// In the row with text before a result, call and result do match, which leaves the order of the
// blocks as the only thing wrong.
it.each<[string, ConversationMessage[]]>([
  ['a call without its result', [question, call, question]],
  ['a result without its call', [{ role: 'user', content: [result] }]],
  ['text before a result', [question, call, { role: 'user', content: [textBlock('hi'), result] }]],
  ['the brain speaking last', [question, textMessage('assistant', 'hi')]],
  ['blank text', [textMessage('user', ' ')]],
  [
    'forged thinking',
    [question, { role: 'assistant', content: [{ type: 'thinking', thinking: '', signature: '' }] }, question],
  ],
])('refuses %s', async (_, messages) => {
  await signedInCloud();
  await expect(ask(messages)).rejects.toThrow(/^400 /);
});

it('asks for a key in its personal way', async () => {
  await signedInCloud({ way: 'personal' });
  expect(textOf((await ask([question])).content)).toContain('add your anthropic or openai key');
});

it('points at what the user named when nothing else is scripted', async () => {
  const { toolkit, say } = await agentUnderTest();
  // Two hints are labelled Save, but only #3 is also a button, so matching the label alone could
  // pick #2.
  const screenHints = '#1 button "Cancel" at 1,2 (8×8)\n#2 "Save" at 3,4 (8×8)\n#3 button "Save" at 5,6 (8×8)';
  expect(await say('where is the save button', { screenHints })).toBe('save is right here.');
  expect(toolkit.runTool).toHaveBeenCalledExactlyOnceWith({
    type: 'point_at',
    input: expect.objectContaining({ ref: '#3' }),
  });
});

it('loads the tools that a scripted answer needs', async () => {
  const { brain, agent, say } = await agentUnderTest();
  // The first request lacks press_keys, so playRound sends load_tools in place of the whole round,
  // words included. That is why 'sure.' is heard once, after the loading.
  brain.answer(/louder/, ['sure.', toolCall('press_keys', { keys: ['f12'] })], 'done.');
  expect(await say('louder')).toBe('sure. done.');
  expect(agent.lastTurnStats.tools).toEqual(['load_tools', 'press_keys']);
});
