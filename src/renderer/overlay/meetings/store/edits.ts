/*
 * Carries out the user's edits to tasks and meetings. Edits to what exists patch the cached copies
 * in the meetings store first and then send an action, so the page doesn't wait for the cloud.
 * Adding a task works the other way: nothing is cached, the answer is awaited, and a failure is
 * queued in refusedTasks for the input field. The local helpers replace entries and maps instead
 * of changing them, so that the store's subscribers notice.
 */
import type { Meeting } from '@common/meetings/meeting';
import type { Task, TaskChanges } from '@common/meetings/task';
import { useCompanionStore } from '@renderer/shared/companionStore';
import { sendAction } from '@renderer/shared/pavuBridge';
import { type Loadable, type LoadablesByKey, type RefusedTask, unreachable, useMeetingsStore } from './meetingsStore';

export async function addTask(title: string, dueDate: string | null): Promise<void> {
  const userId = () => useCompanionStore.getState().companionState?.account.userId;
  // Kept to compare after the wait. A change of user empties the store, and a late refusal must
  // not put one user's text before the next.
  const askedBy = userId();
  const answer = await pavu.addTask(title, dueDate).catch(() => ({ ok: false, error: unreachable }) as const);
  if ((answer.ok && answer.value === 'added') || userId() !== askedBy) return;
  // An ok answer other than 'added' leaves the outcome open, hence isInDoubt. An answer that is
  // not ok counts as a refusal and brings its own error.
  const refused = { title, dueDate, error: answer.ok ? unreachable : answer.error, isInDoubt: answer.ok };
  useMeetingsStore.setState(({ refusedTasks }) => ({ refusedTasks: [...refusedTasks, refused] }));
}

/**
 * Matches by identity, so of two refused tasks with the same title and date only the given one
 * goes. A copy would match nothing.
 */
export function forgetRefusedTask(task: RefusedTask): void {
  useMeetingsStore.setState(({ refusedTasks }) => ({ refusedTasks: refusedTasks.filter((each) => each !== task) }));
}

// Each edit shows in the cache at once. The fetch that follows the real change brings the cloud's version.

export function updateTask(taskId: string, changes: TaskChanges): void {
  patchTaskLocally(taskId, changes);
  sendAction({ type: 'updateTask', taskId, changes });
}

/** What the user made is deleted. What was made for them is dismissed, which the cloud remembers. */
export function isDeletable({ source }: Task): boolean {
  return source === 'manual' || source === 'voice';
}

export function removeTask(task: Task): void {
  const taskId = task.id;
  removeTaskLocally(taskId);
  sendAction(
    isDeletable(task)
      ? { type: 'deleteTask', taskId }
      : { type: 'updateTask', taskId, changes: { status: 'dismissed' } },
  );
}

export function renameMeeting(meetingId: string, title: string): void {
  patchMeetingLocally(meetingId, () => ({ title }));
  sendAction({ type: 'renameMeeting', meetingId, title });
}

export function nameSpeaker(meetingId: string, speakerId: string, label: string): void {
  patchMeetingLocally(meetingId, ({ speakers }) => ({
    speakers: speakers.map((speaker) =>
      speaker.id === speakerId ? { ...speaker, label, suggestedName: null } : speaker,
    ),
  }));
  sendAction({ type: 'labelMeetingSpeaker', meetingId, speakerId, label });
}

export function deleteMeeting(meetingId: string): void {
  removeMeetingLocally(meetingId);
  sendAction({ type: 'deleteMeeting', meetingId });
}

function removeMeetingLocally(meetingId: string): void {
  useMeetingsStore.setState(({ meetings, detailsById }) => ({
    meetings: withValue(meetings, (list) => list.filter(({ id }) => id !== meetingId)),
    detailsById: new Map([...detailsById].filter(([id]) => id !== meetingId)),
  }));
}

function patchMeetingLocally(meetingId: string, changesTo: (meeting: Meeting) => Partial<Meeting>): void {
  // Generic so that a listed Meeting and a cached MeetingDetail each keep their own type.
  const patch = <Shown extends Meeting>(meeting: Shown): Shown =>
    meeting.id === meetingId ? { ...meeting, ...changesTo(meeting) } : meeting;
  useMeetingsStore.setState(({ meetings, detailsById }) => ({
    meetings: withValue(meetings, (list) => list.map(patch)),
    detailsById: withValues(detailsById, patch),
  }));
}

function patchTaskLocally(taskId: string, changes: TaskChanges): void {
  // Only a change of status touches completedAt: 'done' sets it to now, any other status to null.
  // With { title: 'Paid' } completion is undefined, and spreading that adds nothing.
  const completion = changes.status && { completedAt: changes.status === 'done' ? new Date().toISOString() : null };
  mapTasks((task) => (task.id === taskId ? { ...task, ...changes, ...completion } : task));
}

function removeTaskLocally(taskId: string): void {
  mapTasks((task) => (task.id === taskId ? null : task));
}

/** Goes over every cached list and meeting; a task that is mapped to null is removed. */
function mapTasks(update: (task: Task) => Task | null): void {
  // flatMap drops the empty list that stands in for a null, and keeps a task as one item.
  const change = (tasks: Task[]) => tasks.flatMap((task) => update(task) ?? []);
  useMeetingsStore.setState(({ tasksByQuery, detailsById }) => ({
    tasksByQuery: withValues(tasksByQuery, change),
    detailsById: withValues(detailsById, (meeting) => ({ ...meeting, tasks: change(meeting.tasks) })),
  }));
}

function withValue<Value>(entry: Loadable<Value>, change: (value: Value) => Value): Loadable<Value> {
  // An entry without a value has nothing to patch; an empty list still goes through change.
  return entry.value === null ? entry : { ...entry, value: change(entry.value) };
}

function withValues<Value>(entries: LoadablesByKey<Value>, change: (value: Value) => Value): LoadablesByKey<Value> {
  return new Map([...entries].map(([key, entry]) => [key, withValue(entry, change)]));
}
