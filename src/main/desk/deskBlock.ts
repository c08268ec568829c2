/*
 * Writes the Desk's state as a few short lines between tags, or as empty text when there is no
 * Desk or no overview yet. Watch checks are dropped first; the remaining jobs are split into open
 * and finished, and each group becomes one line or none.
 */
import { type DeskState, signedInDomains } from '@common/desk/deskState';
import { type DeskTask, isOpenTask, isWatchCheck } from '@common/desk/deskTask';
import { cutTo, firstLine } from '@common/text';

const maximumFinishedJobs = 3;
const maximumTitleLength = 140;
const maximumOutcomeLength = 160;

/** What every spoken turn tells the brain about the Desk. */
export function formatDeskBlock({ isAvailable, overview }: DeskState): string {
  if (!isAvailable || !overview) return '';
  const jobs = overview.tasks.filter((task) => !isWatchCheck(task));
  // Keeps the overview's own order, so "lately" holds only as long as the newest jobs come first
  // there.
  const finished = jobs.filter((job) => !isOpenTask(job)).slice(0, maximumFinishedJobs);
  const wakefulness = overview.desk?.isOnline ? 'awake' : 'asleep (it wakes in under a minute for work)';
  return [
    '<desk>',
    `pavu's desk: its own computer in the cloud with a browser, ${wakefulness}.`,
    sitesLine(signedInDomains(overview)),
    ...listLine('on the desk now', jobs.filter(isOpenTask).map(describeOpenJob)),
    ...listLine('finished lately', finished.map(describeFinishedJob)),
    '</desk>',
  ].join('\n');
}

function sitesLine(domains: string[]): string {
  if (domains.length === 0) return 'signed in to no sites yet (they can sign into one from the desk tab).';
  return (
    `signed in as the user on: ${domains.join(', ')}. ` +
    'jobs on these sites (orders, bookings, carts, messages, anything behind their login) go to the desk with give_to_desk.'
  );
}

/**
 * Gives an array so that an empty list spreads to nothing and leaves no blank line in the block.
 */
function listLine(label: string, entries: string[]): string[] {
  return entries.length > 0 ? [`${label}: ${entries.join('; ')}.`] : [];
}

function describeOpenJob(job: DeskTask): string {
  return `${quotedTitle(job)} (${job.status === 'needs_you' ? 'waiting on them' : job.status})`;
}

function describeFinishedJob(job: DeskTask): string {
  // Uses || for the sentence because a summary can be empty as well as missing; both fall back to
  // the status, as in "books" → failed.
  return `${quotedTitle(job)} → ${firstSentence(job.summary ?? '') || job.status}`;
}

function quotedTitle({ text }: DeskTask): string {
  return `"${cutTo(firstLine(text), maximumTitleLength)}"`;
}

function firstSentence(text: string): string {
  // A mark ends the sentence only before white space or the end of the text, so "They come to
  // 214.60 euros. More follows." gives "They come to 214.60 euros." If the first line has no such
  // mark, the whole text is taken and then cut.
  const sentence = /^.*?[.!?](?=\s|$)/.exec(text)?.[0] ?? text;
  return cutTo(sentence.trim(), maximumOutcomeLength);
}
