/*
 * Takes sparks from their first record to their deletion. A new spark is stored, prepared in the
 * background and handed to a run, which reports changes, text and its settlement back through a
 * host object. The store keeps what outlasts a restart, while liveAgents holds the runs of this
 * session, so stopping, messaging and changing permissions look for a live run first and fall back
 * on the stored record. Listeners get events about single sparks, and a throttled signal that the
 * summaries were rebuilt. After shutdown no new run starts.
 */
import { EventEmitter } from 'node:events';
import type { AgentSettingsChanges } from '@common/actions/sparksAction';
import { errorMessage } from '@common/errors';
import { redactSecrets } from '@common/redactSecrets';
import { type AgentPermissions, type AgentSettings, defaultAgentSettings } from '@common/sparks/agentSettings';
import { type AgentEvent, type AgentsState, liveAgentStatuses } from '@common/sparks/agentsState';
import { cutTo } from '@common/text';
import { analytics } from '@main/shell/analytics/analytics';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { Timer } from '@main/shell/timing';
import type { AgentManagerHost } from './manager/agentManagerHost';
import { AgentReader } from './manager/agentReader';
import { ChangeCoalescer } from './manager/changeCoalescer';
import { markInterruptedAgents } from './manager/interruptedAgents';
import { type AgentSpawnOptions, newAgentRecord, prepareFirstRun } from './manager/newSpark';
import { isLeftByAnotherUser } from './manager/ownership';
import { prepareResumedRun, type ResumeWords } from './manager/resumption';
import { ControlCenterContext } from './manager/screenContextSource';
import { withSettingsChanges } from './manager/sparkSettings';
import { SummaryList } from './manager/summaryList';
import { tellUser } from './manager/tellUser';
import { BackgroundAgent, type RunStart } from './run/backgroundAgent';
import type { AgentSettlement, BackgroundAgentHost } from './run/backgroundAgentHost';
import { type AgentStopReason, endingOnFailure, stoppedByUserDetail } from './run/endings';
import { canBrowse } from './run/frozenRequest';
import { type AgentChanges, type AgentRecord, newTimelineItem } from './store/agentRecord';
import { AgentStore } from './store/agentStore';

const changeBroadcastThrottleMs = 120;
const maximumMessageLength = 4000;
/** By then the cloud has counted what the spark used. */
const configRefreshDelayMs = 1500;

interface AgentManagerEvents {
  /** The summaries were rebuilt. */
  stateChange: [];
  /**
   * A changed event names the spark but not what changed, so a listener has to read the details
   * itself. Text carries its own content.
   */
  agentEvent: [AgentEvent];
  /**
   * Comes when the record and its task are stored, but before the run has started.
   */
  spawned: [agentId: string];
}

/** The one owner of sparks: it starts, resumes, steers, stops and deletes them, and tells who wants to know. */
export class AgentManager extends EventEmitter<AgentManagerEvents> {
  readonly store = new AgentStore();
  /** Details, briefings and paths of sparks. */
  readonly reader: AgentReader;

  /** The runs that work or wait for an answer, at most one for each spark. */
  private readonly liveAgents = new Map<string, BackgroundAgent>();
  private readonly summaries: SummaryList;
  private readonly controlCenterContext: ControlCenterContext;
  private readonly changeTimers = new ChangeCoalescer(changeBroadcastThrottleMs);
  /**
   * Runs while a rebuild of the summaries is due; changes made in the meantime join it.
   */
  private readonly stateChangeTimer = new Timer();
  private readonly configRefreshTimer = new Timer();
  /**
   * Set once and never cleared. Runs that end during shutdown still call back, and this tells
   * their callbacks to do nothing.
   */
  private isShutDown = false;

  constructor(private readonly host: AgentManagerHost) {
    super();
    // Done while no run exists, so a stored spark that seems to be at work can only be left from
    // an earlier session. The summaries are set up after it and find the corrected statuses.
    markInterruptedAgents(this.store);
    // The reader shares the map itself and so sees runs come and go. The config is passed as a
    // function because the cloud state can change later.
    this.reader = new AgentReader(this.store, this.liveAgents, () => host.getCloudState().agentsConfig);
    this.summaries = new SummaryList(this.store, this.reader);
    this.controlCenterContext = new ControlCenterContext(host.screenContext);
  }

