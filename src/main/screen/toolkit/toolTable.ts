/*
 * Types for a table with a handler per tool call, where a handler may answer at once or later.
 */
import type { Handlers } from '@common/handlers';
import type { PavuToolCall, PavuToolName } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';

export type ToolAnswer = ToolResult | Promise<ToolResult>;

export type ToolCall<Name extends PavuToolName> = Extract<PavuToolCall, { type: Name }>;

export type ToolTable = Handlers<PavuToolCall, ToolAnswer>;
