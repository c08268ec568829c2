/*
 * Types the handler table: one handler per tool call, answering directly or by promise.
 */
import type { Handlers } from '@common/handlers';
import type { PavuToolCall } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';

export type ToolAnswer = ToolResult | Promise<ToolResult>;

export type ToolTable = Handlers<PavuToolCall, ToolAnswer>;
