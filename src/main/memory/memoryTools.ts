/*
 * Carries out a brain's memory tools and words the outcome as text the brain can read. Each method
 * of the class first gets the store through memoryOrError, which throws while memory is paused,
 * and then validates dates, calls the store and describes what came back. Mistakes in the input
 * come back as tool errors, while a paused memory or a failing store throws. The wording of a
 * remembered fact is also a format: rememberedFactIds reads the ids back out of it.
 */
import { formatNowLine, formatShortDate, parseMemoryDate } from '@common/dates';
import type { ToolInput } from '@main/brain/tools/pavuTools';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { TurnStats } from '@main/brain/turn/turnStats';
import { formatMemorySections } from './memoryBlock';
import type { MemoryStore } from './memoryStore';

const factLimit = 10;
const procedureLimit = 4;
const relatedEpisodeLimit = 5;
const timelineEpisodeLimit = 40;

export interface MemoryToolHost {
  /** Null while the user has paused memory. */
  readonly memoryStore: MemoryStore | null;
  noteMemoryWritten?(): void;
}

/** Sparks may not forget, so only the companion's host has this. */
export interface ForgettingHost {
  /** With the moment in which it was told. */
  forgetFact(id: string): Promise<void>;
}

/** Read from what `remember` answered, which a turn keeps for itself even when another has taken its place. */
export function rememberedFactIds(toolCalls: TurnStats['toolCalls']): string[] {
  // Depends on the wording that remember returns: "Remembered [f1] Likes tea" gives "f1". A
  // refused call does not begin that way, so it adds nothing to the list.
  return toolCalls.flatMap(
    ({ name, result }) => (name === 'remember' && /^Remembered \[(.+?)\]/.exec(result)?.[1]) || [],
  );
}

/** Words memory's answers for a brain, the companion's or a spark's. The store is asked for afresh at every call. */
export class MemoryTools {
  constructor(private readonly host: MemoryToolHost) {}

  async remember(input: ToolInput<'remember'>): Promise<ToolResult> {
    const memory = this.memoryOrError();
    const { statement, category, replaces_fact_ids: replacesFactIds = [] } = input;
    const validFrom = timeOf(input.true_since);
    // Checked before the store is called, so a refused fact leaves nothing behind. A missing date
    // passes.
    if (isInFuture(validFrom))
      return toolError('true_since is in the future. Only remember things that are already true.');

    const fact = await memory.remember({ statement, category, replacesFactIds, validFrom });
    // Reached only once the store has accepted the fact; a refusal throws before it.
    this.host.noteMemoryWritten?.();
    const start = formatShortDate(fact.validFrom);
    // Shown only when a start was given, but with the date the store answered rather than the one
    // asked for.
    const since = validFrom === undefined ? '' : ` (true since ${start})`;
    const { unretiredFactIds = [] } = fact;
    // Splits the ids by what really happened. If a and b were to be replaced and the store lists b
    // as unretired, a is reported as history and b as possibly still counting as true.
    const retiredIds = replacesFactIds.filter((id) => !unretiredFactIds.includes(id));
    const retired = remarkOn(retiredIds, `kept as history, true until ${start}`);
    const unretired = remarkOn(
      unretiredFactIds,
      'could not be marked as outdated just now, and may still count as true',
    );
    // Keep the opening and the bracketed id as they are, since rememberedFactIds matches them.
    return { text: `Remembered [${fact.id}] ${fact.statement}${since}${retired}${unretired}` };
  }

