/*
 * Defines the in-memory state of a user's Desk and the changes that must keep its parts in step. A
 * task enters through queueTask and leaves through endTask, which also clears its approvals, its
 * running work and the computer's activity. The desk is changed in place, so whoever holds it sees
 * each change at once.
 */
import type { DeskAnswers, DeskApproval, DeskDecision } from '@common/desk/deskApproval';
import type { DeskComputer, DeskSite } from '@common/desk/deskState';
import type { DeskTask } from '@common/desk/deskTask';
import type { UserState } from '../frame/cloudStore';
import { shortId } from '../frame/shortId';
import { sampleHistory, sampleSites } from './sampleDesk';
import type { WebPage } from './webPage';

export interface Decision {
  decision: DeskDecision;
  answers?: DeskAnswers;
}

/**
 * The page and the callback stay on the server: overviewOf strips both before it sends approvals
 * out.
 */
interface StoredApproval extends DeskApproval {
  page: WebPage | null;
  settle(decision: Decision): void;
}

export interface CloudDesk {
  computer: DeskComputer | null;
  /** What its browser shows. */
  page: WebPage | null;
  /** Newest first. */
  tasks: DeskTask[];
  approvals: StoredApproval[];
  sites: DeskSite[];
  /** By file id. */
  contents: Map<string, string>;
  /** Stops the work on each open task, by its id. */
  running: Map<string, AbortController>;
  /** How long each step of a sample job takes. */
  stepMs: number;
  /** The take-over that was asked for, until its socket comes. */
  liveRequest: { site: string; recipeId: string | null; page: boolean } | null;
  /** Everything that take-overs sent to the relay. */
  relayed: unknown[];
}

export const sleepingComputer: DeskComputer = {
  status: 'asleep',
  isOnline: false,
  screenAt: null,
  screenUrl: null,
  screenMode: 'browser',
  terminal: [],
  activity: null,
};

export const cloudDesk: UserState<CloudDesk> = {
  name: 'desk',
  // The computer starts as the shared sleepingComputer object, so it has to be replaced, as
  // changeComputer does, and not edited in place.
  initial: () => ({
    ...sampleHistory(),
    computer: sleepingComputer,
    page: null,
    approvals: [],
    sites: sampleSites(),
    running: new Map(),
    stepMs: 3000,
    liveRequest: null,
    relayed: [],
  }),
};

export function changeComputer(desk: CloudDesk, changes: Partial<DeskComputer>): void {
  // Later spreads win, so a desk whose computer is null gets a sleeping one with the changes
  // applied.
  desk.computer = { ...sleepingComputer, ...desk.computer, ...changes };
}

export function queueTask(desk: CloudDesk, fields: Pick<DeskTask, 'text'> & Partial<DeskTask>): DeskTask {
  // The fields come last, so a caller can override a default such as the kind.
  const task: DeskTask = {
    id: shortId('dt'),
    kind: 'job',
    status: 'queued',
    summary: null,
    createdAt: new Date().toISOString(),
    finishedAt: null,
    files: [],
    ...fields,
  };
  desk.tasks.unshift(task);
  return task;
}

export function endTask(desk: CloudDesk, task: DeskTask, status: string, summary: string): void {
  Object.assign(task, { status, summary, signInSite: undefined, finishedAt: new Date().toISOString() });
  // An ended task moves to the front, ahead of tasks that were queued after it.
  desk.tasks = [task, ...desk.tasks.filter((other) => other !== task)];
  desk.approvals = desk.approvals.filter(({ taskId }) => taskId !== task.id);
  // By the time the work notices the abort, the task already has its final status.
  desk.running.get(task.id)?.abort();
  desk.running.delete(task.id);
  changeComputer(desk, { activity: null });
}
