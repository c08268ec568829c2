import { type EncodedImage, imageBlock, type ToolResultBlock, textBlock } from '../messages';

/** What the brain reads back from a tool. Tools report failure here, never by throwing. */
export type ToolResult = {
  text: string;
  isError?: boolean;
  images?: EncodedImage[];
  /** The input turned out to be a secret, such as text for a password field, and must not be recorded. */
  isInputSecret?: boolean;
};

export function toolError(text: string): ToolResult {
  return { text, isError: true };
}

export function toolResultBlock(toolUseId: string, { text, isError, images = [] }: ToolResult): ToolResultBlock {
  return {
    type: 'tool_result',
    tool_use_id: toolUseId,
    // A blank text block would make the API refuse this and every later request of the conversation.
    content: [textBlock(text.trim() ? text : '(no output)'), ...images.map(imageBlock)],
    ...(isError && { is_error: true }),
  };
}
