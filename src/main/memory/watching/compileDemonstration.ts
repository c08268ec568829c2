/*
 * Has a model turn a watched demonstration into a procedure. The request is a single user message
 * that holds the event log, a limited choice of screenshots and a closing instruction, and the
 * text of the answer goes to parseCompiledProcedure, which throws if it is unusable. Nothing is
 * saved here.
 */
import { secondMs } from '@common/durations';
import { lerp } from '@common/numbers';
import { type ContentBlock, imageBlock, jpegImage, textBlock, textOf } from '@main/brain/messages';
import type { ModelClient } from '@main/brain/modelClient';
import { timeoutSignal } from '@main/shell/timing';
import { type CompiledProcedure, parseCompiledProcedure } from './compiledProcedure';
import compilerSystemPrompt from './compilerPrompt.md?raw';
import type { Demonstration, DemonstrationCapture } from './demonstration';
import { formatDemonstrationLog } from './demonstrationLog';

const maximumImages = 14;
const maximumOutputTokens = 2500;
const compileTimeoutMs = 90 * secondMs;

export async function compileDemonstration(
  modelClient: ModelClient,
  demonstration: Demonstration,
  { turnId, signal }: { turnId: string; signal?: AbortSignal },
): Promise<CompiledProcedure> {
  // Indexes into the full list of captures, so a chosen screenshot keeps its original number even
  // when others before it are left out.
  const chosen = chooseCaptureIndexes(demonstration.captures.length);
  const content = [
    textBlock(`<demonstration>\n${formatDemonstrationLog(demonstration)}\n</demonstration>`),
    ...demonstration.captures.flatMap((capture, index) =>
      chosen.includes(index) ? captureBlocks(capture, index) : [],
    ),
    textBlock('write the procedure as the json object described.'),
  ];
  const response = await modelClient.streamMessage({
    system: compilerSystemPrompt,
    messages: [{ role: 'user', content }],
    tools: [],
    maxTokens: maximumOutputTokens,
    tier: 'smart',
    turnId,
    signal: timeoutSignal(compileTimeoutMs, signal),
  });
  return parseCompiledProcedure(textOf(response.content));
}

/** The first, the last, and the rest spread evenly between them. */
export function chooseCaptureIndexes(count: number): number[] {
  if (count <= maximumImages) return Array.from({ length: count }, (_, index) => index);
  const innerCount = maximumImages - 2;
  // The ends are added separately, so these run from 1 to count - 2. For 30 captures they are 1,
  // 3, 6, 8 and so on up to 28. From 15 captures on the spacing is above one, so rounding never
  // yields the same index twice.
  const inner = Array.from({ length: innerCount }, (_, step) =>
    Math.round(lerp(1, count - 2, step / (innerCount - 1))),
  );
  return [0, ...inner, count - 1];
}

function captureBlocks({ label, jpeg, width, height }: DemonstrationCapture, index: number): ContentBlock[] {
  // Counts from one, as the log does in "[screenshot 3]", so that the model can match a click to
  // its picture.
  return [textBlock(`screenshot ${index + 1} (${label}, ${width}×${height}):`), imageBlock(jpegImage(jpeg))];
}
