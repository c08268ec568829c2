/**
 * Models an app update as a union told apart by `phase`: only downloading and ready carry a
 * version, only finished checks `checkedAt`.
 */
export type UpdateStatus =
  | { phase: 'idle' | 'checking'; availableVersion: null }
  | { phase: 'downloading'; availableVersion: string; progressPercent: number }
  | { phase: 'ready'; availableVersion: string }
  | { phase: 'up-to-date'; availableVersion: null; checkedAt: number }
  | { phase: 'error'; availableVersion: null; checkedAt: number; error: string };

export const idleUpdateStatus: UpdateStatus = { phase: 'idle', availableVersion: null };
