/*
 * Pins down how action schemas treat bad input: some faults refuse the whole action, while others
 * cost only the field at fault.
 */
import { describe, expect, it } from 'vitest';
import { appActionSchema } from './appAction';
import { overlayActionSchema } from './overlayAction';

describe('app actions', () => {
  it.each([
    { type: 'launchRockets' },
    { type: 'whisperAsk', text: '   ' },
    { type: 'whisperAsk', text: 'a'.repeat(2001) },
    { type: 'addTask', title: 'Pay rent', dueDate: '2024-1-5' },
    { type: 'renameMeeting', meetingId: 'm1', title: 'a'.repeat(501) },
    { type: 'connectIntegration', integrationId: 'fax' },
    { type: 'setMeetingsSettings', changes: {} },
  ])('refuses case %#, a $type', (action) => {
    expect(appActionSchema.safeParse(action).success).toBe(false);
  });

  // Each row gives the type, the fields sent and the fields read. A due date is checked for its
  // shape and not against the calendar, so `2024-13-45` passes here while `2024-1-5` is refused
  // above. A reminder time is converted to UTC: 09:00 at +02:00 reads as 07:00Z.
  it.each([
    ['completeOnboarding', {}, { withTour: true }],
    ['completeOnboarding', { withTour: false }, { withTour: false }],
    ['setWhisperPaused', { isPaused: 'true' }, { isPaused: false }],
    ['startWhisper', { lens: 'wedding' }, {}],
    ['addTask', { title: 'a', dueDate: '2024-13-45', remindAt: 'soon' }, { title: 'a', dueDate: '2024-13-45' }],
    [
      'addTask',
      { title: 'a', remindAt: '2025-03-01T09:00:00+02:00' },
      { title: 'a', remindAt: '2025-03-01T07:00:00.000Z' },
    ],
  ])('reads %s %j as %j', (type, sent, read) => {
    expect(appActionSchema.parse({ type, ...sent })).toEqual({ type, ...read });
  });

  // A key left behind with no value would erase the stored one when the changes are merged.
  it.each([
    ['updateTask', { title: ' ', notes: null, status: 'closed', remindAt: 'soon', id: 'x' }, { notes: null }],
    ['setMorningBriefSettings', { time: '24:00', days: 'everyday', isEnabled: undefined }, { days: 'everyday' }],
    ['setAgentSettings', { permissionDefaults: { web: false } }, { permissionDefaults: { web: false } }],
    ['setAgentSettings', undefined, {}],
  ])('keeps only the valid changes of %s', (type, changes, kept) => {
    // With `changes` undefined the spread adds no key at all, which tests an action that arrives
    // without its changes.
    const action = appActionSchema.parse({ type, taskId: 't1', ...(changes && { changes }) });
    // `toStrictEqual` is needed because `toEqual` would overlook a key whose value is undefined.
    expect('changes' in action && action.changes).toStrictEqual(kept);
  });
});

describe('overlay actions', () => {
  it.each([Number.NaN, Number.POSITIVE_INFINITY, '4'])('refuses a drop at %s', (globalX) => {
    expect(overlayActionSchema.safeParse({ type: 'orbDropped', globalX, globalY: 0 }).success).toBe(false);
  });
});
