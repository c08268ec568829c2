import type { HookMouseEvent, ScrollDirection } from '@platform/api/input';

export type ModifierName = 'cmd' | 'ctrl' | 'option' | 'shift';

interface ActionInApp {
  at: number;
  appName: string | null;
}

export interface ClickEvent extends ActionInApp {
  kind: 'click';
  button: HookMouseEvent['button'];
  clicks: number;
  modifiers: ModifierName[];
  /** Such as "Save (button)". */
  target: string | null;
  nearby: string[];
  captureIndex: number | null;
}

export interface TypedEvent extends ActionInApp {
  kind: 'typed';
  /** `null` when its field could not be told from a password field. */
  text: string | null;
  /** What the field read afterwards. */
  fieldValue: string | null;
  fieldLabel: string | null;
  isSecret: boolean;
}

export type DemonstrationEvent =
  | ClickEvent
  | TypedEvent
  | (ActionInApp & { kind: 'shortcut'; keys: string })
  | (ActionInApp & { kind: 'key'; key: string; count: number })
  | (ActionInApp & { kind: 'scroll'; direction: ScrollDirection })
  | { kind: 'app'; at: number; appName: string }
  | { kind: 'said'; at: number; text: string };

export interface DemonstrationCapture {
  label: string;
  jpeg: Buffer;
  width: number;
  height: number;
}

/** What the user did and said while Pavu watched. It is compiled or dropped, never stored. */
export interface Demonstration {
  startedAt: number;
  endedAt: number;
  /** What the user called the task. */
  titleHint: string | null;
  /** In order of time. */
  events: DemonstrationEvent[];
  captures: DemonstrationCapture[];
}

export function countEvents(events: readonly DemonstrationEvent[], kind: DemonstrationEvent['kind']): number {
  return events.filter((event) => event.kind === kind).length;
}
