import { errorMessage } from '@common/errors';
import { findPavuTool, type PavuToolCall, type ToolSwitches } from './pavuTools';
import { describeInvalidArguments } from './toolDefinition';
import { type ToolResult, toolError } from './toolResult';
import type { ConnectedAppsSource, TurnToolkit } from './turnToolkit';

/** Checks and runs one call of the brain. It never fails: every problem is a result that the brain can act on. */
export async function runPavuTool(
  { toolkit, apps }: { toolkit: TurnToolkit; apps?: Pick<ConnectedAppsSource, 'isIntegrationTool'> },
  name: string,
  rawInput: unknown,
  switches: ToolSwitches,
): Promise<ToolResult> {
  try {
    if (apps?.isIntegrationTool(name)) return await toolkit.runIntegrationTool(name, rawInput);

    const tool = findPavuTool(name);
    if (!tool) return toolError(`There is no tool called ${name}.`);
    if (tool.isActing && !switches.isComputerUseEnabled) {
      return toolError('Acting on the computer is turned off right now. Explain or show instead.');
    }
    if (tool.isSparkTool && !switches.areSparksEnabled) {
      return toolError('Sparks are turned off right now. Help directly instead.');
    }

    const parsed = tool.inputSchema.safeParse(rawInput ?? {});
    if (!parsed.success) return toolError(describeInvalidArguments(name, parsed.error));
    // The compiler cannot see that the input has passed the schema of the very tool that is named.
    return await toolkit.runTool({ type: tool.name, input: parsed.data } as PavuToolCall);
  } catch (error) {
    return toolError(errorMessage(error));
  }
}
