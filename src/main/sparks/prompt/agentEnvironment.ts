import type { AgentPermissions } from '@common/sparks/agentSettings';
import { desktop } from '@platform/desktop';

export interface AgentEnvironment {
  workspacePath: string;
  permissions: AgentPermissions;
  onlyReadsPlaces?: boolean;
  /** This run has the web tools. */
  isWebAvailable: boolean;
  maxRuntimeMinutes: number;
  /** An app with several accounts carries their list: "Gmail (2 accounts: …)". */
  connectedApps: readonly string[];
}

const computerNames = { win32: 'a windows pc', darwin: 'a mac', linux: 'a linux machine' };

const onlyReadsPlacesLine = "you can read the user's places but not change them, so file nothing there.";
const noAppsLine =
  'no apps are connected. if the task needs one (mail, calendar, chat), say that the user can connect it in the settings, under integrations.';
const accountsLine =
  'an app with several accounts takes an account in its tools: an address or a role. use the account that the task names or means (the work account for a work task). for a task about all mail or all calendars, go through each account in turn. when you are unsure, ask once with ask_user.';

/** The last section of the system text: where this spark is, and what it may do. */
export function describeAgentEnvironment(environment: AgentEnvironment): string {
  const { workspacePath, permissions, onlyReadsPlaces = false, connectedApps, maxRuntimeMinutes } = environment;
  const { timeZone, locale } = Intl.DateTimeFormat().resolvedOptions();
  const hasSeveralAccounts = connectedApps.some((name) => /\(\d+ accounts:/.test(name));
  return present([
    `your workspace: ${workspacePath}`,
    `the user's computer: ${computerNames[desktop().os]}, time zone ${timeZone}, locale ${locale}.`,
    `you may use: ${allowed(environment).join(', ') || 'nothing beyond thinking'}.`,
    `not allowed: ${forbidden(permissions).join(', ') || 'nothing'}. if the task needs one of these, say so with ask_user instead of working around it.`,
    onlyReadsPlaces && onlyReadsPlacesLine,
    permissions.integrations && connectedApps.length === 0 && noAppsLine,
    permissions.integrations && hasSeveralAccounts && accountsLine,
    `time limit: about ${maxRuntimeMinutes} minutes of work. pace yourself, and finish with what you have before then.`,
  ]).join('\n');
}

function allowed({ permissions, isWebAvailable, connectedApps }: AgentEnvironment): string[] {
  return present([
    isWebAvailable && 'web search and web fetch',
    permissions.workspaceFiles && 'workspace files',
    permissions.commands && 'sandboxed commands',
    permissions.memoryRead && "recalling pavu's memory of the user",
    permissions.memoryWrite && 'saving new facts to memory',
    permissions.integrations && connectedApps.length > 0 && `the connected apps (${connectedApps.join(', ')})`,
    permissions.outwardActions &&
      'outward actions such as sending, posting, deleting or buying (only when the user explicitly asked)',
  ]);
}

function forbidden(permissions: AgentPermissions): string[] {
  return present([
    !permissions.web && 'the web',
    !permissions.workspaceFiles && 'files',
    !permissions.commands && 'commands',
    !permissions.memoryWrite && 'saving to memory',
    !permissions.integrations && 'connected apps',
    !permissions.outwardActions && 'outward actions such as sending, posting, deleting or purchases',
  ]);
}

function present(texts: (string | false)[]): string[] {
  return texts.filter((text) => text !== false);
}
