/*
 * Supplies the data that a sample desk starts from: recipes, signed-in sites and past tasks. Times
 * are written as days back and turned into dates when the functions are called, so the history
 * keeps its distance from today. File contents go into a map apart from the tasks, keyed by file
 * id; `keepFile` fills it both here and for files that running scripts write.
 */
import type { DeskSite, SignInRecipe } from '@common/desk/deskState';
import type { DeskTask } from '@common/desk/deskTask';
import { dayMs } from '@common/durations';

export const shopDomain = 'beanshop.example';

/**
 * The relay looks recipes up by `id`. The "suspect" one makes its guide get stuck at the password.
 */
export const sampleRecipes: SignInRecipe[] = [
  { id: 'beanshop', name: 'Bean Shop', domain: shopDomain, state: 'ok' },
  { id: 'tables', name: 'Tables', domain: 'tables.example', state: 'ok' },
  { id: 'railways', name: 'Railways', domain: 'rail.example', state: 'suspect' },
];

/**
 * Fields given here override the defaults that `sampleHistory` sets, so an entry states only what
 * differs from a finished job.
 */
interface PastTask extends Partial<DeskTask> {
  daysBack: number;
  text: string;
  summary: string;
  file?: { name: string; mime: string; content: string };
}

const weeksOfChecks = 26;

/**
 * Runs from newest to oldest: 0.05 days is 72 minutes ago, and the weekly checks go from 7 back to
 * 182 days. Their place on the waiting list falls from 29 in the oldest to 4 in the newest.
 */
const pastTasks: PastTask[] = [
  {
    daysBack: 0.05,
    text: 'Compare the trains from Lisbon to Porto on Saturday morning',
    summary:
      'The **08:39** is the best of three: 2 h 49 min for €31. It can be booked at [Railways](https://rail.example/lisbon-porto).',
    file: {
      name: 'trains.csv',
      mime: 'text/csv',
      content: 'Leaves,Arrives,Fare\n07:00,09:52,€38\n08:39,11:28,€31\n09:30,12:43,€27\n',
    },
  },
  {
    daysBack: 1,
    text: 'Download my last three electricity bills and add them up',
    summary: 'The three bills come to **€214.60**, a little less than last year.',
    file: {
      name: 'electricity.md',
      mime: 'text/markdown',
      content: '# Electricity\n\nFirst bill: €64.10\nSecond bill: €71.30\nThird bill: €79.20\n\nTogether: €214.60\n',
    },
  },
  {
    daysBack: 1.1,
    status: 'failed',
    text: 'Renew the two library books that are due this week',
    summary: "The library's site was down for maintenance. Nothing was renewed.",
  },
  { daysBack: 3, text: 'Find out when the recycling centre is open', summary: 'Tuesday to Saturday, from 9 to 5.' },
  ...Array.from({ length: weeksOfChecks }, (_, week) => ({
    daysBack: 7 * (week + 1),
    kind: 'watch',
    text: 'Check Allotment list: a free plot\nLook at the waiting list and report.',
    summary: `SEEN: number ${week + 4} on the waiting list\nHIT: no\nNOTE: none`,
  })),
];

const daysAgo = (days: number) => new Date(Date.now() - days * dayMs).toISOString();

/**
 * The shop is among these but "tables.example" isn't, so with this list ordering coffee goes
 * straight on while booking a table waits for a sign-in.
 */
export function sampleSites(): DeskSite[] {
  return [
    { domain: shopDomain, signedInAt: daysAgo(12), isForgetting: false },
    { domain: 'power.example', signedInAt: daysAgo(2), isForgetting: false },
  ];
}

export function sampleHistory(): { tasks: DeskTask[]; contents: Map<string, string> } {
  const contents = new Map<string, string>();
  const tasks = pastTasks.map(({ daysBack, file, ...fields }, index): DeskTask => {
    const at = daysAgo(daysBack);
    const files = file ? [keepFile(contents, { id: `df_sample${index}`, createdAt: at, ...file })] : [];
    // `fields` comes last so that an entry's own `status` or `kind` wins, as for the failed
    // renewal. `daysBack` and `file` were taken out above and don't reach the task.
    return { id: `dt_sample${index}`, kind: 'job', status: 'done', createdAt: at, finishedAt: at, files, ...fields };
  });
  return { tasks, contents };
}

export function keepFile(
  contents: Map<string, string>,
  { name, content, ...file }: { id: string; name: string; mime: string; content: string; createdAt: string },
): DeskTask['files'][number] {
  contents.set(file.id, content);
  // The size counts UTF-8 bytes, not characters: "€31" has three characters but takes five bytes.
  // The name survives only as the end of the path.
  return { ...file, path: `/home/desk/out/${name}`, size: Buffer.byteLength(content), hasContent: true };
}
