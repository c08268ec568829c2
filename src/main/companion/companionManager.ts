import { EventEmitter } from 'node:events';
import type { CompanionState } from '@common/companion/companionState';
import type { ControlCenterRoute } from '@common/controlCenter/route';
import type { AccountState } from '@common/shell/account';
import type { DesktopConfig } from '@common/shell/desktopConfig';
import type { UpdateStatus } from '@common/shell/updateStatus';
import { setSpokenThinkingLevel } from '@main/brain/clients/spokenThinking';
import { cloudStateFromConfig } from '@main/shell/cloud/cloudStateFromConfig';
import { CompanionStateStore } from './companionStateStore';
import { initialCompanionState } from './initialCompanionState';
import { startSummary } from './startSummary';

interface CompanionEvents {
  stateChange: [CompanionState];
  /** The user has to sign in or add a key before Pavu can help. */
  showSettings: [];
  openControlCenter: [ControlCenterRoute];
}

/** Builds the parts of the companion, wires them together and exposes them to the shell. The logic lies in the parts. */
export class CompanionManager extends EventEmitter<CompanionEvents> {
  private readonly store = new CompanionStateStore(initialCompanionState());
  /** Aborts at `stop`; whatever `start` sets going ends with it. */
  private readonly lifetime = new AbortController();

  constructor() {
    super();
    this.store.on('stateChange', (state) => this.emit('stateChange', state));
  }

  getState(): CompanionState {
    return this.store.getState();
  }

  async start(): Promise<void> {
    if (!this.lifetime.signal.aborted) console.log(startSummary(this.getState()));
  }

  /** Runs for every request to quit, so more than once, and possibly before `start`. */
  stop(): void {
    this.lifetime.abort();
  }

  setAccountState(account: AccountState): void {
    this.store.updateState({ account });
  }

  setCloudConfig(config: DesktopConfig | null): void {
    if (config) setSpokenThinkingLevel(config.brain?.spokenThinking);
    this.store.updateState({ cloud: cloudStateFromConfig(config, this.getState().appVersion) });
  }

  setUpdateStatus(updateStatus: UpdateStatus): void {
    this.store.updateState({ updateStatus });
  }
}
