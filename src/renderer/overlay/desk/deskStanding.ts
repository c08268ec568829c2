/*
 * Derives what the Desk tab shows from an overview and a job just sent: the mood, the current
 * task, the pile and the finished work. `deskStandingOf` sorts the tasks and gets the mood from
 * `moodOf`; `statusLineOf` then puts the result into words. Nothing is stored between calls, so
 * the same input gives the same standing.
 */
import type { DeskOverview, DeskSite } from '@common/desk/deskState';
import { type DeskTask, isOpenTask } from '@common/desk/deskTask';

export type DeskMood = 'waiting' | 'working' | 'waking' | 'asleep' | 'idle';

/** The overview, with its tasks sorted into what the tab shows of them. */
export interface DeskStanding extends DeskOverview {
  mood: DeskMood;
  isDeskOnline: boolean;
  current: DeskTask | null;
  /** Those that need the user, then those being worked on, then those waiting to start. */
  onDesk: DeskTask[];
  finished: DeskTask[];
}

const noOverview: DeskOverview = { desk: null, tasks: [], approvals: [], sites: [], recipes: [] };

const statusLine: Record<DeskMood, string> = {
  waiting: 'Waiting on you',
  working: 'Awake and working',
  waking: 'Waking up. Your task starts in a few seconds.',
  asleep: 'Asleep. It wakes when you give it something.',
  idle: 'Awake, nothing to do',
};

/** `justSent` is a job that the overview does not list yet. */
export function deskStandingOf(read: DeskOverview | null, justSent: DeskTask | null): DeskStanding {
  const overview = read ?? noOverview;
  const withStatus = (...statuses: string[]) => overview.tasks.filter(({ status }) => statuses.includes(status));
  // Takes the first match in the overview's order; the order of the statuses named here carries no
  // weight.
  const [current = null] = withStatus('working', 'needs_you', 'started');
  // The job just sent goes ahead of the queued ones. Nothing here removes duplicates, so the
  // caller has to drop `justSent` once the overview lists it.
  const waiting = [...(justSent ? [justSent] : []), ...withStatus('queued')];
  return {
    ...overview,
    mood: moodOf(overview, current !== null, waiting.length > 0),
    isDeskOnline: overview.desk?.isOnline === true,
    current,
    onDesk: [...withStatus('needs_you'), ...withStatus('working', 'started'), ...waiting],
    finished: overview.tasks.filter((task) => !isOpenTask(task)),
  };
}

export function statusLineOf({ desk, current, mood }: DeskStanding): string {
  if (!desk) return 'Your first task sets it up. That takes about a minute.';
  // Has to come before the mood's own line: an offline desk that is being set up has the mood
  // 'waking', whose text promises a start within seconds.
  if (desk.status === 'provisioning') return 'Setting up. The first time takes about a minute.';
  if (desk.status === 'failed' && !current) return "Couldn't set up. Give it a task to try again.";
  return statusLine[mood];
}

/**
 * Domains are compared as whole strings, so being signed in to `shop.example` does not cover
 * `eu.shop.example`. The type guard lets callers use `signInSite` without testing it again.
 */
export function tasksNeedingSignIn(tasks: DeskTask[], sites: DeskSite[]) {
  return tasks.filter(
    (task): task is DeskTask & { signInSite: string } =>
      Boolean(task.signInSite) && !sites.some(({ domain }) => domain === task.signInSite),
  );
}

/**
 * The first rule that fits wins: an online desk with both an open approval and a working task is
 * 'waiting', not 'working'.
 */
function moodOf({ desk, approvals }: DeskOverview, hasCurrent: boolean, hasWaiting: boolean): DeskMood {
  if (desk?.isOnline && approvals.length > 0) return 'waiting';
  if (desk?.isOnline && hasCurrent) return 'working';
  // A queued job wakes the desk only when no task is current; behind a current one it just waits
  // its turn.
  if ((hasWaiting && !hasCurrent) || desk?.status === 'waking' || desk?.status === 'provisioning') return 'waking';
  return desk?.isOnline ? 'idle' : 'asleep';
}
