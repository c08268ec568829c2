import type { DrawBeat } from '../drawProgram/splitProgram';
import type { BrainToolSchema } from '../modelClient';
import type { PavuToolCall } from './pavuTools';
import type { ToolResult } from './toolResult';

/** One beat to draw, with the point of the turn's speech at which it is to appear. */
export type BeatRun = {
  beat: DrawBeat;
  /** Characters of spoken words before the beat's line. */
  atSpokenOffset: number;
  /** As `spokenLengthOf` counts it. */
  sayLength: number;
  /** Speaks a line that the program computed, and answers its spoken offset. */
  speak(text: string): number;
};

/** All that a turn asks of the toolkit. What a tool throws reaches the brain as an error result. */
export interface TurnToolkit {
  /** A consent card is up. */
  readonly isWaitingForUser: boolean;
  readonly drawing: { runBeat(run: BeatRun): void };
  /** Opens a draw call on the user's screen; throws when there is no screenshot to draw on. */
  beginDrawing(call: { turnKey: string; callKey: string }): void;
  runTool(call: PavuToolCall): ToolResult | Promise<ToolResult>;
  runIntegrationTool(name: string, rawInput: unknown): Promise<ToolResult>;
}

/** The user's connected apps that can be used right now. */
export interface ConnectedAppsSource {
  connectedIntegrationNames(): string[];
  /** Begins with a blank line, like every addendum. */
  integrationsPromptAddendum(connectedApps: string[]): string;
  buildIntegrationToolSchemas(options: { surface: 'voice'; allowOutward: boolean }): BrainToolSchema[];
  isIntegrationTool(name: string): boolean;
}

/** What an agent works with. Without `apps`, no app is connected. */
export type ToolProviders = { toolkit: TurnToolkit; apps?: ConnectedAppsSource };