  get isEnabled(): boolean {
    const { featureFlags, agentsConfig } = this.host.getCloudState();
    return featureFlags.backgroundAgents && agentsConfig.enabled;
  }

  /** Sparks are on and have a brain to think with. */
  get canSpawn(): boolean {
    // The switch is read first, so no brain is built while sparks are off.
    return this.isEnabled && this.host.buildAgentBrain() !== null;
  }

  /**
   * The summaries come from the cache and can be behind the store until the next stateChange,
   * which is the signal to read again.
   */
  getState(): AgentsState {
    const brain = this.host.buildAgentBrain();
    // Without a brain this gives 'local-only', which the returned state replaces with 'none'.
    const support = brain && canBrowse(brain.brainId) ? 'full' : 'local-only';
    return {
      isEnabled: this.isEnabled,
      summaries: this.summaries.cachedSummaries,
      settings: this.getSettings(),
      brainSupport: brain ? support : 'none',
    };
  }

  getSettings(): AgentSettings {
    // Settings written by an older version may lack keys.
    return withSettingsChanges(defaultAgentSettings, getSetting('agentSettings'));
  }

  /**
   * A key that is left out keeps its value. Null for the time limit is a value of its own: it
   * hands the choice to the cloud's default.
   */
  setSettings(changes: AgentSettingsChanges): void {
    setSetting('agentSettings', withSettingsChanges(this.getSettings(), changes));
    this.scheduleStateChange();
  }

  /** The orb is opening the control center. */
  prepareControlCenterContext(): void {
    if (this.isEnabled) this.controlCenterContext.prepare();
  }

  async spawnFromControlCenter(
    task: string,
    useScreenContext: boolean,
    placeId: string | null,
  ): Promise<string | null> {
    // Sparks may be switched off or Pavu shut down during this wait, which is why the checks in
    // spawn come after it.
    const capturedContext = useScreenContext ? await this.controlCenterContext.read() : null;
    return this.spawn({ task, useScreenContext, capturedContext, placeId });
  }

  /** The new spark's id. Null when sparks are off, the task is blank or there is no brain. */
  spawn(options: AgentSpawnOptions): string | null {
    const brain = this.host.buildAgentBrain();
    // All refusals come before the first write, so a refused spark leaves no record behind.
    if (this.isShutDown || !this.isEnabled || !options.task.trim() || !brain) return null;
    const record = newAgentRecord(options, {
      brainKind: brain.brainId,
      permissionDefaults: this.getSettings().permissionDefaults,
      maxRuntimeMinutes: this.maxRuntimeMinutes,
    });
    const { id, role, title, task, brainKind } = record;
    this.store.createAgent(record);
    this.store.appendTimelineItem(id, newTimelineItem({ kind: 'task', text: task }));
    console.log(`✨ Spark ${id} sent: ${role ?? '(no role yet)'} on "${redactSecrets(title)}" (${brainKind})`);
    this.onAgentChanged(id);

    // Not awaited: the caller gets the id at once, and the spark stays queued while its context is
    // gathered. A failure is turned into an ending inside.
    void this.prepareAndStart(record, options);
    this.emit('spawned', id);
    analytics.trackSparkSpawned({
      brain_kind: brainKind,
      use_screen_context: options.useScreenContext,
      has_role: role !== null,
    });
    return id;
  }

  /** Whether a run started. It gets the whole time limit and all its steps anew. */
  resume(agentId: string, words: ResumeWords = {}): boolean {
    const record = this.store.getAgent(agentId);
    // A spark with a live run is refused, because a second run would work on the same stored
    // conversation.
    if (this.isShutDown || this.liveAgents.has(agentId) || !record || !this.host.buildAgentBrain()) return false;
    const start = prepareResumedRun(this.store, record, words, {
      maxRuntimeMinutes: this.maxRuntimeMinutes,
      places: this.host.getPlacesManager()?.places ?? [],
    });
    // Null means that the spark cannot go on, for instance because its saved conversation is
    // empty.
    if (start) this.startRun(start);
    return start !== null;
  }

