import type { AgentStepKind } from '@common/sparks/agentDetail';
import type { AgentPermissions } from '@common/sparks/agentSettings';
import type { ToolResult } from '@main/brain/tools/toolResult';
import type { MemoryStore } from '@main/memory/memoryStore';
import type { PlacesManager } from '@main/places/placesManager';
import type { z } from 'zod';

export interface AgentToolContext {
  workspacePath: string;
  permissions: AgentPermissions;
  onlyReadsPlaces: boolean;
  /** Null while memory is paused, or when the spark may neither recall nor remember. */
  memoryStore: MemoryStore | null;
  /** Null while the user is signed out. */
  places: PlacesManager | null;
  /** Whether the user can have said yes to a command that needs it. A true answer is used up. */
  takeConfirmation(): boolean;
  signal: AbortSignal;
}

/** What the brain reads, and the step that the spark's chat shows for it. */
export interface AgentToolResult extends ToolResult {
  stepTitle: string;
  stepKind: AgentStepKind;
  stepDetail?: string;
  exitCode?: number | null;
  didChangeFiles?: boolean;
  /** The place that a place tool ended on. */
  placeId?: string;
}

export interface AgentToolDefinition<Schema extends z.ZodType = z.ZodType> {
  name: string;
  /** A function where the text depends on the operating system. */
  description: string | (() => string);
  inputSchema: Schema;
  permission?: keyof AgentPermissions;
  changesPlaces?: boolean;
  /** Absent for the control tools, which the run loop carries out itself. */
  run?(context: AgentToolContext, input: z.output<Schema>): Promise<AgentToolResult>;
}

export function defineAgentTool<Schema extends z.ZodType>(
  definition: AgentToolDefinition<Schema>,
): AgentToolDefinition<Schema> {
  return definition;
}

export function refusal(text: string, stepTitle: string, stepKind: AgentStepKind = 'other'): AgentToolResult {
  return { text, isError: true, stepTitle, stepKind };
}

/** "write_file" as "write file". */
export function inWords(identifier: string): string {
  return identifier.replaceAll('_', ' ');
}
