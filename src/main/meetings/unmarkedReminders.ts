import { readFileSync } from 'node:fs';
import { errorMessage } from '@common/errors';
import { userDataPath, writePrivateJson } from '@main/shell/userData';
import { z } from 'zod';

const fileName = 'unmarked-reminders.json';
const maximumKept = 100;

/** The reminders that were delivered although the cloud may not know it, and so may list again after a restart. */
export class UnmarkedReminders {
  private keys: string[] | null = null;

  has(key: string): boolean {
    return this.known.includes(key);
  }

  add(key: string): void {
    this.keys = [...this.known, key].slice(-maximumKept);
    try {
      writePrivateJson(userDataPath(fileName), this.keys);
    } catch (error) {
      console.warn(`⚠️ Could not note a delivered reminder: ${errorMessage(error)}`);
    }
  }

  private get known(): string[] {
    this.keys ??= readKeys();
    return this.keys;
  }
}

function readKeys(): string[] {
  try {
    return z.array(z.string()).parse(JSON.parse(readFileSync(userDataPath(fileName), 'utf8')));
  } catch {
    // There is no file until a mark has gone unanswered; without it a reminder comes twice at worst.
    return [];
  }
}
