import { formatNowLine } from '@common/dates';
import { type ContentBlock, type ConversationMessage, imageBlock, jpegImage, textBlock } from '../messages';
import type { TurnInput, TurnScreen } from './turnInput';

/** The user message that opens a turn: the screen, then the context, and the user's own words last. */
export function buildOpeningMessage(input: TurnInput): ConversationMessage {
  const { lasso } = input;
  const contexts = [
    input.memoryContext || formatNowLine(),
    input.sparksContext,
    input.placesContext,
    input.deskContext,
    input.callContext,
    input.screenHints,
  ];
  return {
    role: 'user',
    content: [
      ...buildScreenContentBlocks(input.screenCaptures),
      ...(lasso ? [textBlock(lasso.text)] : []),
      ...(lasso?.image ? [imageBlock(lasso.image)] : []),
      ...contexts.filter((context) => context !== '').map(textBlock),
      textBlock(input.userText),
    ],
  };
}

/** Only the cursor's display goes as an image. The others are named, and the brain fetches one when it needs it. */
function buildScreenContentBlocks([first, ...others]: readonly TurnScreen[]): ContentBlock[] {
  if (!first) return [];
  const blocks = [imageBlock(jpegImage(first.imageData)), textBlock(labelForCapture(first))];
  if (others.length === 0) return blocks;

  const screens = others.map(
    ({ screenNumber, displayBounds: { width, height } }) => `screen ${screenNumber} (${width}x${height})`,
  );
  const advice = 'call look_at_screen with that screen number if the question might be about one of them.';
  return [...blocks, textBlock(`also connected but not shown: ${screens.join(', ')}. ${advice}`)];
}

/** Its number is the one by which the brain names the screen in tool calls. */
export function labelForCapture(capture: TurnScreen): string {
  const size = `${capture.screenshotWidthInPixels}x${capture.screenshotHeightInPixels}`;
  return `screen ${capture.screenNumber}: ${capture.label} (image dimensions: ${size} pixels)`;
}
