import { errorMessage } from '@common/errors';
import { type ToolResult, toolError } from '@main/brain/tools/toolResult';
import type { ScreenToolHost } from '../toolkitHost';
import { Action } from './action';

/** Does the work, and answers what the brain is told about it. */
type ActionBody = (action: Action) => Promise<string>;

const screenLockedMessage = 'Not done: the screen is locked. Do not take any more actions; tell the user so, briefly.';

/** What surrounds every action on the computer: the record, the user's consent, and the overlays stepping aside. */
export class ActingFrame {
  private frontmostAppAtTurnStart: string | null = null;
  private hasRefusedFileManagerAction = false;

  constructor(private readonly host: ScreenToolHost) {}

  beginTurn(frontmostAppName: string | null): void {
    this.frontmostAppAtTurnStart = frontmostAppName;
    this.hasRefusedFileManagerAction = false;
  }

  /** Once a turn, a brain that is about to click its way through files is sent to the sparks instead. */
  fileManagerRefusal(): ToolResult | null {
    const app = this.frontmostAppAtTurnStart?.trim() ?? '';
    if (this.hasRefusedFileManagerAction || !isFileManager(app)) return null;
    this.hasRefusedFileManagerAction = true;
    return toolError(
      `Not done: ${app} is in front, and files and folders are a spark's work, not clicks. Start a spark ` +
        '(start_background_agent), or reply_to_spark if a spark just made or moved what this is about. If the user ' +
        'asked you to click or press keys right here, call again and it will go through.',
    );
  }

  /** The summary is what the consent card shows and what the turn's moment keeps. */
  runAction(summary: string, body: ActionBody): Promise<ToolResult> {
    const action = this.startAction();
    action.record(summary);
    return this.carryOut(action, summary, body);
  }

  /** With `carryOut`, for an action that must look at the screen before it knows what may be said about it. */
  startAction(): Action {
    return new Action(this.host, this.frontmostAppAtTurnStart);
  }

  async carryOut(action: Action, summary: string, body: ActionBody): Promise<ToolResult> {
    try {
      // No card comes up behind the lock screen, and a lock may come while one is up.
      if (!this.host.isScreenLocked()) await action.turn.authorize(summary);
      action.turn.throwIfStopped();
      if (this.host.isScreenLocked()) return toolError(screenLockedMessage);
      this.host.setActing(true);
      await this.host.prepareForSyntheticInput();
      action.turn.throwIfStopped();
      const text = await body(action);
      action.turn.throwIfStopped();
      return { text };
    } catch (error) {
      return toolError(errorMessage(error));
    }
  }
}

function isFileManager(appName: string): boolean {
  return /^(?:finder|(?:windows |file )?explorer)$/i.test(appName);
}
