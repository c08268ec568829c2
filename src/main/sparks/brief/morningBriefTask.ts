/*
 * Writes the text of the task that a morning brief's spark is given: opening instructions with the
 * sources to check, lists of what is already known, and fixed closing instructions. The start of
 * the catch-up period is worked out first, because the source checks, the finished sparks and the
 * places all depend on it. The opening and closing are measured next, and the lists must fit in
 * what remains. Helpers return an empty string when they have nothing to say, and those paragraphs
 * are dropped.
 */
import { formatLocalISODate, timeOfDay } from '@common/dates';
import { dayMs } from '@common/durations';
import { integrationName } from '@common/integrations/integrationCatalog';
import type { IntegrationAccount } from '@common/integrations/integrationsState';
import type { Task } from '@common/meetings/task';
import type { Place } from '@common/places/place';
import type { BriefSourceId } from '@common/sparks/morningBrief';
import { shorten, truncate } from '@common/text';
import type { SparkBriefing } from '../manager/agentReader';
import { maximumTaskLength } from '../manager/newSpark';
import closingInstructions from './closingInstructions.md?raw';
import { describePlacesForBrief } from './placesNote';
import { sourceChecks } from './sourceChecks';

/**
 * A last brief this old or older no longer sets the start of the catch-up.
 */
const maximumCatchUpMs = 4 * dayMs;
const endOfWorkHour = 17;
/** By weekday, from Sunday on. */
const daysBackToWorkingDay = [2, 3, 1, 1, 1, 1, 1];
const maximumSparks = 5;
const maximumTasks = 15;
/** The limits for each title, summary or note in the lists, tried in turn until the task fits. */
const textLengths = [maximumTaskLength, 600, 300, 150, 100, 60, 40];
const paragraphBreak = '\n\n';
const longDay: Intl.DateTimeFormatOptions = { weekday: 'long', month: 'long', day: 'numeric' };

export interface MorningBriefInput {
  sourceIds: readonly BriefSourceId[];
  lastBriefAt: number | null;
  sparks: readonly SparkBriefing[];
  /** Open, and due today or earlier. */
  tasks: readonly Task[];
  places: readonly Place[];
  accountsOf(integrationId: BriefSourceId): readonly IntegrationAccount[];
  now: number;
}

/** The briefer's task. Where it would be longer than a spark's task may be, the lists give way and the instructions stay. */
export function buildMorningBriefTask(input: MorningBriefInput): string {
  const since = catchUpSince(input.lastBriefAt, input.now);
  const opening = openingInstructions(input, since);
  const closing = closingInstructions.trim();
  // Two breaks, because three parts are joined: opening, lists and closing.
  const room = maximumTaskLength - opening.length - closing.length - 2 * paragraphBreak.length;

  let lists = '';
  // Goes from the loosest limit to the tightest and stops at the first that fits. If even 40
  // characters a text is too much, the last attempt is kept and cut to the room below.
  for (const textLength of textLengths) {
    lists = paragraphs([
      accountsNote(input),
      sparksNote(input.sparks, since, textLength),
      tasksNote(input.tasks, formatLocalISODate(input.now), textLength),
      describePlacesForBrief(input.places, since, input.now, textLength),
    ]);
    if (lists.length <= room) break;
  }
  return paragraphs([opening, truncate(lists, room), closing]);
}

/** The last brief, or without a recent one the end of the previous working day. */
function catchUpSince(lastBriefAt: number | null, now: number): number {
  if (lastBriefAt !== null && now - lastBriefAt < maximumCatchUpMs) return lastBriefAt;
  // In local time. Monday goes back 3 days and Sunday 2, both to Friday at 17:00; Thursday goes
  // back 1, to Wednesday. Stepping the date also works across the start of a month.
  const day = new Date(now);
  day.setDate(day.getDate() - (daysBackToWorkingDay[day.getDay()] ?? 1));
  return day.setHours(endOfWorkHour, 0, 0, 0);
}

function openingInstructions({ sourceIds, now }: MorningBriefInput, since: number): string {
  // An undefined locale means the system's default one.
  const format = (time: number, options: Intl.DateTimeFormatOptions) =>
    new Date(time).toLocaleString(undefined, options);
  return paragraphs([
    `Prepare the user's brief for today, ${format(now, longDay)}. Their local time is now ${format(now, timeOfDay)}.`,
    `Sources: ${sourceIds.map(integrationName).join(', ')}. This is read-only: never send, post, reply, accept, archive or change anything.`,
    note(
      'Check each of these, with narrow searches:',
      sourceChecks(sourceIds, format(since, { ...longDay, ...timeOfDay })),
    ),
  ]);
}

/**
 * An app with a single account is left out, since there is nothing to choose between on a call.
 */
function accountsNote({ sourceIds, accountsOf }: MorningBriefInput): string {
  const describe = ({ id, label, role }: IntegrationAccount) => `${label ?? id}${role ? ` (${role})` : ''}`;
  return note(
    'These apps have more than one account. Pass the account on each call, read every account, and say which one an item comes from when that matters:',
    sourceIds
      .filter((id) => accountsOf(id).length > 1)
      .map((id) => `- ${integrationName(id)}: ${accountsOf(id).map(describe).join(', ')}`),
  );
}

/**
 * A spark without a finishing time counts as finished at 0 and so is not listed. The cap applies
 * after the filter, so unfinished sparks take up none of the five places.
 */
function sparksNote(sparks: readonly SparkBriefing[], since: number, textLength: number): string {
  return note(
    "Mention, in a line each, what these sparks of the user's have finished:",
    sparks
      .flatMap(({ status, finishedAt, role, title, summary }) =>
        status === 'done' && summary && (finishedAt ?? 0) > since
          ? `- ${role} (${title}): ${shorten(summary, textLength)}`
          : [],
      )
      .slice(0, maximumSparks),
  );
}

function tasksNote(tasks: readonly Task[], today: string, textLength: number): string {
  return note(
    "The user's own task list (Pavu's) has these open, due today or overdue. Put them first under Needs you, with the overdue ones marked:",
    tasks.slice(0, maximumTasks).map(({ title, dueDate, meetingTitle }) => {
      // Dates in year-month-day form sort as text, so '2026-06-12' < '2026-06-15' is overdue. A
      // task without a date is called due today.
      const due = dueDate && dueDate < today ? `overdue, was due ${dueDate}` : 'due today';
      return `- ${shorten(title, textLength)} (${due})${meetingTitle ? `, from ${shorten(meetingTitle, textLength)}` : ''}`;
    }),
  );
}

/**
 * No lines means no introduction either, so the task never announces an empty list.
 */
function note(introduction: string, lines: string[]): string {
  return lines.length > 0 ? [introduction, ...lines].join('\n') : '';
}

function paragraphs(texts: string[]): string {
  return texts.filter(Boolean).join(paragraphBreak);
}
