/*
 * Runs the tour manager against a fake host, with a queue in place of the voice. Lines that the
 * manager says wait in the queue until a test speaks them, which fires their state changes and
 * their end. Events are fed in through the same handlers that the app would call, and time moves
 * only through fake timers. So a test can place an event before, during or after a line and then
 * check the state, the stored progress and the texts.
 */
import { type CompanionState, emptyCompanionState } from '@common/companion/companionState';
import type { TourProgress, TourStepId } from '@common/onboarding/tourState';
import { installFakeDesktop } from '@dev/testing/fakes/fakeDesktop';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { TourLine } from './tourLine';
import { TourManager } from './tourManager';
import { allTourLineTexts } from './tourScript';

beforeEach(() => {
  // Comes before any settings call or manager, so that each test starts on a newly installed fake
  // desktop.
  installFakeDesktop();
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

const sparks = { ...emptyCompanionState.agents, isEnabled: true, brainSupport: 'full' } as const;

/**
 * The defaults turn on what the portal, memory and spark steps need, so a test without changes
 * gets the full plan.
 */
function tourWith(changes: Partial<CompanionState> = {}) {
  const { cloud } = emptyCompanionState;
  const snapshot: CompanionState = {
    ...emptyCompanionState,
    cloud: { ...cloud, featureFlags: { ...cloud.featureFlags, portalSummon: true } },
    isPortalGestureEnabled: true,
    isMemoryEnabled: true,
    agents: sparks,
    ...changes,
  };
  const queue: TourLine[] = [];
  const said: string[] = [];
  const activity = { lastAt: 0 };
  const tour = new TourManager({
    getSnapshot: () => snapshot,
    ensureOverlayVisible() {},
    say: (line) => queue.push(line),
    silence: () => queue.splice(0),
    isNarrating: () => queue.length > 0,
    // With lastAt at 0 the quiet looks endless, so the start of the step is what limits the
    // reminder until a test sets it.
    msSinceLastActivity: () => Date.now() - activity.lastAt,
  });

  // Records alternatives as well, so that the checks on texts cover wordings that were not chosen.
  // Cue functions run before onSpoken, as onSpoken may leave the step and disarm them. Demo names
  // such as 'pulse' are ignored.
  function speak(line: TourLine): void {
    said.push(line.text, ...(line.alternatives ?? []));
    for (const { action } of line.cues ?? []) if (typeof action === 'function') action();
    line.onSpoken?.();
  }
  function speakAll(): void {
    // Takes lines one by one, because speaking one can queue the next: a success line brings on
    // the intro of the following step.
    for (let line = queue.shift(); line; line = queue.shift()) speak(line);
  }
  // Goes through the settings store, as a restart would, and also speaks the intro, so the queue
  // is empty when the test goes on.
  function resumeAfter(...completedStepIds: TourStepId[]): void {
    setSetting('tourProgress', { status: 'active', stepId: null, completedStepIds });
    tour.resumeIfActive();
    speakAll();
  }
  return { tour, queue, said, activity, speak, speakAll, resumeAfter };
}

it('waits at each step for its own event, and says only what was rendered ahead', () => {
  const { tour, said, speakAll } = tourWith();
  const deeds: Record<TourStepId, () => void> = {
    ask: () => tour.handleTurnFinished('user', true),
    point: () => tour.handleShowedSomething(),
    // Closing counts even though no opening was reported, since the step accepts a close while it
    // still waits.
    portal: () => tour.handlePortalClosed(),
    'control-center'() {
      tour.handleSettingsBoxOpened();
      tour.handleSettingsBoxSettled();
    },
    memory: () => tour.handleMemoryWritten(),
    spark: () => tour.handleSparkStarted(),
  };
  tour.begin();
  // The step is set at once, but it is announced only when its opening line sounds.
  expect(tour.getState().announcedStepId).toBeNull();

  for (const [stepId, deed] of Object.entries(deeds)) {
    // The deeds of other steps must leave this one waiting, and so must a turn without speech or
    // one that the user did not start.
    for (const other of Object.values(deeds)) if (other !== deed) other();
    tour.handleTurnFinished('user', false);
    tour.handleTurnFinished('spark-update', true);
    speakAll();
    expect(tour.getState()).toMatchObject({ stepId, announcedStepId: stepId, stage: 'waiting' });
    expect(tour.hintForBrain().startsWith('<tour>')).toBe(['point', 'memory', 'spark'].includes(stepId));
    deed();
    // The second call finds the progress at 'done' and must not queue another success line.
    deed();
    speakAll();
  }
  expect(getSetting('tourProgress').status).toBe('finished');
  // No wording may come twice in a whole tour, alternatives included.
  expect(new Set(said).size).toBe(said.length);
  expect(allTourLineTexts(true)).toEqual(expect.arrayContaining(said));
});

it('leaves out what is off, and says why it passes over paused memory', () => {
  const agents = { ...sparks, isEnabled: false };
  const { tour, said, speakAll, resumeAfter } = tourWith({
    isPortalGestureEnabled: false,
    isMemoryEnabled: false,
    agents,
  });
  resumeAfter('ask', 'point');
  // Portal and spark drop out of the count, but memory stays in the plan with its note, which
  // makes four steps.
  expect(tour.getState()).toMatchObject({ stepId: 'control-center', stepNumber: 3, stepCount: 4 });
  tour.handleSettingsBoxOpened();
  tour.handleSettingsBoxSettled();
  speakAll();
  expect(said.join(' ')).toMatch(/now click me.*and behind the gear.*memory's paused.*that’s the tour/);
  expect(said.join(' ')).not.toContain('spark');
});

it('resumes without the greeting, and forgets steps that no longer exist', () => {
  const { tour, queue } = tourWith({ agents: { ...sparks, brainSupport: 'local-only' } });
  // JSON.parse returns any, which lets the unknown id "gone" past the type of the step ids.
  const stored: TourProgress = JSON.parse(
    '{"status":"active","stepId":null,"completedStepIds":["ask","gone","point","portal","control-center","memory"]}',
  );
  setSetting('tourProgress', stored);
  tour.resumeIfActive();
  expect(queue.map(({ text }) => text)).toEqual([expect.stringMatching(/^last one.*packing checklist/)]);
  expect(getSetting('tourProgress').completedStepIds).not.toContain('gone');
});

it('reminds once, after 20 seconds in which nothing happened', () => {
  const { queue, activity, speakAll, resumeAfter } = tourWith();
  resumeAfter();
  vi.advanceTimersByTime(10_000);
  activity.lastAt = Date.now();
  // The checks come every 2 s. The one at 28 s sees 18 s of quiet, and the one at 30 s sees 20 and
  // reminds.
  vi.advanceTimersByTime(19_000);
  expect(queue).toEqual([]);
  vi.advanceTimersByTime(2000);
  expect(queue[0]?.text).toMatch(/^whenever you're ready/);
  speakAll();
  vi.advanceTimersByTime(120_000);
  expect(queue).toEqual([]);
});

it('moves on without a success line that is never spoken, and only once when it comes late', () => {
  const { tour, queue, speak, resumeAfter } = tourWith();
  resumeAfter();
  tour.handleTurnFinished('user', true);
  // Takes the success line out unheard, as if the voice had held it back. The step may not change
  // until it is heard or 25 s pass.
  const lateLines = queue.splice(0);
  expect(getSetting('tourProgress').stepId).toBe('ask');
  vi.advanceTimersByTime(25_000);
  // By now the step has been left, so neither the line's cue nor its end may touch the new one.
  lateLines.forEach(speak);
  expect(tour.getState()).toMatchObject({ stepId: 'point', stage: 'waiting' });
});

// Unsettled, there is no coach line yet. Settled, it is queued and must be removed. Both ways lead
// to the same success line.
it.each([false, true])('counts a box that closes before its line is heard (settled: %s)', (hasSettled) => {
  const { tour, said, speakAll, resumeAfter } = tourWith();
  resumeAfter('ask', 'point', 'portal');
  expect(tour.wantsSparksInBox).toBe(true);
  tour.handleSettingsBoxOpened();
  if (hasSettled) tour.handleSettingsBoxSettled();
  tour.handleSettingsBoxClosed();
  speakAll();
  expect(tour.getState().stepId).toBe('memory');
  expect(said.join(' ')).not.toContain('the gear');
});

it('leaves nothing running when it is ended in a celebration', () => {
  const { tour, queue, resumeAfter } = tourWith();
  resumeAfter('ask');
  tour.handleShowedSomething();
  tour.command('end');
  // The timer count covers the safety timeout that the celebration had started.
  expect([queue, tour.isActive, vi.getTimerCount()]).toEqual([[], false, 0]);
});
