import type { DeskTask } from '@common/desk/deskTask';

export function labelOf({ status }: DeskTask): string {
  if (status === 'needs_you') return 'Waiting on you';
  return status === 'queued' ? 'Up next' : 'Working on';
}

/** What the job may do on the user's accounts. */
export function planLine({ plan }: DeskTask): string {
  const allowed = Object.entries(plan?.may ?? {}).flatMap(([kind, isAllowed]) => (isAllowed ? [kind] : []));
  return allowed.length > 0 ? `May ${allowed.join(', ')}` : 'Reading only';
}

export function stopLabel({ status }: DeskTask): string {
  return status === 'queued' ? 'Cancel' : 'Stop';
}
