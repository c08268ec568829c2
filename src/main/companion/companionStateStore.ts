import { EventEmitter } from 'node:events';
import type { CompanionState } from '@common/companion/companionState';

/** Holds the snapshot that every window draws from. Each field has one collaborator that writes it. */
export class CompanionStateStore extends EventEmitter<{ stateChange: [CompanionState] }> {
  constructor(private state: CompanionState) {
    super();
  }

  getState(): CompanionState {
    return this.state;
  }

  /** A record in `changes` replaces the old one whole. Listeners hear of it before this returns, changed or not. */
  updateState(changes: Partial<CompanionState>): void {
    const next = { ...this.state, ...changes };
    const allPermissionsGranted =
      next.hasAccessibilityPermission &&
      next.hasScreenRecordingPermission &&
      next.hasMicrophonePermission &&
      next.hasScreenContentPermission;
    this.state = { ...next, allPermissionsGranted };
    this.emit('stateChange', this.state);
  }
}
