/*
 * Plays the parts of a scripted reply as a streamed HTTP response. The body pulls events one by
 * one from the generator eventsOf, which handles waits, raw text and broken connections itself and
 * leaves the wording of the other events to the WireForm.
 */
import { once } from 'node:events';
import { sleep } from '@main/shell/timing';
import { Refusal } from '../frame/replies';
import type { CloudContext } from '../frame/routeGroup';
import type { ReplyPart } from './replyParts';
import type { WireForm } from './wireForms';

export interface Pace {
  /** Characters of text or tool input in one event. */
  pieceLength: number;
  pieceDelayMs: number;
}

interface Delivery {
  context: CloudContext;
  form: WireForm;
  pace: Pace;
  closing: AbortSignal;
}

/** The server gathers a response's first chunks before it writes any. */
const flushMs = 20;

export function streamReply(parts: ReplyPart[], delivery: Delivery): Response {
  // A refusal anywhere in the parts outranks the rest. It must be thrown before the response
  // exists, because the status can't change once the stream has begun.
  const refusal = parts.find((part) => part.type === 'refusal');
  if (refusal) throw new Refusal(refusal.status, refusal.code, refusal.message);

  const signal = AbortSignal.any([delivery.context.req.raw.signal, delivery.closing]);
  const events = eventsOf(parts, delivery, signal);
  const encoder = new TextEncoder();
  const body = new ReadableStream<Uint8Array>({
    async pull(controller) {
      // After an abort, an error just leaves next undefined and the body closes; without one, the
      // error fails the stream.
      const next = await events.next().catch((error: unknown) => {
        if (!signal.aborted) throw error;
      });
      if (!next || next.done) controller.close();
      else controller.enqueue(encoder.encode(next.value));
    },
  });
  return new Response(body, { headers: { 'content-type': 'text/event-stream', 'cache-control': 'no-cache' } });
}

async function* eventsOf(parts: ReplyPart[], { context, form, pace }: Delivery, signal: AbortSignal) {
  // The s flag lets a piece span line breaks and the u flag keeps surrogate pairs whole. With a
  // length of 2, 'abcde' becomes 'ab', 'cd', 'e'; empty text gives no pieces.
  const cut = (text: string) => text.match(new RegExp(`.{1,${pace.pieceLength}}`, 'gsu')) ?? [];
  yield form.opening();
  for (const part of parts) {
    switch (part.type) {
      case 'wait':
        // A stall never settles, so only the abort can end that wait.
        await Promise.race([part.until(signal), once(signal, 'abort')]);
        break;
      case 'raw':
        yield part.text;
        break;
      case 'streamError':
        yield form.error(part.code, part.message);
        return;
      case 'breakOff':
        if (part.how === 'cut') await sleep(flushMs).then(() => context.env.incoming.socket.end());
        return;
      case 'stop':
      case 'refusal':
        break;
      default:
        for (const event of form.content(part, cut)) {
          yield event;
          if (pace.pieceDelayMs > 0) await sleep(pace.pieceDelayMs, signal);
        }
    }
  }
  const callsTools = parts.some(({ type }) => type === 'toolCall');
  yield form.closing(parts.find((part) => part.type === 'stop')?.reason ?? (callsTools ? 'tool_use' : 'end_turn'));
}
