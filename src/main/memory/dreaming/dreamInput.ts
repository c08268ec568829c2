/*
 * Writes the text that a consolidation pass shows to the model: the present moment, the profile,
 * the facts, the procedures and the recent moments, each part under its own heading with a blank
 * line between.
 */
import { formatCurrentMoment, formatInEnglish, formatLocalISODate, timeOfDay } from '@common/dates';
import type { MemoryEpisode, MemoryFact, MemoryProcedure } from '@common/memory/memoryRecords';
import { inApp, procedureHeading } from '../memoryBlock';

export function formatDreamInput(
  profile: string,
  facts: MemoryFact[],
  procedures: MemoryProcedure[],
  episodes: MemoryEpisode[],
): string {
  // An empty part gets a placeholder, apart from the moments, since `dreamOnce` ends before this
  // call when there are none.
  return [
    `# now\n${formatCurrentMoment()}`,
    `# current profile\n${profile || '(empty)'}`,
    `# active facts\n${facts.map(formatFact).join('\n') || '(none)'}`,
    `# procedures\n${procedures.map(procedureHeading).join('\n') || '(none)'}`,
    `# recent moments\n${episodes.map(formatMoment).join('\n\n')}`,
  ].join('\n\n');
}

/**
 * The id goes in front because the answer names facts by it, in `replaces`, `retire_facts` and
 * `retire_fact_ids`.
 */
function formatFact({ id, category, validFrom, statement }: MemoryFact): string {
  return `[${id}] (${category}, true since ${formatLocalISODate(validFrom)}) ${statement}`;
}

function formatMoment({ occurredAt, appName, userText, pavuText, toolsUsed }: MemoryEpisode): string {
  const time = formatInEnglish(occurredAt, { weekday: 'short', ...timeOfDay });
  const lines = [
    `${formatLocalISODate(occurredAt)} ${time}${inApp(appName)}`,
    `user: ${userText}`,
    `pavu: ${pavuText}`,
  ];
  if (toolsUsed.length > 0) lines.push(`pavu used: ${toolsUsed.join(', ')}`);
  return lines.join('\n');
}
