/*
 * Turns the relay's JSON text into checked messages, and those into changes of the take-over's
 * state. DeskLive parses what the socket brings, answers pings and emits frames itself, and merges
 * the changes for the rest into its state. A damaged optional field falls back to a default, so
 * one bad value doesn't cost the whole message.
 */
import { type DeskLiveState, deskFieldKinds, deskFrameSize } from '@common/desk/deskLive';
import { falseUnlessTrue, textCutTo } from '@common/fieldSchemas';
import { tryParseJson } from '@common/json';
import { z } from 'zod';

const maximumFocusLabelLength = 60;
const maximumAskLabelLength = 80;
const maximumNoteLength = 200;

const fieldKind = z.enum(deskFieldKinds);
/**
 * Anything but a number becomes 0, so a step of "two" reads as 0.
 */
const count = z.number().catch(0);
const optionalText = z.string().nullable().catch(null);
const optionalNote = textCutTo(maximumNoteLength).nullable().catch(null);

/**
 * `type` picks the shape. A frame's `data` has no fallback, so a frame without it is refused as a
 * whole, as is an unknown type.
 */
const relayMessageSchema = z.discriminatedUnion('type', [
  z.object({ type: z.literal('waiting'), isDeskOnline: falseUnlessTrue }),
  z.object({ type: z.literal('ready') }),
  z.object({
    type: z.literal('frame'),
    data: z.string(),
    width: z.number().positive().catch(deskFrameSize.width),
    height: z.number().positive().catch(deskFrameSize.height),
  }),
  z.object({ type: z.literal('url'), url: optionalText }),
  z.object({ type: z.literal('status'), text: optionalText }),
  z.object({
    type: z.literal('focus'),
    field: fieldKind.nullable().catch(null),
    label: textCutTo(maximumFocusLabelLength).catch(''),
  }),
  z.object({
    type: z.literal('ask'),
    field: fieldKind.catch('text'),
    label: textCutTo(maximumAskLabelLength).catch('Value'),
    step: count,
    of: count,
  }),
  z.object({
    type: z.literal('recipe'),
    state: z.enum(['running', 'stuck', 'done']).catch('running'),
    step: count,
    of: count,
    note: optionalNote,
    instruction: optionalNote,
  }),
  z.object({
    type: z.literal('ended'),
    signedIn: z.boolean().nullable().catch(null),
    continued: falseUnlessTrue,
    reason: optionalText,
  }),
  z.object({ type: z.literal('error'), message: z.string().catch('The session failed.') }),
  z.object({ type: z.literal('ping') }),
]);
type RelayMessage = z.infer<typeof relayMessageSchema>;

/** Undefined for what is not a message that this version knows. */
export function parseRelayMessage(data: unknown): RelayMessage | undefined {
  // Binary data is turned away before parsing, and a failed check gives undefined instead of
  // throwing.
  return typeof data === 'string' ? relayMessageSchema.safeParse(tryParseJson(data)).data : undefined;
}

export function waitingMessage(isDeskAwake: boolean): string {
  return isDeskAwake ? 'Opening the site on your Desk…' : 'Waking your Desk… this takes up to a minute.';
}

/**
 * A key that is left out keeps its present value, while null clears it. The switch has no default,
 * so a new message type needs a case here to satisfy the declared return type. "ended" and "error"
 * also make DeskLive close the connection.
 */
export function stateChangesFor(message: Exclude<RelayMessage, { type: 'frame' | 'ping' }>): Partial<DeskLiveState> {
  switch (message.type) {
    case 'waiting':
      return { status: 'waiting', isDeskOnline: message.isDeskOnline, message: waitingMessage(message.isDeskOnline) };
    case 'ready':
      return { status: 'live', isDeskOnline: true, message: null };
    case 'url':
      return { url: message.url };
    case 'status':
      return { message: message.text };
    case 'focus':
      // A null field clears the focus, label and all.
      return { focus: message.field && { field: message.field, label: message.label } };
    case 'ask': {
      const { field, label, step, of } = message;
      return { ask: { field, label, step, of } };
    }
    case 'recipe': {
      const { state, step, of, note, instruction } = message;
      const isRunning = state === 'running';
      return {
        progress: { state, step, of, note, instruction: isRunning ? instruction : null },
        isReportAsked: state === 'stuck',
        ...(!isRunning && { ask: null }),
      };
    }
    case 'ended':
      return { status: 'ended', signedIn: message.signedIn, continued: message.continued, message: message.reason };
    case 'error':
      return { status: 'error', message: message.message };
  }
}
