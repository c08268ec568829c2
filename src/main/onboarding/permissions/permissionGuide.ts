/*
 * Takes the user through permissions as a state machine: each step goes from ask to waiting to
 * granted, and a new screen recording grant ends in needs-relaunch. The start methods choose the
 * steps, begin shows the panel and starts polling, and proceed opens the system's own request. The
 * poll, not proceed, notices a grant and hands over to advance after a short pause. Changes of
 * state go through update, which tells the listeners.
 */
import { EventEmitter } from 'node:events';
import type { GlobalRect } from '@common/geometry/spaces';
import {
  type GuidedPermission,
  guidedPermissionsFor,
  idlePermissionGuideState,
  type PermissionGuideState,
} from '@common/onboarding/permissionGuideState';
import { Timer } from '@main/shell/timing';
import { desktop } from '@platform/desktop';
import type { PermissionGuideWindows } from './permissionGuideWindows';

const pollIntervalMs = 1000;
const grantedPauseMs = 1500;

export interface PermissionGuideHost {
  windows: PermissionGuideWindows;
  /** As of the last refresh. */
  hasPermission(permission: GuidedPermission): boolean;
  refreshPermissions(): void;
  requestMicrophone(): Promise<boolean>;
  openAccessibility(): void;
  openScreenRecording(): Promise<void>;
  currentDisplayBounds(): GlobalRect;
  hideOnboarding(): void;
  showOnboarding(): void;
  relaunch(): void;
}

/** Leads the user through the missing permissions one at a time, and notices by itself when each is granted. */
export class PermissionGuide extends EventEmitter<{ change: [PermissionGuideState] }> {
  private current = idlePermissionGuideState;
  private remaining: GuidedPermission[] = [];
  /** Outlives the sequence when a single run takes over from it. */
  private isOnboardingHidden = false;
  /** Never cleared: macOS applies a grant only to a process that starts after it. */
  private grantedScreenRecordingNow = false;
  /** The poll, and after a grant the pause before the next step. */
  private readonly stepTimer = new Timer();

  constructor(private readonly host: PermissionGuideHost) {
    super();
  }

  get state(): PermissionGuideState {
    return this.current;
  }

  get isActive(): boolean {
    return this.current.step !== null;
  }

  startSequence(): void {
    this.host.refreshPermissions();
    const guidedOrder = guidedPermissionsFor(desktop().os);
    // Permissions already held are skipped; the rest keep the guided order, the first to begin now
    // and the others waiting for advance.
    const [first, ...remaining] = guidedOrder.filter((permission) => !this.host.hasPermission(permission));
    this.remaining = remaining;
    if (!first) {
      // When no guide is open, close() returns early, so onboarding has to be shown here as well.
      this.close();
      this.host.showOnboarding();
      return;
    }
    this.isOnboardingHidden = true;
    this.host.hideOnboarding();
    this.begin(first, true);
  }

  startSingle(permission: GuidedPermission): void {
    this.host.refreshPermissions();
    // Emptied so that advance does not go on with the steps of an earlier sequence after this one.
    this.remaining = [];
    if (!this.host.hasPermission(permission)) this.begin(permission, false);
  }

  /** The panel's main button. */
  async proceed(): Promise<void> {
    const { step, phase, attempts } = this.current;
    if (!step || phase === 'granted') return;
    if (phase === 'needs-relaunch') return this.host.relaunch();

    this.update({ phase: 'waiting', attempts: attempts + 1 });
    if (step === 'microphone') {
      const isGranted = await this.host.requestMicrophone();
      // The guide may have been closed, or the poll may have seen the grant, during the await; the
      // answer then no longer applies. A yes needs no handling here because the poll picks it up.
      if (!isGranted && this.isWaitingFor(step)) this.update({ phase: 'ask' });
      return;
    }
    if (step === 'accessibility') this.host.openAccessibility();
    else await this.host.openScreenRecording();
    // Run from the source, there is no app of Pavu's own to drag into the list.
    if (this.isWaitingFor(step) && desktop().app.isPackaged) this.host.windows.showBar();
  }

  /**
   * Does nothing when no step is open. One timer carries both the poll and the pause, so stopping
   * it also keeps a pending advance from reopening the panel.
   */
  close(): void {
    if (!this.isActive) return;
    this.stepTimer.stop();
    this.update(idlePermissionGuideState);
    this.host.windows.closeAll();
    if (this.isOnboardingHidden) this.host.showOnboarding();
    this.isOnboardingHidden = false;
  }

  private begin(step: GuidedPermission, isSequence: boolean): void {
    // The bar may still be showing from another step, and only proceed brings it back.
    this.host.windows.hideBar();
    this.update({ step, phase: 'ask', isSequence, attempts: 0 });
    this.host.windows.showPanel(this.host.currentDisplayBounds());
    this.stepTimer.repeat(pollIntervalMs, () => this.poll(step));
  }

  private poll(step: GuidedPermission): void {
    this.host.refreshPermissions();
    // Until the grant shows up the phase is left alone, so the user can press the button again in
    // the meantime.
    if (!this.host.hasPermission(step)) return;
    console.log(`🔑 ${step} granted: the guide says thanks and moves on`);
    if (step === 'screen-recording') this.grantedScreenRecordingNow = true;
    this.update({ phase: 'granted' });
    this.stepTimer.start(grantedPauseMs, () => this.advance());
  }

  /**
   * The relaunch waits until no steps remain, so the user restarts once. If screen recording is
   * granted while the microphone is still in the list, the microphone comes next, and only then
   * does the state return to screen-recording as needs-relaunch. Without such a grant the guide
   * closes.
   */
  private advance(): void {
    this.host.windows.hideBar();
    const next = this.remaining.shift();
    if (next) this.begin(next, this.current.isSequence);
    else if (this.grantedScreenRecordingNow) this.update({ step: 'screen-recording', phase: 'needs-relaunch' });
    else this.close();
  }

  private isWaitingFor(step: GuidedPermission): boolean {
    return this.current.step === step && this.current.phase === 'waiting';
  }

  /**
   * Builds a new object each time, so a state handed to a listener earlier does not change under
   * it.
   */
  private update(changes: Partial<PermissionGuideState>): void {
    this.current = { ...this.current, ...changes };
    this.emit('change', this.current);
  }
}