  /** Without a query this is a timeline: the moments of the range, in order. */
  async recall(input: ToolInput<'recall'>): Promise<ToolResult> {
    const memory = this.memoryOrError();
    const { query, include_history: includeHistory = true } = input;
    const from = timeOf(input.from);
    // The end of the day is asked for so that a range whose two dates are the same covers that day
    // and not a single instant.
    const to = timeOf(input.to, { endOfDay: true });
    const range = describeRange(from, to);
    if (!query && !range) return toolError('Pass a query, or from/to for a time range.');
    if (from !== undefined && to !== undefined && from > to) return toolError('from is after to.');

    // With a query the moments only accompany the facts; without one they are the answer itself,
    // so more of them are allowed.
    const episodeLimit = query ? relatedEpisodeLimit : timelineEpisodeLimit;
    const recalled = await memory.recall(query, { factLimit, procedureLimit, episodeLimit, from, to, includeHistory });
    // The profile is blanked, which keeps it out of the answer to a recall.
    const sections = formatMemorySections({ ...recalled, profile: '' });
    const rangeLines = range ? [query ? range : `${range} (moments oldest first)`] : [];
    const lines =
      sections.length > 0
        ? [formatNowLine(), ...rangeLines, '', sections.join('\n\n')]
        : [...rangeLines, range ? 'Nothing in memory for that time.' : 'Nothing in memory relevant.'];
    return { text: lines.join('\n') };
  }

  async markOutdated({
    fact_ids: factIds,
    reason,
    no_longer_true_since,
  }: ToolInput<'mark_outdated'>): Promise<ToolResult> {
    const memory = this.memoryOrError();
    const validTo = timeOf(no_longer_true_since);
    // A fact cannot be ended ahead of time, because the store would then hold it as history while
    // it is still true.
    if (isInFuture(validTo)) {
      return toolError('no_longer_true_since is in the future. Mark it once it has stopped being true.');
    }

    const count = await memory.retireFacts(factIds, reason, validTo);
    // Only a count of zero is an error. If two of three ids were current, the answer speaks of two
    // facts and does not say which one was left out.
    if (count === 0) return toolError('None of those are current facts (already outdated, or unknown ids).');
    // Without a given end, the text names today.
    const end = formatShortDate(validTo ?? Date.now());
    return {
      text: `Marked ${count} fact(s) as no longer true since ${end} (${reason}). They stay in memory as history.`,
    };
  }

  async forget({ fact_ids: factIds }: ToolInput<'forget'>, host: ForgettingHost): Promise<ToolResult> {
    // Called only for its throw while memory is paused; the deletion itself goes through the
    // forgetting host.
    this.memoryOrError();
    // One after another, so a failure stops the loop with the earlier facts already deleted and
    // the later ones untouched.
    for (const id of factIds) await host.forgetFact(id);
    return { text: `Permanently deleted ${factIds.length} fact(s), with no history kept.` };
  }

  async saveProcedure({ title, steps, app }: ToolInput<'save_procedure'>): Promise<ToolResult> {
    const saved = await this.memoryOrError().saveProcedureUnlessTaught({ title, steps, appName: app ?? null });
    // A plain answer and not a tool error: keeping the user's own steps is an expected outcome.
    if (!saved) return { text: `Not saved: the user taught "${title}" themselves, and their steps stay as they are.` };
    return { text: `Saved procedure "${saved.title}".` };
  }

  private memoryOrError(): MemoryStore {
    const memory = this.host.memoryStore;
    if (!memory) throw new Error('Memory is paused by the user. Do not try to remember or recall anything.');
    return memory;
  }
}

function remarkOn(factIds: string[], remark: string): string {
  return factIds.length > 0 ? ` (${factIds.join(', ')} ${remark})` : '';
}

function timeOf(text: string | undefined, options?: { endOfDay: boolean }): number | undefined {
  // A null from the parser becomes undefined, which the callers treat as no date given.
  return parseMemoryDate(text ?? '', options) ?? undefined;
}

function isInFuture(time: number | undefined): boolean {
  return time !== undefined && time > Date.now();
}

function describeRange(from: number | undefined, to: number | undefined): string | null {
  // Null tells recall that there is no range at all, which it refuses unless there is a query. One
  // bound is enough: with only a start, the range runs to "now".
  if (from === undefined && to === undefined) return null;
  const start = from === undefined ? 'the beginning' : formatShortDate(from);
  return `range: ${start} to ${to === undefined ? 'now' : formatShortDate(to)}`;
}
