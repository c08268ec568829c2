import type { BrainAsk } from './brainAsk';
import { type BrainReply, partsOf, type ReplyPart, toolCall } from './replyParts';

/** A reply, or the way to make one from the request. */
export type ReplyScript = BrainReply | ((ask: BrainAsk) => BrainReply);

/** The brain's whole side of one kind of turn. */
export interface ScriptedAnswer {
  /** A pattern is tried on the user's words, in spoken turns only; a function sees every request. */
  when: RegExp | ((ask: BrainAsk) => boolean);
  /** A reply for each round. When they have run out, the brain ends its turn in silence. Or one script for all. */
  rounds: ReplyScript[] | ((ask: BrainAsk) => BrainReply);
}

export function play(script: ReplyScript, ask: BrainAsk): ReplyPart[] {
  return partsOf(typeof script === 'function' ? script(ask) : script);
}

export function isAnswerTo({ when }: ScriptedAnswer, ask: BrainAsk): boolean {
  return when instanceof RegExp ? !ask.purpose && when.test(ask.userText) : when(ask);
}

/** Like a real brain, it first loads a tool that a lean request has left out. */
export function playRound({ rounds }: ScriptedAnswer, ask: BrainAsk): ReplyPart[] {
  const parts = play(Array.isArray(rounds) ? (rounds[ask.round] ?? []) : rounds, ask);
  const missing = parts.filter((part) => part.type === 'toolCall').find(({ name }) => !ask.toolNames.includes(name));
  if (!missing || !ask.toolNames.includes('load_tools')) return parts;
  return [toolCall('load_tools', { for: missing.name.includes('draw') ? 'drawing' : 'computer' })];
}
