import { desktop } from '@platform/desktop';
import { macProbes } from '../macos/macProbes';
import { windowsProbes } from '../windows/windowsProbes';
import { inspectorProbes } from './inspectorProbes';
import type { ScreenProbes } from './probeRecords';

/** Null on a desktop where Pavu has no way to look closer than a screenshot. */
export function screenProbes(): ScreenProbes | null {
  const { inspector, os } = desktop();
  return inspector ? inspectorProbes(inspector) : { darwin: macProbes, win32: windowsProbes, linux: null }[os];
}

/** A time-out, a missing permission and unreadable output are everyday, and all mean the same: no answer. */
export async function probe<Answer>(ask: (probes: ScreenProbes) => Promise<Answer>): Promise<Answer | null> {
  const probes = screenProbes();
  return probes && ask(probes).catch(() => null);
}
