import type { BrainId } from '@common/brain/brainState';
import type { AgentPermissions } from '@common/sparks/agentSettings';
import { cutTo } from '@common/text';
import type { ScreenCapture } from '@main/screen/capture/screenCapture';
import { normalizeSparkRole } from '../naming/sparkRole';
import { titleForTask } from '../naming/titleForTask';
import type { RunStart } from '../run/backgroundAgent';
import { type AgentRecord, newAgentId } from '../store/agentRecord';
import type { AgentStore } from '../store/agentStore';
import { chooseWorkspacePath } from '../workspace/workspacePaths';
import type { AgentManagerHost } from './agentManagerHost';
import { buildFirstMessageContent, recallForTask } from './firstMessage';
import { signedInUserId } from './ownership';
import { type CapturedScreenContext, withoutContext } from './screenContextSource';

export const maximumTaskLength = 8000;
const maximumTitleLength = 80;

export interface AgentSpawnOptions {
  task: string;
  /** Made from the task when it is absent or blank. */
  title?: string;
  role?: string;
  useScreenContext: boolean;
  /** Taken beforehand, in the place of a new capture. */
  capturedContext?: CapturedScreenContext | null;
  /** The screenshots of the spoken turn that sends the spark. */
  existingCaptures?: readonly ScreenCapture[];
  /** Laid over the user's defaults. */
  permissions?: Partial<AgentPermissions>;
  onlyReadsPlaces?: boolean;
  placeId?: string | null;
}

interface SparkDefaults {
  brainKind: BrainId;
  permissionDefaults: AgentPermissions;
  maxRuntimeMinutes: number;
}

/** A queued spark, with its workspace folder reserved. */
export function newAgentRecord(options: AgentSpawnOptions, defaults: SparkDefaults): AgentRecord {
  const task = cutTo(options.task.trim(), maximumTaskLength);
  const title = cutTo(options.title?.trim() || titleForTask(task), maximumTitleLength);
  const createdAt = Date.now();
  return {
    id: newAgentId(),
    role: normalizeSparkRole(options.role),
    title,
    task,
    status: 'queued',
    statusDetail: null,
    currentStep: options.useScreenContext ? 'Looking at your screen' : null,
    createdAt,
    updatedAt: createdAt,
    finishedAt: null,
    workingMs: 0,
    workspacePath: chooseWorkspacePath(title, createdAt),
    permissions: { ...defaults.permissionDefaults, ...options.permissions },
    onlyReadsPlaces: options.onlyReadsPlaces ?? false,
    context: null,
    brainKind: defaults.brainKind,
    maxRuntimeMinutes: defaults.maxRuntimeMinutes,
    pendingQuestion: null,
    hasUnseenUpdate: false,
    heardAt: null,
    placeId: options.placeId ?? null,
    ownerId: signedInUserId(),
  };
}

/** Gathers what a new spark starts with. Null when it was deleted or stopped meanwhile, even if it was resumed since. */
export async function prepareFirstRun(
  store: AgentStore,
  host: AgentManagerHost,
  { id, task, permissions }: AgentRecord,
  options: AgentSpawnOptions,
): Promise<RunStart | null> {
  const [captured, memoryContext] = await Promise.all([
    screenContextFor(host, options),
    permissions.memoryRead ? recallForTask(host.getMemoryStore(), task) : '',
  ]);
  store.updateAgent(id, { context: captured?.context ?? null, currentStep: null });

  const record = store.getAgent(id);
  if (record?.status !== 'queued') return null;
  const content = buildFirstMessageContent(record, {
    screenshot: captured?.screenshot ?? null,
    memoryContext: record.permissions.memoryRead ? memoryContext : '',
    places: host.getPlacesManager()?.places ?? [],
  });
  return { record, conversation: [{ role: 'user', content }] };
}

async function screenContextFor(
  { screenContext }: AgentManagerHost,
  { capturedContext, useScreenContext, existingCaptures }: AgentSpawnOptions,
): Promise<CapturedScreenContext | null> {
  if (capturedContext) return capturedContext;
  if (!useScreenContext) return null;
  return screenContext.captureAgentScreenContext({ existingCaptures, includeBrowserTab: true }).catch(withoutContext);
}
