/*
 * Plays the operating system for the app: what the app asks for is appended to a record, and what
 * it gets back comes from conditions and queued dialog answers that can change while it runs.
 * Conditions are read at the moment of asking, so a change counts from the next question.
 * Notifications are drawn by the primary display's page, which must be open by then, and their
 * click handlers wait in the stage's action map.
 */
import { EventEmitter } from 'node:events';
import type { IdleState, Power, PowerEvents } from '../api/app';
import type { Dialogs, Links, MediaAccessStatus, Notifications, Permissions } from '../api/system';
import { ignoreClosedPage } from './displayPage';
import type { Stage } from './stage';

/** What the app has asked of the system so far, oldest first. */
export interface SystemRecord {
  links: string[];
  openedPaths: string[];
  revealedPaths: string[];
  dialogs: { title?: string; defaultPath: string }[];
  notifications: { title: string; body: string; isSilent: boolean }[];
}

export interface SystemConditions {
  idleState: IdleState;
  /**
   * This key and the next double as the kinds that `mediaAccessStatus` looks up, so renaming one
   * breaks that lookup.
   */
  microphone: MediaAccessStatus;
  screen: MediaAccessStatus;
  isAccessibilityTrusted: boolean;
  /** Links go on record without opening a tab. */
  areLinksHeldBack: boolean;
}

/** The services of an operating system, kept on record so that a test can see and answer them. */
export class SimulatedSystem {
  readonly record: SystemRecord = { links: [], openedPaths: [], revealedPaths: [], dialogs: [], notifications: [] };
  readonly conditions: SystemConditions = {
    idleState: 'active',
    microphone: 'granted',
    screen: 'granted',
    isAccessibilityTrusted: true,
    areLinksHeldBack: false,
  };
  /** Answers for the dialogs to come; one that finds none takes the path that it proposed. */
  readonly dialogAnswers: (string | null)[] = [];

  constructor(private readonly stage: Stage) {}

  readonly dialogs: Dialogs = {
    chooseSavePath: (options) => this.answerDialog(options),
    chooseFolder: (options) => this.answerDialog(options),
  };

  readonly links: Links = {
    openExternal: async (url) => {
      this.record.links.push(url);
      // Other schemes, such as a mailto link, end up on record only.
      if (/^https?:/.test(url)) this.openTab(url);
    },
    openPath: async (path) => {
      this.record.openedPaths.push(path);
      console.log(`📦 The browser desktop has no app to open ${path}`);
    },
    showInFileManager: (path) => {
      this.record.revealedPaths.push(path);
      console.log(`📦 The browser desktop has no file manager to show ${path}`);
    },
    appNameFor: () => 'Chromium',
  };

  readonly notifications: Notifications = {
    show: ({ onClick, ...notification }) => {
      // The id holds the index that the notification is about to get, so it must be made before
      // the push: the first is "notification 0".
      const actionId = `notification ${this.record.notifications.length}`;
      this.record.notifications.push(notification);
      this.stage.actions.set(actionId, onClick);
      const primary = this.stage.pageOf(this.stage.layout.primary());
      primary.tell('showNotification', { actionId, label: notification.title, body: notification.body });
    },
  };

  readonly power: Power = { events: new EventEmitter<PowerEvents>(), idleState: () => this.conditions.idleState };

  readonly permissions: Permissions = {
    isAccessibilityTrusted: () => this.conditions.isAccessibilityTrusted,
    mediaAccessStatus: (kind) => this.conditions[kind],
    askForMicrophone: async () => {
      // Asking settles only an undecided microphone; another status stays as it is and decides the
      // answer.
      if (this.conditions.microphone === 'not-determined') this.conditions.microphone = 'granted';
      return this.conditions.microphone === 'granted';
    },
  };

  clickNotification(title: string): void {
    // The newest of several with the same title is clicked. Without a match the index is -1, an id
    // that `show` never registers, and the error below follows.
    const index = this.record.notifications.findLastIndex((notification) => notification.title === title);
    const click = this.stage.actions.get(`notification ${index}`);
    if (!click) throw new Error(`No notification was titled "${title}".`);
    click();
  }

  private async answerDialog({ title, defaultPath }: SystemRecord['dialogs'][number]): Promise<string | null> {
    this.record.dialogs.push({ title, defaultPath });
    const answer = this.dialogAnswers.shift();
    // Null is an answer of its own and is handed on. With [null, '/a'] queued, three dialogs in a
    // row get null, '/a' and their own default path.
    return answer === undefined ? defaultPath : answer;
  }

  /** Only for a person: a test follows the links on record itself. */
  private openTab(url: string): void {
    if (this.stage.settings.isHeadless || this.conditions.areLinksHeldBack) return;
    this.stage.context
      .newPage()
      .then((page) => page.goto(url))
      .catch(ignoreClosedPage);
  }
}
