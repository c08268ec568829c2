/*
 * Gathers what a morning brief needs, hands it to a spark with narrow permissions and records that
 * the day has had its brief. startMorningBrief does the work and returns either the agent's id or
 * a problem in words; startDailyBrief wraps that outcome as a tool result. The settings and the
 * date of the last brief are written both to the settings file and to the store, where the update
 * helper merges them into the morningBrief part.
 */
import { formatLocalISODate } from '@common/dates';
import { errorMessage } from '@common/errors';
import type { Task } from '@common/meetings/task';
import type { AgentPermissions } from '@common/sparks/agentSettings';
import {
  type BriefSourceId,
  briefSourcesAmong,
  type MorningBriefSettings,
  type MorningBriefState,
} from '@common/sparks/morningBrief';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import { integrationManager } from '@main/integrations/integrationManager';
import { listTasks } from '@main/meetings/tasksApi';
import { getSetting, setSetting } from '@main/shell/settingsStore';
import { buildMorningBriefTask } from '@main/sparks/brief/morningBriefTask';
import { sparksOffMessage } from '@main/sparks/voice/sparkPhrases';
import { areMeetingsAvailable } from '../availability';
import type { CompanionParts } from '../companionParts';

/** The briefer reads what strangers wrote, so it can reach nobody and run nothing. */
const briefPermissions: AgentPermissions = {
  integrations: true,
  workspaceFiles: true,
  memoryRead: true,
  outwardActions: false,
  web: false,
  commands: false,
  memoryWrite: false,
};

const noSourcesProblem = 'No apps to brief from: connect Slack, a calendar or mail in Settings → Integrations.';
const briefStartedResult =
  "The morning briefer is reading the user's apps now, and they will hear the brief when it's ready (about a minute). " +
  "If you already said something, end your turn. Otherwise say in one short line that you're pulling it together.";

/** Starts the spark that reads the user's apps for the day, and keeps the brief's settings. */
export class MorningBrief {
  constructor(private readonly parts: CompanionParts<'store' | 'agentManager' | 'placesManager'>) {}

  setMorningBriefSettings(changes: Partial<MorningBriefSettings>): void {
    // The changes may be partial, so they are laid over the current settings and the whole object
    // is saved.
    const settings = { ...this.parts.store.getState().morningBrief.settings, ...changes };
    setSetting('morningBrief', settings);
    this.update({ settings });
  }

  /** Either way it counts as the day's brief. */
  async startMorningBrief(reason: 'asked' | 'scheduled'): Promise<{ agentId: string } | { problem: string }> {
    const { agentManager } = this.parts;
    const sourceIds = briefSourcesAmong(integrationManager.usableIntegrationIds);
    // Both checks come before the task is written, so a brief that cannot start does not ask for
    // the task list.
    if (sourceIds.length === 0) return { problem: noSourcesProblem };
    if (!agentManager.isEnabled) return { problem: sparksOffMessage };

    const agentId = agentManager.spawn({
      role: 'Morning briefer',
      title: 'Your morning brief',
      task: await this.writeTask(sourceIds),
      useScreenContext: false,
      permissions: briefPermissions,
      onlyReadsPlaces: true,
    });
    // Returning here leaves the date and time untouched, so a failed start does not use up the
    // day's brief.
    if (!agentId) return { problem: "Couldn't start the brief (no brain available)." };

    // The local date and not the UTC one: shortly after midnight it is already the user's new day.
    const lastBriefDate = formatLocalISODate();
    setSetting('lastMorningBriefDate', lastBriefDate);
    // Must come after writeTask, which reads this setting as the time of the previous brief. Set
    // any earlier, the briefer would be told that the last brief was just now.
    setSetting('lastMorningBriefAt', Date.now());
    this.update({ lastBriefDate });
    console.log(`🌅 Morning brief started (${reason}) from ${sourceIds.join(', ')}`);
    return { agentId };
  }

  async startDailyBrief(): Promise<ToolResult> {
    const outcome = await this.startMorningBrief('asked');
    // The two outcomes are told apart by the presence of the problem key, so a successful one must
    // not carry it.
    return 'problem' in outcome ? toolError(outcome.problem) : { text: briefStartedResult };
  }

  private async writeTask(sourceIds: BriefSourceId[]): Promise<string> {
    const { agentManager, placesManager } = this.parts;
    return buildMorningBriefTask({
      sourceIds,
      tasks: await this.tasksForBrief(),
      lastBriefAt: getSetting('lastMorningBriefAt'),
      sparks: agentManager.reader.getSparkBriefings(),
      places: placesManager.places,
      accountsOf: (id) => integrationManager.accountsOf(id),
      now: Date.now(),
    });
  }

  private async tasksForBrief(): Promise<Task[]> {
    // Without meetings there is no request, and the brief is written with an empty task list.
    if (!areMeetingsAvailable(this.parts.store.getState())) return [];
    // Asks for open tasks up to today and leaves out those without a date. A failed request costs
    // the brief its tasks, not its start, since the catch turns it into an empty list.
    return listTasks({ to: formatLocalISODate(), status: 'open', includeUndated: false }).catch((error) => {
      console.warn(`⚠️ The morning brief goes without the task list: ${errorMessage(error)}`);
      return [];
    });
  }

  private update(changes: Partial<MorningBriefState>): void {
    const { store } = this.parts;
    // Reads the store afresh, so changing the settings keeps lastBriefDate and the other way
    // round.
    store.updateState({ morningBrief: { ...store.getState().morningBrief, ...changes } });
  }
}
