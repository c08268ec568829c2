/*
 * Takes over a session when it ends: stores it, puts it on the end card, has it summarized, adds
 * the tasks found to the user's list, and saves the result. Database work goes through
 * changeStore, which logs a failure instead of throwing and afterwards reloads the list. It emits
 * nothing itself, so the change event comes from showOnEndCard, called after it. Once closed, the
 * history is neither written nor reopened.
 */
import { EventEmitter } from 'node:events';
import { errorMessage } from '@common/errors';
import type { WhisperSession, WhisperSessionDetail } from '@common/whisper/whisperSession';
import type { ModelClient } from '@main/brain/modelClient';
import { accountService } from '@main/shell/cloud/accountService';
import { WhisperStore } from './whisperStore';
import { emptyWriteUp, summarize, type WriteUp } from './writeUp';

export interface SessionHistoryHost {
  modelClient(): ModelClient | null;
  addTask(title: string): Promise<unknown>;
}

/**
 * What becomes of a session once it has ended: it is stored, written up, and shown on the end card. When the database
 * fails, the card and the tasks still come.
 */
export class SessionHistory extends EventEmitter<{ change: []; ended: [WhisperSession] }> {
  private store: WhisperStore | null = null;
  private storedSessions: WhisperSession[] = [];
  private endCardSession: WhisperSession | null = null;
  /**
   * Serves two ends: it cancels summaries under way, and tells changeStore that the history is
   * closed.
   */
  private readonly closing = new AbortController();

  constructor(private readonly host: SessionHistoryHost) {
    super();
    // Runs before a session of this run can be added, so whatever is still 'summarizing' was left
    // by an earlier one. It also loads the first list.
    this.changeStore((store) => store.failUnfinishedWriteUps());
  }

  /** Newest first. */
  get sessions(): WhisperSession[] {
    return this.storedSessions;
  }

  get lastSession(): WhisperSession | null {
    return this.endCardSession;
  }

  add(session: WhisperSessionDetail, shouldKeepTranscript: boolean): void {
    // The row must exist before writeUp ends, as saving the write-up only updates it.
    this.changeStore((store) => store.insert(session, shouldKeepTranscript));
    const { replies: _replies, transcript: _transcript, ...summary } = session;
    this.showOnEndCard(summary);
    void this.writeUp(session);
  }

  getSession(sessionId: string): WhisperSessionDetail | null {
    return this.store?.get(sessionId) ?? null;
  }

  deleteSession(sessionId: string): void {
    this.changeStore((store) => store.delete(sessionId));
    // Called even when the card stays the same, because its event is what announces the shorter
    // list.
    this.showOnEndCard(this.endCardSession?.id === sessionId ? null : this.endCardSession);
  }

  dismissEndCard(): void {
    this.showOnEndCard(null);
  }

  /** A write-up that this cuts off is marked as failed at the next start. */
  close(): void {
    // Aborted first: changeStore would otherwise open a new store for a write-up that ends late.
    this.closing.abort();
    this.store?.close();
    this.store = null;
  }

  private async writeUp(session: WhisperSessionDetail): Promise<void> {
    const { signal } = this.closing;
    // Taken before the summary, during which the user may sign out or change.
    const isSameUser = accountService.noteUser();
    const writeUp = await summarize(session, this.host.modelClient(), signal).catch((error) => {
      if (!signal.aborted) console.warn('⚠️ Whisper summary failed:', errorMessage(error));
      return emptyWriteUp(session.title, 'failed');
    });
    for (const title of writeUp.tasks) {
      // The history is this computer's, but a task list belongs to an account.
      if (!isSameUser()) break;
      // A task that cannot be added is logged, and the next ones are still tried.
      await this.host.addTask(title).catch((error) => console.warn('⚠️ Whisper task not added:', errorMessage(error)));
    }
    if (!signal.aborted) this.saveWriteUp(session.id, writeUp);
  }

  private saveWriteUp(sessionId: string, writeUp: WriteUp): void {
    this.changeStore((store) => store.updateSummary(sessionId, writeUp));
    const shown = this.endCardSession;
    // The card may have been dismissed or show another session by now; it is then left as it is.
    this.showOnEndCard(shown?.id === sessionId ? { ...shown, ...writeUp } : shown);
    const stored = this.storedSessions.find(({ id }) => id === sessionId);
    // Emits the row as read back from the store. A session that is no longer in the list, or never
    // got there, emits nothing.
    if (stored) this.emit('ended', stored);
  }

  private showOnEndCard(session: WhisperSession | null): void {
    this.endCardSession = session;
    this.emit('change');
  }

  private changeStore(change: (store: WhisperStore) => void): void {
    if (this.closing.signal.aborted) return;
    try {
      // Opened at first use. If that fails the field stays null, and the next change tries again.
      this.store ??= new WhisperStore();
      change(this.store);
      this.storedSessions = this.store.list();
    } catch (error) {
      console.warn('⚠️ Whisper history could not be saved:', errorMessage(error));
    }
  }
}
