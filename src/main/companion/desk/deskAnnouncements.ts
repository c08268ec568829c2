import type { DeskTask } from '@common/desk/deskTask';
import { collapseWhitespace, cutTo, firstLine } from '@common/text';
import { parseWatchReport } from '@main/desk/watchReport';
import type { Announcement } from '../announcements/announcer';

const maximumTitleLength = 80;
const maximumBodyLength = 160;
const maximumResultLength = 1200;
const maximumExcuseLength = 600;

export function watchHitAnnouncement(check: DeskTask, placeName: string | undefined): Announcement {
  const title =
    firstLine(check.text)
      .replace(/^check /i, '')
      .replace(/:.*/, '')
      .trim() || 'your watch';
  const { seen, note } = parseWatchReport(check.summary);
  return {
    title: placeName ? `${placeName}: ${title}` : title,
    body: note ?? seen ?? 'Your Desk spotted it',
    hasSound: true,
    route: { view: 'map', placeId: check.placeId },
    turnId: `watch_${check.id}`,
    instruction:
      `(your desk was keeping an eye on "${title}"${placeName ? ` for ${placeName}` : ''} ` +
      `and just found what the user was waiting for. what it saw: ${seen ?? 'no detail'}. its note: ${note ?? 'none'}. ` +
      'tell them in one or two short, warm sentences, like a friend with good news, ' +
      'with the number or fact said plainly. offer nothing else.)',
  };
}

export function taskFinishedAnnouncement(task: DeskTask): Announcement {
  const title = cutTo(firstLine(task.text), maximumTitleLength);
  const summary = collapseWhitespace(task.summary ?? '');
  const isDone = task.status === 'done';
  return {
    title: isDone ? 'Your Desk finished' : 'Your Desk stopped',
    body: cutTo(summary, maximumBodyLength) || title,
    route: { view: 'desk' },
    turnId: `desk_${task.id}`,
    instruction: isDone ? doneInstruction(title, summary) : stoppedInstruction(title, summary),
  };
}

function doneInstruction(title: string, summary: string): string {
  return (
    `(your desk finished the job the user gave it by voice: "${title}". ` +
    `what it reported: ${cutTo(summary, maximumResultLength) || 'no detail'}\n` +
    'give the result in two or three short sentences with the names, numbers and dates that matter, ' +
    'like a friend reporting back. if it saved a file, say in a few words where it is. ' +
    'read no links or ids out, and offer nothing else.)'
  );
}

function stoppedInstruction(title: string, summary: string): string {
  return (
    `(your desk could not finish the job "${title}". ` +
    `what it said: ${cutTo(summary, maximumExcuseLength) || 'nothing'}\n` +
    'say in one or two plain sentences what stopped it and what would help ' +
    '(signing in from the desk tab, or asking again), and nothing else.)'
  );
}
