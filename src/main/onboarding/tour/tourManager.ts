/*
 * Leads the user through the tour as a state machine driven by outside events and by the lines it
 * has the host speak. Starting or resuming plans the steps and introduces the first open one. The
 * matching event then celebrates it, and the end of the success line, or a timeout, advances to
 * the next. The visible state changes mostly through cues, as lines are heard, while the private
 * progress changes as soon as an event arrives. Leaving a step invalidates the callbacks made
 * during it, so late lines cannot disturb the next.
 */
import { EventEmitter } from 'node:events';
import type { CompanionState } from '@common/companion/companionState';
import { secondMs } from '@common/durations';
import { inactiveTourState, type TourState, type TourStepId, tourStepOrder } from '@common/onboarding/tourState';
import { Generation } from '@main/shell/generation';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { Timer } from '@main/shell/timing';
import memoryHint from './hints/memory.md?raw';
import pointHint from './hints/point.md?raw';
import sparkHint from './hints/spark.md?raw';
import type { TourCue, TourLine } from './tourLine';
import { planSteps, reasonToSkip } from './tourPlan';
import { boxCoachLine, portalOpenLine, skipNotes, stepScript, tourFinale, withGreeting } from './tourScript';

const sameStepBeatMs = 400;
const nextStepBeatMs = 750;
const reminderAfterQuietMs = 20 * secondMs;
const reminderCheckIntervalMs = 2 * secondMs;
const lineSafetyTimeoutMs = 25 * secondMs;
/** Lets a success line follow Pavu's own answer. When the portal closes there is none to wait for. */
const quietBeforeSuccessMs = 1300;
const quietAfterPortalMs = 700;
const quietBeforePortalLineMs = 500;
const quietBeforeCoachLineMs = 300;

/**
 * A step without an entry gives the brain an empty hint.
 */
const hints: Partial<Record<TourStepId, string>> = { point: pointHint, memory: memoryHint, spark: sparkHint };

export interface TourManagerHost {
  getSnapshot(): CompanionState;
  ensureOverlayVisible(): void;
  /** Queues the line for the next natural pause. */
  say(line: TourLine): void;
  silence(): void;
  isNarrating(): boolean;
  /** 0 while Pavu is busy. */
  msSinceLastActivity(): number;
}

/** How far the current step has come. It runs ahead of the stage, which changes only when a line is heard. */
type StepProgress = 'waiting' | 'portal-opened' | 'box-opening' | 'coaching' | 'done';

/** The spoken tour: introduces each step, waits until the user has done it once, and celebrates. */
export class TourManager extends EventEmitter<{ change: [TourState] }> {
  private state = inactiveTourState;
  private plannedSteps: TourStepId[] = [];
  private progress: StepProgress = 'waiting';
  /** Tells the callbacks of a line that the tour has moved on since it was queued. */
  private readonly stepGeneration = new Generation();
  /** Looks for the moment to remind while a step waits, and moves on in any case once it is done. */
  private readonly stepTimer = new Timer();

  constructor(private readonly host: TourManagerHost) {
    super();
  }

  getState(): TourState {
    return this.state;
  }

  get isActive(): boolean {
    return this.state.isActive;
  }

  /** The step's success line takes the place of the usual goodbye. */
  get isAwaitingPortalClose(): boolean {
    // The first half also accepts a close whose opening was never reported.
    return this.isWaitingOn('portal') || this.progress === 'portal-opened';
  }

  get wantsSparksInBox(): boolean {
    return this.isWaitingOn('control-center') && this.host.getSnapshot().agents.isEnabled;
  }

  /** Has the user's try answered with the tool that the step teaches. */
  hintForBrain(): string {
    const { stepId } = this.state;
    return stepId && this.isWaitingOn(stepId) ? (hints[stepId]?.trim() ?? '') : '';
  }

  begin(): void {
    // Clears what is still queued, so that nothing comes before the greeting.
    this.host.silence();
    const first = this.activate([]);
    console.log(`🧭 Tour started: ${this.plannedSteps.join(' → ')}`);
    this.goTo(first, { shouldGreet: true });
  }

  resumeIfActive(): void {
    const { status, completedStepIds } = getSetting('tourProgress');
    if (status !== 'active') return;
    // Filtering the known order, not the stored list, drops ids that no longer exist.
    const next = this.activate(tourStepOrder.filter((stepId) => completedStepIds.includes(stepId)));
    console.log(`🧭 Tour resumed at ${next ?? 'the end'}`);
    this.goTo(next);
  }

  command(command: 'skip-step' | 'end'): void {
    if (command === 'end') this.end();
    else this.skipStep();
  }

  end(): void {
    if (!this.isActive) return;
    // Invalidates the callbacks and stops the timer first, so nothing can move the tour on while
    // it is being shut down.
    this.leaveStep();
    this.host.silence();
    console.log('🧭 Tour ended');
    this.deactivate();
  }

