/*
 * Connects a page's requests about sparks to the agent manager and the desktop. sparkActions
 * supplies a handler for each action type, and sparkCalls answers the calls that need a value
 * back, whose arguments it checks at run time. Opening, revealing, previewing and copying a file
 * all ask reader.isAgentPath first, and a path that it rejects goes no further.
 */
import type { SparksAction } from '@common/actions/sparksAction';
import { errorMessage } from '@common/errors';
import { nonBlankText } from '@common/fieldSchemas';
import type { Handlers } from '@common/handlers';
import type { AgentCopyResult, ArtifactPreview } from '@common/sparks/agentFiles';
import type { PageCalls } from '@main/shell/pageCalls';
import { desktop } from '@platform/desktop';
import type { AgentManager } from './agentManager';
import { copyIntoFolder } from './workspace/copyIntoFolder';
import { previewArtifact } from './workspace/previewArtifact';

const foreignFileMessage = 'That file isn’t part of this spark.';

export interface SparkRequestHost {
  readonly agentManager: AgentManager;
  putSettingsBoxAway(): void;
  /** The box closes when it loses the focus, which a dialog takes. */
  withSettingsBoxKeptOpen<Value>(work: () => Promise<Value>): Promise<Value>;
}

/**
 * The two morning brief actions are left out, so sparkActions has no handler for them.
 */
type AgentAction = Exclude<SparksAction, { type: 'setMorningBriefSettings' | 'startMorningBrief' }>;

export function sparkActions(host: SparkRequestHost): Handlers<AgentAction> {
  const { agentManager } = host;
  // Takes a way to open a path and returns the handler that uses it, so opening and revealing
  // share one check. A path that isn't the spark's is dropped without a message, and the settings
  // box stays where it is.
  const leaveFor = (open: (path: string) => void) => (file: { agentId: string; path: string }) => {
    if (!agentManager.reader.isAgentPath(file.agentId, file.path)) return;
    host.putSettingsBoxAway();
    open(file.path);
  };
  return {
    sendAgentMessage: ({ agentId, text }) => agentManager.sendMessage(agentId, text),
    stopAgent: ({ agentId }) => agentManager.stop(agentId),
    resumeAgent: ({ agentId }) => agentManager.resume(agentId),
    deleteAgent: ({ agentId }) => agentManager.delete(agentId),
    stopAllAgents: () => agentManager.stopAll(),
    setAgentPermissions: ({ agentId, permissions }) => agentManager.setPermissions(agentId, permissions),
    markAgentSeen: ({ agentId }) => agentManager.markSeen(agentId),
    setAgentSettings: ({ changes }) => agentManager.setSettings(changes),
    openAgentFile: leaveFor(openFile),
    revealAgentFile: leaveFor((path) => desktop().links.showInFileManager(path)),
  };
}

export function sparkCalls(
  host: SparkRequestHost,
): PageCalls<'spawnAgent' | 'getAgentDetail' | 'previewAgentFile' | 'copyAgentFiles'> {
  const { agentManager } = host;
  return {
    spawnAgent(_sender, sentTask, includeScreenContext, placeId) {
      // Parsing fails for blank text and for values that are no text. The data is then undefined,
      // and the page gets null in place of a new spark.
      const task = nonBlankText.safeParse(sentTask).data;
      if (!task) return null;
      const place = typeof placeId === 'string' && placeId ? placeId : null;
      // Only an explicit false leaves the screen context out; a missing value counts as true.
      return agentManager.spawnFromControlCenter(task, includeScreenContext !== false, place);
    },
    getAgentDetail: (_sender, agentId) => (typeof agentId === 'string' ? agentManager.reader.getDetail(agentId) : null),
    previewAgentFile: (_sender, agentId, path) => previewAgentFile(agentManager, agentId, path),
    copyAgentFiles: (_sender, agentId, path) => copyAgentFiles(host, agentId, path),
  };
}

/**
 * Nothing waits for the opening, so a rejection is caught here and goes to the log, not to the
 * page.
 */
function openFile(path: string): void {
  desktop()
    .links.openPath(path)
    .catch((error) => console.warn('⚠️ Could not open a spark file:', errorMessage(error)));
}

async function previewAgentFile({ reader }: AgentManager, agentId: unknown, path: unknown): Promise<ArtifactPreview> {
  // The type checks have to come before isAgentPath, which takes strings. All three failures give
  // the same reason, so the reply doesn't tell which one it was.
  if (typeof agentId !== 'string' || typeof path !== 'string' || !reader.isAgentPath(agentId, path)) {
    return { kind: 'unsupported', reason: foreignFileMessage };
  }
  // A failed preview becomes an 'unsupported' one with the error's text, so the page has a reason
  // to show and the call doesn't reject.
  return previewArtifact(path).catch((error) => ({ kind: 'unsupported', reason: errorMessage(error) }));
}

/** Without a path, the whole workspace is copied. */
async function copyAgentFiles(host: SparkRequestHost, agentId: unknown, path: unknown): Promise<AgentCopyResult> {
  if (typeof agentId !== 'string') return copyFailure('Unknown spark.');
  const { reader } = host.agentManager;
  const workspacePath = reader.getWorkspacePath(agentId);
  // A path that is no string counts as none and stands for the workspace. If there is no workspace
  // path either, the check below answers with a failure.
  const source = typeof path === 'string' ? path : workspacePath;
  // Checked before the dialog opens, so the user isn't asked for a folder when nothing can be
  // copied.
  if (!source || !reader.isAgentPath(agentId, source)) return copyFailure(foreignFileMessage);

  // Only the dialog runs inside this call; the copying starts once the box may close again.
  const folder = await host.withSettingsBoxKeptOpen(() =>
    desktop().dialogs.chooseFolder({
      title: source === workspacePath ? 'Copy workspace to…' : 'Copy file to…',
      buttonLabel: 'Copy here',
      defaultPath: desktop().app.folder('desktop'),
    }),
  );
  // Choosing no folder is not a failure, so it has its own status and no message.
  if (!folder) return { status: 'cancelled', destinationPath: null, message: null };
  // Covers the copying alone: its errors become a 'failed' result, while an error from the dialog
  // would reject the whole call.
  try {
    const destinationPath = await copyIntoFolder(source, folder);
    console.log(`📦 Copied spark files to ${destinationPath}`);
    return { status: 'copied', destinationPath, message: null };
  } catch (error) {
    return copyFailure(errorMessage(error));
  }
}

function copyFailure(message: string): AgentCopyResult {
  return { status: 'failed', destinationPath: null, message };
}
