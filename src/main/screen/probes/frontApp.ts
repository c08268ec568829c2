/*
 * Asks the current desktop's probes about the app in front, its window and its focused element,
 * with null for every question that gets no answer.
 */
import type { GlobalRect } from '@common/geometry/spaces';
import { desktop } from '@platform/desktop';
import { systemSettingsWindow } from '../macos/macProbes';
import type { FocusedElement } from './probeRecords';
import { probe } from './screenProbes';
import { withoutSecrets } from './secretFields';

export function getFrontmostAppName(): Promise<string | null> {
  return probe((probes) => probes.frontAppName());
}

/** The front app's first sizeable window. Windows does not tell. */
export function findFrontmostWindow(): Promise<GlobalRect | null> {
  return probe((probes) => probes.frontWindow());
}

export async function findSystemSettingsWindow(): Promise<GlobalRect | null> {
  return desktop().os === 'darwin' ? probe(systemSettingsWindow) : null;
}

/**
 * The element goes through `withoutSecrets` before it leaves, so a field labelled "API key" comes
 * back secure and without its value, even if the probe called it plain.
 */
export async function readFocusedElement(): Promise<FocusedElement | null> {
  const element = await probe((probes) => probes.focusedElement());
  return element && withoutSecrets(element);
}
