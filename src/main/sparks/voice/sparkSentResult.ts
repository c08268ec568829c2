/*
 * Builds the text that follows the sending of a spark: what it is on, which others are out, and
 * how little the brain should still say.
 */
import { countOf } from '@common/text';
import type { SparkBriefing } from '../manager/agentReader';
import { mentionOf } from './sparkPhrases';
import { relevantSparks } from './sparksBlock';

/** What the brain reads once it has sent a spark. */
export function sparkSentResult(agentId: string, title: string, briefings: readonly SparkBriefing[]): string {
  // Undefined when the new spark isn't among the briefings; the sentence then leaves the role out.
  const role = briefings.find(({ id }) => id === agentId)?.role.toLowerCase();
  const { working, needsYou } = relevantSparks(briefings);
  // The new spark may itself be listed as working, and must not be counted as another one.
  const others = [...working, ...needsYou].filter(({ id }) => id !== agentId);
  return [
    `A spark${role ? `, your ${role},` : ''} is on "${title}" (${agentId}). It's working now, and the user hears back when it's done.`,
    others.length > 0 &&
      `${countOf(others.length, 'other spark is', 'other sparks are')} out too: ${others.map(mentionOf).join(', ')}.`,
    'If you already spoke to the user before calling this, end your turn and say nothing more.',
    "Only if you haven't spoken yet, say one short, casual sentence of your own: that a spark is on it, and roughly what they will get.",
    "Don't do the task yourself.",
  ]
    .filter(Boolean)
    .join(' ');
}
