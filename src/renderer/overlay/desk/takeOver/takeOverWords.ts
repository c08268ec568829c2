import type { DeskGuideProgress, DeskLiveState } from '@common/desk/deskLive';

export function headingOf({ status, site, recipe, signedIn, page }: DeskLiveState): string {
  const name = site ?? 'the site';
  if (page) {
    if (status === 'ended') return 'Back to your Desk';
    return status === 'error' ? `Couldn't take over ${site ?? 'the page'}` : `Your Desk's page on ${name}`;
  }
  if (status === 'ended') {
    if (signedIn === null) return `Closed ${name}`;
    return signedIn ? `Signed in to ${name}` : `Not signed in to ${name}`;
  }
  if (status === 'error') return `Couldn't open ${name}`;
  return recipe ? `Signing in to ${recipe.name || name}` : `Sign in to ${name}`;
}

export function sublineOf({ status, recipe, progress, message, page }: DeskLiveState): string {
  if (page && status === 'ended') {
    return 'The page is as you left it. Answer the Desk’s question and it carries on from there.';
  }
  if (status !== 'live') return message ?? (status === 'ended' ? 'Pavu’s Desk keeps the session in its browser.' : '');
  if (page) return 'This is the page your Desk is on. Do what it asked, then choose Done and answer its question.';
  if (progress) return guideLine(progress);
  return recipe
    ? 'Pavu walks the page; you type each thing it asks for here. Nothing typed goes to Pavu, only to the page.'
    : 'This is your Desk’s own browser. What you type goes to the page, not to Pavu. Sign in, then say so below.';
}

/** What stands in the picture's place. */
export function surfaceTextOf({ status, site, message, signedIn, continued, page }: DeskLiveState): string {
  if (status !== 'ended') return message ?? 'Connecting…';
  if (page) return 'The page is as you left it. Answer the Desk’s question and it carries on.';
  if (signedIn === null) return message ?? 'Closed.';
  if (!signedIn) return 'Nothing was saved. You can try again any time.';
  return `Done. Pavu’s Desk can use ${site} as you now${continued ? ', and the task that was waiting carries on' : ''}.`;
}

function guideLine({ state, step, of, note, instruction }: DeskGuideProgress): string {
  if (state === 'done') return 'That went through. Say so below and the Desk keeps the session.';
  if (state === 'stuck') return 'The guide stopped; finish signing in by hand below, then say so.';
  const remark = instruction ? 'your move, on your phone' : note;
  return `Step ${Math.min(step + 1, of)} of ${of}${remark ? ` · ${remark}` : ''}`;
}
