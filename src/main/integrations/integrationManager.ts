/*
 * Keeps which apps are offered, their connected accounts and their tools, and emits a freshly
 * computed state after changes. Setting the offered apps starts a reload, which reads the
 * connections, then the tools, and puts both in place together. A connect or a removal changes the
 * cloud first and then brings this copy into line. Connects and reloads each carry an abort
 * controller, and whoever was aborted must leave the shared fields alone, since they may already
 * belong to a successor.
 */
import { EventEmitter } from 'node:events';
import { errorMessage } from '@common/errors';
import { type IntegrationId, integrationIds, integrationName } from '@common/integrations/integrationCatalog';
import type {
  IntegrationAccount,
  IntegrationAccountRole,
  IntegrationStatus,
  IntegrationsState,
} from '@common/integrations/integrationsState';
import { recordOf } from '@common/records';
import { CloudApiError, placeErrorText } from '@main/shell/cloud/cloudErrors';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { connectInBrowser } from './connectInBrowser';
import {
  type Connections,
  executeTool,
  fetchConnections,
  fetchTools,
  type IntegrationTool,
  removeConnection,
} from './integrationsApi';

/** This computer's view of the apps connected to the user's account. Only the accounts' roles are kept here. */
class IntegrationManager extends EventEmitter<{ change: [IntegrationsState] }> {
  private availableIds = new Set<IntegrationId>();
  /**
   * An app counts as connected for `isUsable` by having an entry here, so `forgetAccounts` deletes
   * the entry with its last account instead of leaving an empty list.
   */
  private connections: Connections = new Map();
  private tools: IntegrationTool[] = [];
  /**
   * The last problem of each app. It stays until the next connect, a successful disconnect or a
   * reset.
   */
  private readonly errors = new Map<IntegrationId, string>();
  /**
   * One slot for all apps: connecting Slack ends a Gmail connect that is still waiting.
   */
  private connecting: { integrationId: IntegrationId; controller: AbortController } | null = null;
  private reloading: { finished: Promise<void>; controller: AbortController } | null = null;

  get state(): IntegrationsState {
    return { statuses: recordOf(integrationIds, (id) => this.statusOf(id)) };
  }

  /** Both offered and connected. */
  get usableIntegrationIds(): IntegrationId[] {
    return integrationIds.filter((id) => this.isUsable(id));
  }

  get usableTools(): IntegrationTool[] {
    return this.tools.filter(({ integrationId }) => this.isUsable(integrationId));
  }

  accountsOf(integrationId: IntegrationId): IntegrationAccount[] {
    // Roles are joined in on each read, so a changed role shows at once without a reload.
    const roles = getSetting('integrationAccountRoles');
    return (this.connections.get(integrationId) ?? []).map((account) => ({
      ...account,
      role: roles[account.id] ?? null,
    }));
  }

  setAvailableIntegrations(ids: readonly IntegrationId[]): void {
    this.availableIds = new Set(ids);
    // The reload isn't awaited, so the change emitted below still carries the connections known so
    // far; the reload emits again once it has new ones. An empty list has nothing to load and
    // drops everything at once.
    if (ids.length > 0) void this.refresh();
    else this.forgetConnections();
    this.emitChange();
  }

  /** At sign-out. The cloud keeps the connections. */
  reset(): void {
    this.abandonConnect();
    // Cleared before the next line, which emits the change, so listeners don't get the old errors
    // once more.
    this.errors.clear();
    this.setAvailableIntegrations([]);
  }

  setAccountRole(accountId: string, role: IntegrationAccountRole | null): void {
    // The account's old entry is left out first, so a null role removes it entirely and no empty
    // entry stays in the settings.
    const { [accountId]: _previous, ...others } = getSetting('integrationAccountRoles');
    setSetting('integrationAccountRoles', role ? { ...others, [accountId]: role } : others);
    this.emitChange();
  }

  /** Never fails: what was known stays. Concurrent callers share one reload. */
  refresh(): Promise<void> {
    return this.reloading?.finished ?? this.reloadAfresh();
  }

  /** Also adds a further account. A connect that is under way is abandoned. */
  async connect(integrationId: IntegrationId): Promise<void> {
    if (!this.availableIds.has(integrationId)) return;
    const controller = new AbortController();
    // The older connect is aborted before the slot is filled again; the other way round this would
    // abort the new one.
    this.abandonConnect();
    this.connecting = { integrationId, controller };
    this.errors.delete(integrationId);
    this.emitChange();

    try {
      await connectInBrowser(integrationId, controller.signal);
      // A reload begun before the sign-in could lack the new account, so a shared one won't do. A
      // reload that fails is only logged and doesn't turn the connect into a failure.
      await this.reloadAfresh();
      console.log(`🔌 Connected ${integrationName(integrationId)}`);
    } catch (error) {
      // Whoever aborted has already changed the slot and emits the state. An error set here would
      // show a cancel as a problem.
      if (controller.signal.aborted) return;
      console.warn(`⚠️ Could not connect ${integrationName(integrationId)}:`, errorMessage(error));
      this.errors.set(integrationId, placeErrorText(error));
    }
    // An abort can also come during the reload above, without an error. The slot may then hold a
    // newer connect, which must not be cleared.
    if (!controller.signal.aborted) this.connecting = null;
    this.emitChange();
  }