  /** For quitting: the stored progress stays, so the next run resumes here. */
  stop(): void {
    this.leaveStep();
  }

  handleTurnFinished(kind: string, didSpeak: boolean): void {
    if (kind === 'user' && didSpeak) this.complete('ask');
  }

  handleShowedSomething(): void {
    this.complete('point');
  }

  handleMemoryWritten(): void {
    this.complete('memory');
  }

  handleSparkStarted(): void {
    this.complete('spark');
  }

  handlePortalOpened(): void {
    if (!this.isWaitingOn('portal')) return;
    // Set before instruct, which remembers the progress of this moment. The other way round, the
    // line would count as outdated at once.
    this.progress = 'portal-opened';
    const cues = [this.stateCue({ stage: 'portal-open' })];
    this.instruct({ text: portalOpenLine, minQuietMs: quietBeforePortalLineMs, cues });
  }

  handlePortalClosed(): void {
    if (this.isAwaitingPortalClose) this.celebrate('portal');
  }

  handleSettingsBoxOpened(): void {
    if (this.isWaitingOn('control-center')) this.progress = 'box-opening';
  }

  handleSettingsBoxSettled(): void {
    // Moving on to 'coaching' makes a second settling do nothing, so the coach line is queued once
    // per opening.
    if (this.progress !== 'box-opening') return;
    this.progress = 'coaching';
    const areSparksOn = this.host.getSnapshot().agents.isEnabled;
    const sparksCue = this.stateCue({ stage: 'box-sparks', coachAnchor: 'sparks' }, 'on the left');
    const settingsCue = this.stateCue({ stage: 'box-settings', coachAnchor: 'settings' }, 'the gear');
    this.host.say({
      text: boxCoachLine(areSparksOn),
      minQuietMs: quietBeforeCoachLineMs,
      cues: areSparksOn ? [sparksCue, settingsCue] : [settingsCue],
      onSpoken: this.unlessMovedOn(() => this.celebrate('control-center')),
    });
  }

  handleSettingsBoxClosing(): void {
    if (this.state.coachAnchor) this.update({ coachAnchor: null });
  }

  handleSettingsBoxClosed(): void {
    // Once the coach line has been heard, the progress is 'done' and closing the box changes
    // nothing.
    if (this.progress !== 'box-opening' && this.progress !== 'coaching') return;
    this.leaveStep();
    // Removes a coach line that is still queued or sounding, since it describes a box that is
    // gone.
    this.host.silence();
    this.celebrate('control-center');
  }

  /** Gives the first step that is still to do. */
  private activate(completedStepIds: TourStepId[]): TourStepId | undefined {
    // The plan stays fixed for the whole run, which keeps step numbers steady. A feature turned
    // off later is caught when its step comes up.
    this.plannedSteps = planSteps(this.host.getSnapshot());
    this.update({ ...inactiveTourState, isActive: true, stepCount: this.plannedSteps.length, completedStepIds });
    this.host.ensureOverlayVisible();
    return this.plannedSteps.find((stepId) => !completedStepIds.includes(stepId));
  }

  private deactivate(): void {
    // The state is reset before persist reads it, so that 'finished' is stored.
    this.update(inactiveTourState);
    this.persist();
  }

  /**
   * Skipping calls advance, which comes back here, so several steps in a row can be passed over
   * until one is introduced or the tour finishes.
   */
  private goTo(stepId: TourStepId | undefined, { shouldGreet = false } = {}): void {
    this.leaveStep();
    if (!stepId) {
      console.log('🧭 Tour finished');
      // The finale is only queued here. The tour is already inactive when it sounds.
      this.host.say({ text: tourFinale, chainBeatMs: nextStepBeatMs });
      this.deactivate();
      return;
    }
    const reason = reasonToSkip(stepId, this.host.getSnapshot());
    if (!reason) {
      this.introduce(stepId, shouldGreet);
      return;
    }
    console.log(`🧭 Tour skips ${stepId} (${reason})`);
    const note = reason === 'note' && skipNotes[stepId];
    if (note) this.host.say({ text: note, chainBeatMs: nextStepBeatMs });
    this.advance(stepId);
  }

