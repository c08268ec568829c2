/*
 * Builds the message that makes the brain tell the user about sparks that finished or need an
 * answer. The items are split by kind, each becomes a sentence, and guidance for the kinds that
 * occur follows, with the general rules last. The whole is wrapped in one pair of brackets.
 */
import { shorten } from '@common/text';
import type { SparkBriefing } from '../manager/agentReader';
import { mentionOf } from './sparkPhrases';

const quotationLength = 240;

const unpromptedGuidance =
  'you are bringing this up unprompted, so begin with the news itself, never with an interjection such as "oh" or "hey" ' +
  "and never with the user's name. don't read titles or ids back. call no tools now.";

export interface DeliveryItem {
  kind: 'done' | 'question';
  briefing: SparkBriefing;
  /** Its result card is up. */
  isOnScreen: boolean;
}

/** Stands in for the user's words. The brain knows a message that begins "(your spark" for its own noticing. */
export function buildDeliveryInstruction(items: readonly DeliveryItem[]): string {
  // Results are told before questions, whatever the order of the items, so the message ends on
  // what the user has to answer.
  const finished = items.filter(({ kind }) => kind === 'done');
  const asking = items.filter(({ kind }) => kind === 'question');
  const sentences = [
    ...finished.map(
      ({ briefing }) => `${subject(briefing)} just finished${briefing.summary ? `: ${quote(briefing.summary)}` : '.'}`,
    ),
    ...asking.map(({ briefing }) => `${subject(briefing)} needs an answer: ${quote(briefing.question ?? '')}`),
    ...(finished.length > 0 ? resultGuidance(finished) : []),
    ...(asking.length > 0 ? questionGuidance(asking.length) : []),
    unpromptedGuidance,
  ];
  return `(${sentences.join(' ')})`;
}

/**
 * The closing comma ends the aside, so callers go on with a verb: "your spark, … [a_111111111111],
 * just finished". The id is there for the brain's tool calls, not to be spoken.
 */
function subject(briefing: SparkBriefing): string {
  return `your spark, ${mentionOf(briefing).toLowerCase()} [${briefing.id}],`;
}

function quote(text: string): string {
  return `"${shorten(text, quotationLength)}"`;
}

/**
 * One result on screen is enough to choose the on-screen wording for the whole group.
 */
function resultGuidance(finished: DeliveryItem[]): string[] {
  return [
    finished.length > 1
      ? 'tell the user in one or two natural sentences what they found, all together and briefly, with the key numbers.'
      : 'tell the user in one or two natural sentences what it found, with the key number.',
    finished.some(({ isOnScreen }) => isOnScreen)
      ? "mention in passing that it's on their screen, and stop there: no offer to open it and no closing question."
      : 'then add the obvious next step in a few words.',
  ];
}

function questionGuidance(count: number): string[] {
  return [
    `ask ${count > 1 ? 'each' : 'the'} question naturally, as a quick question of your own, so that the user knows which task it's about.`,
    'when they answer, pass it on with reply_to_spark.',
  ];
}
