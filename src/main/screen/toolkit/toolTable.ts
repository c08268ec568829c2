import type { Handlers } from '@common/handlers';
import type { PavuToolCall, PavuToolName } from '@main/brain/tools/pavuTools';
import type { ToolResult } from '@main/brain/tools/toolResult';

export type ToolAnswer = ToolResult | Promise<ToolResult>;

export type ToolCall<Name extends PavuToolName> = Extract<PavuToolCall, { type: Name }>;

/** The rows of the named tools, so that each group of tools can own its part of the toolkit's table. */
export type ToolTable<Name extends PavuToolName = PavuToolName> = Pick<Handlers<PavuToolCall, ToolAnswer>, Name>;
