import type { StopReason } from '@main/brain/modelClient';
import { sleep } from '@main/shell/timing';

export type ReplyPart =
  | { type: 'text'; text: string }
  | { type: 'thinking'; text: string }
  | { type: 'toolCall'; name: string; inputJSON: string }
  | { type: 'block'; block: Record<string, unknown> }
  | { type: 'stop'; reason: StopReason }
  | { type: 'wait'; until(signal: AbortSignal): Promise<unknown> }
  | { type: 'refusal'; status: number; code: string; message: string }
  | { type: 'streamError'; code: string; message: string }
  | { type: 'raw'; text: string }
  | { type: 'breakOff'; how: 'cut' | 'end' };

/** One response of the brain, in the order in which it streams. Plain text is spoken text. */
export type BrainReply = string | ReplyPart | (string | ReplyPart)[];

export function partsOf(reply: BrainReply): ReplyPart[] {
  return [reply].flat().map((part) => (typeof part === 'string' ? { type: 'text', text: part } : part));
}

/** An input given as text is streamed as it stands, so it can be broken JSON. */
export function toolCall(name: string, input: object | string = {}): ReplyPart {
  return { type: 'toolCall', name, inputJSON: typeof input === 'string' ? input : JSON.stringify(input) };
}

export function draw(program: string): ReplyPart {
  return toolCall('draw', { program });
}

/** Signed over the conversation so far, which must then come back unedited. */
export function thinking(text: string): ReplyPart {
  return { type: 'thinking', text };
}

/** Without this, a reply stops for its tools when it has some and ends the turn otherwise. */
export function stopWith(reason: StopReason): ReplyPart {
  return { type: 'stop', reason };
}

/** Holds the rest of the reply back until the test lets it go. */
export function waitFor(released: Promise<unknown>): ReplyPart {
  return { type: 'wait', until: () => released };
}

export function pause(durationMs: number): ReplyPart {
  return { type: 'wait', until: (signal) => sleep(durationMs, signal) };
}

export const fault = {
  /** An error answer in place of the stream. The app repeats a 401 from the cloud once, so queue that one twice. */
  status: (status: number, code = 'api_error', message = 'The brain was told to fail'): ReplyPart => ({
    type: 'refusal',
    status,
    code,
    message,
  }),
  streamError: (code: string, message = 'The stream was told to fail'): ReplyPart => ({
    type: 'streamError',
    code,
    message,
  }),
  /** An event whose data is not JSON. */
  malformed: (): ReplyPart => ({ type: 'raw', text: 'data: {"type":"content_bl\n\n' }),
  /** The connection drops. */
  cutOff: (): ReplyPart => ({ type: 'breakOff', how: 'cut' }),
  /** The body ends in good order, but before the message does. */
  endEarly: (): ReplyPart => ({ type: 'breakOff', how: 'end' }),
  /** The connection stays open and nothing more comes. */
  stall: (): ReplyPart => waitFor(new Promise(() => {})),
};