  private introduce(stepId: TourStepId, shouldGreet: boolean): void {
    const sparkSuggestion = this.host.getSnapshot().agents.brainSupport === 'local-only' ? 'local' : 'web';
    const stepNumber = this.plannedSteps.indexOf(stepId) + 1;
    // Keeps the suggestion in the state, so the success line comes from the same variant of the
    // script even if the brain support changes meanwhile.
    this.update({ stepId, stage: 'waiting', coachAnchor: null, stepNumber, sparkSuggestion });
    // Advancing changes completed steps in memory only. They reach the store here, or when the
    // tour is deactivated.
    this.persist();

    const { intro, reminder } = stepScript(stepId, sparkSuggestion);
    const [opening, ...rest] = intro;
    // The opening line does not go through instruct, so it is said even if the user is quicker.
    // The lines after it are dropped in that case.
    this.host.say({
      chainBeatMs: nextStepBeatMs,
      text: shouldGreet ? withGreeting(opening.text) : opening.text,
      cues: [this.stateCue({ announcedStepId: stepId }), ...(opening.cues ?? [])],
    });
    // The line's own beat wins over the default: the second line of the point step waits 750 ms,
    // not 400.
    for (const line of rest) this.instruct({ chainBeatMs: sameStepBeatMs, ...line });
    this.remindOnceQuiet(reminder);
  }

  private remindOnceQuiet(reminder: TourLine): void {
    const stepStartedAt = Date.now();
    this.stepTimer.repeat(reminderCheckIntervalMs, () => {
      // Quiet from before the step does not count: 5 s into a step, after a minute of silence,
      // this gives 5 s.
      const quietMs = Math.min(Date.now() - stepStartedAt, this.host.msSinceLastActivity());
      if (this.progress !== 'waiting' || this.host.isNarrating() || quietMs < reminderAfterQuietMs) return;
      // Stopped before the reminder is queued, so a step reminds at most once.
      this.stepTimer.stop();
      this.instruct(reminder);
    });
  }

  /** Says what to do next, unless the user has done it by the time the line's turn comes. */
  private instruct(line: TourLine): void {
    const { progress } = this;
    const { signal } = this.stepGeneration;
    // Compares with the progress at the time of queuing. A reminder queued while 'waiting' is
    // dropped once the settings box opens.
    this.host.say({ ...line, isOutdated: () => signal.aborted || this.progress !== progress });
  }

  private complete(stepId: TourStepId): void {
    if (this.isWaitingOn(stepId)) this.celebrate(stepId);
  }

  private celebrate(stepId: TourStepId): void {
    console.log(`🧭 Tour step done: ${stepId}`);
    // Has to come first: it sets the progress back to 'waiting' and invalidates callbacks, so
    // 'done' and moveOn would not survive it.
    this.leaveStep();
    this.progress = 'done';
    // Shared by the end of the line and the safety timeout. Whichever comes first leaves the step,
    // which disarms the other.
    const moveOn = this.unlessMovedOn(() => this.advance(stepId));
    const [text, ...alternatives] = stepScript(stepId, this.state.sparkSuggestion).success;
    this.stepTimer.start(lineSafetyTimeoutMs, moveOn);
    this.host.say({
      text,
      alternatives,
      minQuietMs: stepId === 'portal' ? quietAfterPortalMs : quietBeforeSuccessMs,
      chainBeatMs: sameStepBeatMs,
      cues: [this.stateCue({ stage: 'celebrating', coachAnchor: null })],
      onSpoken: moveOn,
    });
  }

  private skipStep(): void {
    const { stepId } = this.state;
    if (!stepId) return;
    // Silences before advancing, or the intro of the next step would be removed as well.
    this.host.silence();
    this.advance(stepId);
  }

  private advance(doneStepId: TourStepId): void {
    // Assigned without an event, because goTo ends in an update that reports the new step or the
    // end. The Set keeps an id from being listed twice.
    this.state = { ...this.state, completedStepIds: [...new Set([...this.state.completedStepIds, doneStepId])] };
    this.goTo(this.nextStepAfter(doneStepId));
  }

  private nextStepAfter(stepId: TourStepId): TourStepId | undefined {
    const laterSteps = this.plannedSteps.slice(this.plannedSteps.indexOf(stepId) + 1);
    return laterSteps.find((later) => !this.state.completedStepIds.includes(later));
  }

  private leaveStep(): void {
    this.stepGeneration.advance();
    this.progress = 'waiting';
    this.stepTimer.stop();
  }

  private isWaitingOn(stepId: TourStepId): boolean {
    // During the celebration stepId is still the old one, so the progress is what turns repeated
    // events away.
    return this.state.stepId === stepId && this.progress === 'waiting';
  }

  private stateCue(changes: Partial<TourState>, at?: string): TourCue {
    return { action: this.unlessMovedOn(() => this.update(changes)), at };
  }

  private unlessMovedOn(run: () => void): () => void {
    // Read when the callback is made, not when it runs, which ties it to the step that was current
    // then.
    const { signal } = this.stepGeneration;
    return () => {
      if (!signal.aborted) run();
    };
  }

  private update(changes: Partial<TourState>): void {
    // Replaces the object instead of changing it, so a state handed out earlier stays as it was.
    this.state = { ...this.state, ...changes };
    this.emit('change', this.state);
  }

  private persist(): void {
    const { isActive, stepId, completedStepIds } = this.state;
    setSetting('tourProgress', { status: isActive ? 'active' : 'finished', stepId, completedStepIds });
  }
}