  /** Answers the spark's question, steers it, or resumes it with a follow-up. False when the message was dropped. */
  sendMessage(agentId: string, message: string): boolean {
    // Trimmed before it is cut, so blanks at the start do not use up the limit. A longer message
    // is shortened, not refused.
    const text = cutTo(message.trim(), maximumMessageLength);
    if (!text) return false;
    const run = this.liveAgents.get(agentId);
    if (run) return run.sendUserMessage(text);
    const record = this.store.getAgent(agentId);
    // True for a spark that was waiting when Pavu restarted: its question is stored, but no run is
    // there to take the answer. Otherwise the text goes in as a new message from the user.
    const isAsking = record?.status === 'needs_you' && record.pendingQuestion !== null;
    return this.resume(agentId, isAsking ? { answer: text } : { userText: text });
  }

  stop(agentId: string, reason: AgentStopReason = 'user'): void {
    const run = this.liveAgents.get(agentId);
    const status = this.store.getAgent(agentId)?.status;
    // A live run handles its own stop. Without one, only a waiting or queued spark is changed
    // here, so stopping a finished spark does nothing.
    if (run) {
      run.stop(reason);
    } else if (status === 'needs_you' || status === 'queued') {
      this.update(agentId, {
        status: 'stopped',
        statusDetail: stoppedByUserDetail,
        pendingQuestion: null,
        currentStep: null,
      });
    }
  }

  /** How many were stopped. */
  stopAll(): number {
    // Refreshed and not taken from the cache, so a spark made within the last throttle period is
    // stopped too.
    const listed = this.summaries.refreshSummaries().filter(({ status }) => liveAgentStatuses.includes(status));
    // A spark can be both listed and live; the set stops and counts it once.
    const agentIds = new Set([...listed.map(({ id }) => id), ...this.liveAgents.keys()]);
    for (const agentId of agentIds) this.stop(agentId, 'stop-all');
    return agentIds.size;
  }

  /** The account has changed, perhaps with no sign-out between, or while Pavu was closed. */
  followUser(): void {
    this.controlCenterContext.forget();
    // Finished sparks of the other user stay as they are, because stop leaves them alone.
    for (const record of this.store.listAgents()) if (isLeftByAnotherUser(record)) this.stop(record.id, 'stop-all');
  }

  delete(agentId: string): void {
    // The run is stopped and forgotten before the record goes. If it settles later, onAgentSettled
    // finds no record and returns.
    this.liveAgents.get(agentId)?.stop('deleted');
    this.liveAgents.delete(agentId);
    this.store.deleteAgent(agentId);
    this.reader.forgetUnits(agentId);
    // Drops a change that is still waiting, which would otherwise be announced after the removal.
    this.changeTimers.cancel(agentId);
    console.log(`🗑️ Spark ${agentId} deleted (its workspace folder stays)`);
    this.emit('agentEvent', { type: 'removed', agentId });
    this.scheduleStateChange(agentId);
  }

  setPermissions(agentId: string, permissions: AgentPermissions): void {
    const run = this.liveAgents.get(agentId);
    if (run) run.updatePermissions(permissions);
    else this.update(agentId, { permissions });
  }

  /** A result that the user has looked at need not be told aloud any more. */
  markSeen(agentId: string): void {
    const record = this.store.getAgent(agentId);
    if (!record?.hasUnseenUpdate) return;
    // An earlier time is kept. For a spark that is not done, null stays null, so looking at its
    // question does not count as hearing its later result.
    const heardAt = record.heardAt ?? (record.status === 'done' ? Date.now() : null);
    this.store.updateAgent(agentId, { hasUnseenUpdate: false, heardAt });
    this.scheduleStateChange(agentId);
  }

  markHeard(agentIds: readonly string[]): void {
    const heardAt = Date.now();
    for (const agentId of agentIds) {
      // An unknown id gives undefined, which is not null, so deleted sparks are skipped along with
      // those already heard.
      if (this.store.getAgent(agentId)?.heardAt === null) this.store.updateAgent(agentId, { heardAt });
    }
  }

  /** No run settles: the next start finds which sparks were at work, and which still wait for an answer. */
  shutdown(): void {
    // Set before the runs are stopped, so that a settlement on their way out is ignored and the
    // state timer does not start again.
    this.isShutDown = true;
    this.changeTimers.stop();
    this.stateChangeTimer.stop();
    this.configRefreshTimer.stop();
    for (const run of this.liveAgents.values()) run.stop('shutdown');
  }

