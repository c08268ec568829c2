/*
 * Turns recalled memories into the plain text that goes with a turn. Each kind of memory becomes a
 * section of a heading and its lines, sections without lines fall away, and what remains is
 * wrapped in the tag under the present time. Facts carry their ids in the text, while procedures
 * and moments do not.
 */
import { formatMomentTime, formatNowLine, formatShortDate } from '@common/dates';
import { isBackdated, type MemoryEpisode, type MemoryFact, type MemoryProcedure } from '@common/memory/memoryRecords';
import { cutTo } from '@common/text';
import type { RecalledMemories } from './memoryStore';

const maximumQuotedLength = 160;

/** The `<memory>` block that the brain reads with a turn; empty when nothing was recalled. */
export function formatMemoryContext(memories: RecalledMemories): string {
  // The time line is added only after the check, since it alone would keep the block from being
  // empty.
  const sections = formatMemorySections(memories);
  return sections.length === 0 ? '' : `<memory>\n${[formatNowLine(), ...sections].join('\n\n')}\n</memory>`;
}

export function formatMemorySections(memories: RecalledMemories): string[] {
  // The order here is the order in the text. An empty profile must give no line at all, or its
  // heading would stand alone.
  const sections: [heading: string, lines: string[]][] = [
    ['about the user:', memories.profile ? [memories.profile] : []],
    ['relevant facts:', memories.facts.map(formatCurrentFact)],
    ['no longer true (history):', memories.formerFacts.map(formatFormerFact)],
    ['procedures that worked before:', memories.procedures.map((item) => `${procedureHeading(item)}:\n${item.steps}`)],
    ['related past moments:', memories.episodes.map(formatMoment)],
  ];
  return sections.filter(([, lines]) => lines.length > 0).map(([heading, lines]) => [heading, ...lines].join('\n'));
}

/**
 * Ends without a colon, which the section adds before the steps.
 */
export function procedureHeading({ title, appName }: MemoryProcedure): string {
  return appName ? `- ${title} (${appName})` : `- ${title}`;
}

/** " in Mail", or nothing when the app is not known. */
export function inApp(appName: string | null): string {
  return appName ? ` in ${appName}` : '';
}

function formatCurrentFact(fact: MemoryFact): string {
  const since = isBackdated(fact) ? ` (since ${formatShortDate(fact.validFrom)})` : '';
  return `- [${fact.id}] ${fact.statement}${since}`;
}

function formatFormerFact({ id, statement, validTo, retiredReason }: MemoryFact): string {
  // Drops what is missing before joining, so a fact with only a reason gets no stray comma, and
  // one with neither gets no brackets.
  const details = [validTo !== null && `until ${formatShortDate(validTo)}`, retiredReason].filter(Boolean).join(', ');
  return `- [${id}] previously: ${statement}${details && ` (${details})`}`;
}

function formatMoment({ occurredAt, appName, userText, pavuText }: MemoryEpisode): string {
  // Question and answer are cut separately, so a long question takes nothing from the answer. The
  // quotation marks come on top of the limit.
  const quote = (text: string) => `"${cutTo(text, maximumQuotedLength)}"`;
  return `- ${formatMomentTime(occurredAt)}${inApp(appName)}: user asked ${quote(userText)}; pavu said ${quote(pavuText)}`;
}
