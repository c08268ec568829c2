/*
 * Turns the connected apps into numbered instructions on what to look up in each. Apps that answer
 * the same question share a group and one instruction, which names just the connected ones.
 */
import { integrationName } from '@common/integrations/integrationCatalog';
import type { BriefSourceId } from '@common/sparks/morningBrief';

interface SourceGroup {
  sources: BriefSourceId[];
  whatToRead(since: string): string;
}

/**
 * The order here is the order of the numbers in the task. An app may be in several groups, as
 * Outlook is for meetings and for mail.
 */
const sourceGroups: SourceGroup[] = [
  {
    sources: ['slack'],
    whatToRead: (since) =>
      `messages since ${since} that mention the user, their direct messages, and threads they are in that have new replies. Put the unanswered ones first, with who wrote, in which channel, and what they need.`,
  },
  {
    sources: ['google-calendar', 'outlook'],
    whatToRead: () =>
      "today's meetings in order, with time, title, attendees and join link. Flag clashes, back-to-back meetings and anything that needs preparation.",
  },
  {
    sources: ['gmail', 'outlook'],
    whatToRead: (since) =>
      `mail since ${since} from real people that needs a reply or an action. Skip newsletters, notifications, receipts and promotions.`,
  },
  { sources: ['whatsapp'], whatToRead: (since) => `customer messages since ${since} that still wait on a reply.` },
  {
    sources: ['linear', 'github'],
    whatToRead: () =>
      'issues assigned to the user that are due or in progress, and pull requests waiting on their review.',
  },
];

/** What the briefer is to look up in the apps that are connected, as a numbered list. */
export function sourceChecks(sourceIds: readonly BriefSourceId[], since: string): string[] {
  // A group with no connected app vanishes before the numbering, so the numbers have no gaps. With
  // only Gmail and GitHub, they are 1 and 2.
  return sourceGroups
    .flatMap(({ sources, whatToRead }) => {
      const names = sources.filter((id) => sourceIds.includes(id)).map(integrationName);
      return names.length > 0 ? `${names.join(' and ')}: ${whatToRead(since)}` : [];
    })
    .map((check, index) => `${index + 1}. ${check}`);
}