  private get maxRuntimeMinutes(): number {
    return this.getSettings().maxRuntimeMinutes ?? this.host.getCloudState().agentsConfig.defaultMaxRuntimeMinutes;
  }

  private async prepareAndStart(record: AgentRecord, options: AgentSpawnOptions): Promise<void> {
    try {
      const start = await prepareFirstRun(this.store, this.host, record, options);
      // The spark may be stopped, or Pavu shut down, during the preparation. A null start or the
      // flag then keeps the run from beginning.
      if (start && !this.isShutDown) this.startRun(start);
    } catch (error) {
      // No run exists yet that could settle this failure, so the ending is written here and marked
      // as unseen.
      const { status, detail } = endingOnFailure(record.id, error);
      this.update(record.id, { status, statusDetail: detail, currentStep: null, hasUnseenUpdate: true });
    }
  }

  private startRun(start: RunStart): void {
    const { id } = start.record;
    // Saved before the run begins, so that a restart right afterwards finds a conversation to
    // resume from.
    this.store.saveConversation(id, start.conversation);
    const run = new BackgroundAgent(this.runHost(), start);
    this.liveAgents.set(id, run);
    run
      .run()
      .catch((error) => console.error(`⚠️ Spark ${id} could not be settled:`, errorMessage(error)))
      .finally(() => {
        // onAgentSettled may have removed this run already, and a resume may have put a newer one
        // under the same id. Without the comparison, the end of the old run would drop the new one
        // from the map.
        if (this.liveAgents.get(id) === run) this.liveAgents.delete(id);
      });
  }

  private runHost(): BackgroundAgentHost {
    const { host } = this;
    return {
      store: this.store,
      onAgentChanged: (agentId) => this.onAgentChanged(agentId),
      onAgentSettled: (agentId, settlement) => this.onAgentSettled(agentId, settlement),
      // Sent at once and not merged like the changes, because each piece holds text that no later
      // event repeats.
      onTextDelta: (agentId, text) => this.emit('agentEvent', { type: 'textDelta', agentId, text }),
      // More usage makes the units worked out earlier out of date.
      onUsageRecorded: (agentId) => this.reader.forgetUnits(agentId),
      // This getter and those below ask the host at each call, so a run under way is not tied to
      // what the host returned when it started.
      buildModelClient: () => host.buildAgentBrain(),
      getMemoryStore: () => host.getMemoryStore(),
      getServerToolLimits: () => host.getCloudState().agentsConfig,
      getPlacesManager: () => host.getPlacesManager(),
    };
  }

  private onAgentSettled(agentId: string, settlement: AgentSettlement): void {
    const record = this.store.getAgent(agentId);
    if (!record || this.isShutDown) return;
    // A run that waits for an answer stays in the map, where sendMessage finds it. After another
    // ending it is removed at once, without waiting for its promise, so the spark can be resumed
    // straight away.
    if (settlement.status !== 'needs_you') {
      this.liveAgents.delete(agentId);
      if (record.brainKind === 'cloud') {
        this.configRefreshTimer.start(configRefreshDelayMs, () => void remoteConfigService.refresh());
      }
    }
    tellUser(this.host, this.getSettings(), record, settlement);
  }

  private update(agentId: string, changes: AgentChanges): void {
    this.store.updateAgent(agentId, changes);
    this.onAgentChanged(agentId);
  }

  private onAgentChanged(agentId: string): void {
    this.changeTimers.schedule(agentId, () => this.emit('agentEvent', { type: 'changed', agentId }));
    this.scheduleStateChange(agentId);
  }

  private scheduleStateChange(changedAgentId?: string): void {
    // Noted before the early return, so that a rebuild already due takes this spark in.
    if (changedAgentId) this.summaries.noteChange(changedAgentId);
    // Later changes do not push the rebuild back: changes at 0, 50 and 100 ms share the one at 120
    // ms, and a change at 130 ms starts the next wait. A spark that never rests is therefore still
    // reported.
    if (this.isShutDown || this.stateChangeTimer.isRunning) return;
    this.stateChangeTimer.start(changeBroadcastThrottleMs, () => {
      // Must come before the event, since listeners read the cached summaries through getState.
      this.summaries.refreshSummaries();
      this.emit('stateChange');
    });
  }
}
