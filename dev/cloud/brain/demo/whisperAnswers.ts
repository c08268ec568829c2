/*
 * Scripts three whisper turns: a sample whisper when the context carries the whisper tag, a tool
 * call when the user asks to start whispering, and a JSON write-up when the user text lists what
 * was whispered.
 */
import type { BrainAsk } from '../brainAsk';
import { toolCall } from '../replyParts';
import type { ScriptedAnswer } from '../scriptedAnswer';

const sampleWhisper = [
  '- this is the demo, so this whisper is **a sample**',
  '- a real one answers **their last question**, in your voice',
  '- it draws on **your prep notes** and on what pavu remembers',
].join('\n');

const sampleWriteUp = {
  title: 'A sample write-up from the demo',
  summary: 'The demo has no model behind it, so this write-up is scripted. A real one tells how the call went.',
  questions_asked: [],
  tasks: [],
  coaching: null,
};

/**
 * A request that states a purpose is left out, even if its context holds the tag.
 */
const isOnCall = ({ purpose, context }: BrainAsk) => !purpose && context.includes('<whisper>');

export const whisperAnswers: ScriptedAnswer[] = [
  { when: isOnCall, rounds: [sampleWhisper] },
  { when: /\b(start|turn on) whisper/i, rounds: [toolCall('start_whisper')] },
  { when: ({ userText }) => userText.includes('\nwhat pavu whispered:\n'), rounds: [JSON.stringify(sampleWriteUp)] },
];