  cancelConnect(): void {
    this.abandonConnect();
    this.emitChange();
  }

  /** One account, or without one the whole app. */
  async disconnect(integrationId: IntegrationId, accountId?: string): Promise<void> {
    try {
      await removeConnection(integrationId, accountId);
      // Comes after the cloud's removal, so a refused one leaves the account, its role and its
      // tools in place.
      this.forgetAccounts(integrationId, accountId);
      this.errors.delete(integrationId);
      console.log(`🔌 Disconnected ${integrationName(integrationId)}${accountId ? ' (one account)' : ''}`);
    } catch (error) {
      // Gone meanwhile, as at a sign-out: the problem would be shown to whoever signs in next.
      if (!this.connections.has(integrationId)) return;
      this.errors.set(integrationId, `Couldn't disconnect: ${placeErrorText(error)}`);
    }
    this.emitChange();
  }

  async execute(
    tool: IntegrationTool,
    toolArguments: object,
    signal?: AbortSignal,
    accountId?: string,
  ): Promise<{ isSuccessful: boolean; text: string; isOutcomeUnknown?: boolean }> {
    try {
      const request = { tool: tool.slug, arguments: toolArguments, account: accountId };
      const { successful, data, error } = await executeTool(request, signal);
      // An empty error text also falls back to the tool's name, so the result is never blank.
      if (!successful) return { isSuccessful: false, text: error || `${tool.name} failed.` };
      // Text is passed on without JSON quotes, other data is serialised, and missing data becomes
      // "{}".
      return { isSuccessful: true, text: typeof data === 'string' ? data : JSON.stringify(data ?? {}) };
    } catch (error) {
      // A status below 500 means the cloud turned the call down. After a 503, a lost connection or
      // an abort the tool may have run all the same, so the outcome counts as unknown: 404 gives
      // false, 503 gives true.
      const wasRefused = error instanceof CloudApiError && error.status < 500;
      return { isSuccessful: false, text: placeErrorText(error), isOutcomeUnknown: !wasRefused };
    }
  }

  /** Replaces a reload under way, whose answer may be older than a change just made. */
  private reloadAfresh(): Promise<void> {
    const controller = new AbortController();
    this.abandonReload();
    // `reload` runs up to its first await before this assignment, so the null it sets at its end
    // can't come too early and be overwritten.
    this.reloading = { finished: this.reload(controller.signal), controller };
    return this.reloading.finished;
  }

  private async reload(signal: AbortSignal): Promise<void> {
    try {
      const connections = await fetchConnections(signal);
      // Without a connected app no tool would be usable, so the second request is spared.
      const tools = connections.size > 0 ? await fetchTools(signal) : [];
      // Catches an abort that came after the last answer. No await follows before the fields are
      // set, so an outdated answer can't slip in.
      signal.throwIfAborted();
      this.connections = connections;
      this.tools = tools;
      this.emitChange();
    } catch (error) {
      // Returns before the slot is cleared, because after an abort it is either empty or holds the
      // newer reload.
      if (signal.aborted) return;
      console.warn('⚠️ Could not load integrations:', errorMessage(error));
    }
    this.reloading = null;
  }

  private forgetAccounts(integrationId: IntegrationId, accountId?: string): void {
    const accounts = this.connections.get(integrationId) ?? [];
    // Without an account id nothing is kept. With accounts a and b, removing a keeps b, and the
    // app stays connected.
    const kept = accounts.filter(({ id }) => accountId !== undefined && id !== accountId);
    if (kept.length > 0) this.connections.set(integrationId, kept);
    else this.connections.delete(integrationId);
    // Tools belong to the app and not to an account, so they go only when its last account does.
    this.tools = this.tools.filter((tool) => this.connections.has(tool.integrationId));
    if (accountId !== undefined) this.setAccountRole(accountId, null);
    // A reload under way may have read the connections before the removal and would bring the
    // account back, so it is started over. With none running, the local change is enough.
    if (this.reloading) void this.reloadAfresh();
  }

  private forgetConnections(): void {
    this.abandonReload();
    this.connections = new Map();
    this.tools = [];
  }

  private abandonConnect(): void {
    this.connecting?.controller.abort();
    this.connecting = null;
  }

  private abandonReload(): void {
    this.reloading?.controller.abort();
    this.reloading = null;
  }

  /**
   * Both halves are needed: a connected app may not be on offer, and an offered one may not be
   * connected.
   */
  private isUsable(id: IntegrationId): boolean {
    return this.availableIds.has(id) && this.connections.has(id);
  }

  private statusOf(id: IntegrationId): IntegrationStatus {
    const accounts = this.accountsOf(id);
    return {
      id,
      isAvailable: this.availableIds.has(id),
      isConnected: accounts.length > 0,
      isConnecting: this.connecting?.integrationId === id,
      accountLabel: accounts[0]?.label ?? null,
      accounts,
      error: this.errors.get(id) ?? null,
    };
  }

  private emitChange(): void {
    this.emit('change', this.state);
  }
}

export const integrationManager = new IntegrationManager();
