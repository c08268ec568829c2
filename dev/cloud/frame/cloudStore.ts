import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { writeFileAtomically } from '@main/shell/atomicFile';
import { ownerOnly } from '@main/shell/userData';

/** "personal" is the one that somebody uses daily with their own key; "demo" has everything on and sample data. */
export type CloudWay = 'personal' | 'demo';

/** One kind of state that the cloud holds for each user. Its group exports it, and tests reach it with `stateOf`. */
export interface UserState<State extends object> {
  name: string;
  /** `userFolder` is for state that keeps files of its own; it is `null` when the cloud has no folder. */
  initial(way: CloudWay, userFolder: string | null): State;
  /** Outlives the run when the cloud has a folder; it must then be plain JSON. */
  isKeptOnDisk?: boolean;
}

interface KeptFile {
  state: object;
  savedText: string;
}

export class CloudStore {
  private readonly states = new Map<string, object>();
  private readonly files = new Map<string, KeptFile>();

  constructor(
    private readonly way: CloudWay,
    private readonly folder?: string,
  ) {}

  /** The live record, to be changed in place. */
  of<State extends object>(kind: UserState<State>, userId: string): State {
    const key = join(userId, kind.name);
    const state = this.states.get(key) ?? this.open(kind, userId);
    this.states.set(key, state);
    // A name belongs to one kind, so what is held under it has that kind's type.
    return state as State;
  }

  /** Runs after every request; work that changes state later than its request calls it itself. */
  save(): void {
    for (const [path, file] of this.files) {
      const text = JSON.stringify(file.state);
      if (text === file.savedText) continue;
      writeFileAtomically(path, text, ownerOnly);
      file.savedText = text;
    }
  }

  private open(kind: UserState<object>, userId: string): object {
    const userFolder = this.folder ? join(this.folder, userId) : null;
    if (!userFolder || !kind.isKeptOnDisk) return kind.initial(this.way, userFolder);
    const path = join(userFolder, `${kind.name}.json`);
    // A damaged file fails the request: starting afresh would write over what can still be rescued.
    const state: object = existsSync(path)
      ? JSON.parse(readFileSync(path, 'utf8'))
      : kind.initial(this.way, userFolder);
    this.files.set(path, { state, savedText: JSON.stringify(state) });
    return state;
  }
}
