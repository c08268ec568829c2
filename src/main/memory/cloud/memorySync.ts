import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { getSetting, setSetting } from '@main/shell/settingsStore';

/** The mark is set after the write that it is for, and has to lie before it. */
const resyncMarkLeadMs = secondMs;

/** Carries this computer's memory to the cloud: all of it once for each user, then whatever was written offline. */
export class MemorySync {
  private isUploading = false;
  /** For the writes that the running upload came too early for. */
  private markSinceUploadBegan: number | null = null;

  constructor(private readonly importFromLocal: (sinceMs: number) => Promise<number>) {}

  get isSyncingMemoryToCloud(): boolean {
    return this.isUploading;
  }

  hasUploadedFor(userId: string): boolean {
    return getSetting('cloudMemoryImportedUserIds').includes(userId);
  }

  noteOfflineWrite(): void {
    const mark = Date.now() - resyncMarkLeadMs;
    this.markSinceUploadBegan ??= mark;
    if (getSetting('cloudMemoryResyncSince') === null) setSetting('cloudMemoryResyncSince', mark);
  }

  /** Both copies are empty now, so nothing is left to go up. */
  noteEverythingDeleted(userId: string): void {
    markImported(userId);
    setSetting('cloudMemoryResyncSince', null);
  }

  /** Whether an upload ran and succeeded. */
  async uploadLocalMemoryOnce(userId: string): Promise<boolean> {
    if (this.hasUploadedFor(userId)) return false;
    return this.upload(0, '⚠️ Memory upload failed; will retry later:', (count) => {
      markImported(userId);
      console.log(`☁️ Uploaded this Mac's memory to Pavu Cloud (${count} items)`);
    });
  }

  /** Whether an upload ran and succeeded. */
  async resyncOfflineMemoryIfNeeded(): Promise<boolean> {
    const sinceMs = getSetting('cloudMemoryResyncSince');
    if (sinceMs === null) return false;
    return this.upload(sinceMs, '⚠️ Offline memory resync failed; will retry later:', (count) => {
      console.log(`☁️ Uploaded memory saved while offline (${count} items)`);
    });
  }

  private async upload(sinceMs: number, failureLine: string, onUploaded: (count: number) => void): Promise<boolean> {
    if (this.isUploading) return false;
    this.isUploading = true;
    this.markSinceUploadBegan = null;
    try {
      const count = await this.importFromLocal(sinceMs);
      setSetting('cloudMemoryResyncSince', this.markSinceUploadBegan);
      onUploaded(count);
      return true;
    } catch (error) {
      console.warn(failureLine, errorMessage(error));
      return false;
    } finally {
      this.isUploading = false;
    }
  }
}

function markImported(userId: string): void {
  setSetting('cloudMemoryImportedUserIds', [...new Set([...getSetting('cloudMemoryImportedUserIds'), userId])]);
}
