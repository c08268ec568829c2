/*
 * Serves made-up speech over HTTP and over a socket, from the `cloudVoice` state of the signed-in
 * user. A POST answers with one WAV file or with PCM that is paced out piece by piece. The socket
 * gathers text until a flush or an end, and then paces it out through the same `soundPieces`. Both
 * note what they voice in `spoken`, and read speed and delays from the state, so changing that
 * state changes how later speech behaves.
 */
import { tryParseJson } from '@common/json';
import { bytesPerSample, cloudSpeechSampleRate, convertFloatSamplesToPCM16 } from '@common/voice/pcm';
import type { ExpressiveSpeechProviderId } from '@common/voice/voices';
import { encodeWav } from '@common/voice/wav';
import { sleep } from '@main/shell/timing';
import { stream } from 'hono/streaming';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import { Refusal, readBody } from '../frame/replies';
import type { RouteGroup } from '../frame/routeGroup';
import { liveSocket } from '../frame/sockets';
import { type CloudVoice, cloudVoice } from './cloudVoice';
import { hum } from './hum';

// One byte over a tenth of a second: as on a real network, pieces end in the middle of a sample.
const pieceBytes = (cloudSpeechSampleRate / 10) * bytesPerSample + 1;
const internalErrorCloseCode = 1011;

const speechRequest = z.strictObject({
  text: z.string().trim().min(1),
  provider: z.enum(['deepgram', 'fish', 'elevenlabs']),
  format: z.enum(['pcm', 'mp3']),
});

/**
 * Unlike the POST body, text here is not trimmed: messages are joined as they come, so a lone
 * space between two words has to survive.
 */
const liveMessage = z.discriminatedUnion('type', [
  z.strictObject({ type: z.literal('start'), provider: z.enum(['fish', 'elevenlabs']), format: z.literal('pcm') }),
  z.strictObject({ type: z.literal('text'), text: z.string().min(1) }),
  z.strictObject({ type: z.literal('flush') }),
  z.strictObject({ type: z.literal('end') }),
]);

async function* soundPieces(voice: CloudVoice, text: string): AsyncGenerator<Uint8Array> {
  // Started before the sound is made, so the time that making it takes counts towards the first
  // delay instead of adding to it.
  const firstSoundDue = sleep(voice.firstSoundDelayMs);
  const sound = convertFloatSamplesToPCM16(hum(text, voice.charactersPerSecond));
  for (let offset = 0; offset < sound.length; offset += pieceBytes) {
    await (offset === 0 ? firstSoundDue : sleep(voice.pieceDelayMs));
    // `subarray` stops at the end of the data, so the last piece may be shorter: 10,000 bytes in
    // pieces of 4,801 give 4,801, 4,801 and 398.
    yield sound.subarray(offset, offset + pieceBytes);
  }
}

function serveLiveVoice(socket: WebSocket, voice: CloudVoice): void {
  let provider: ExpressiveSpeechProviderId | null = null;
  let unvoicedText = '';
  let flushCount = 0;
  // The tail of a queue: each frame is handled once the one before it is done, so text that
  // arrives while sound is being sent waits for its own flush.
  let handled = Promise.resolve();

  const send = (message: object) => socket.send(JSON.stringify(message));
  const finish = (message: object) => {
    send(message);
    socket.close();
  };

  async function voiceText(speaker: ExpressiveSpeechProviderId): Promise<void> {
    const text = unvoicedText;
    unvoicedText = '';
    if (text === '') return;
    // Counts only while a fault is set, and only flushes that had text. With `afterFlushes` at 2,
    // two are voiced and the third fails.
    const fault = voice.liveFault && flushCount++ >= voice.liveFault.afterFlushes ? voice.liveFault.kind : null;
    if (fault === 'error') finish({ type: 'error', code: 'SCRIPTED_FAILURE', message: 'The voice was told to fail' });
    // The promise below never settles, which holds up the queue for good: a later `end` gets no
    // `done`.
    if (fault === 'close') socket.close(internalErrorCloseCode);
    // Whatever the fault, nothing more is heard on this socket.
    if (fault) return new Promise(() => {});

    voice.spoken.push({ provider: speaker, text, via: 'live' });
    for await (const piece of soundPieces(voice, text)) {
      // The client may have left during the wait before this piece.
      if (socket.readyState !== socket.OPEN) return;
      socket.send(piece);
    }
  }

  async function handle(frame: string): Promise<void> {
    // Frames still queued when the socket began to close are dropped here.
    if (socket.readyState !== socket.OPEN) return;
    const message = liveMessage.safeParse(tryParseJson(frame)).data;
    if (message?.type === 'start' && !provider) {
      provider = message.provider;
      send({ type: 'started', sampleRate: voice.announcedSampleRate });
    } else if (!message || !provider || message.type === 'start') {
      // Reached by a frame that fits no schema, by anything ahead of `start`, and by a second
      // `start`.
      finish({ type: 'error', code: 'BAD_MESSAGE', message: `Unexpected message: ${frame}` });
    } else if (message.type === 'text') {
      unvoicedText += message.text;
    } else {
      // An `end` voices the remaining text too, and its `done` follows the last piece.
      await voiceText(provider);
      if (message.type === 'end') finish({ type: 'done' });
    }
  }

  socket.on('message', (frame) => {
    handled = handled.then(() => handle(String(frame)));
  });
}

export const speechRoutes: RouteGroup = ({ api, store, way }) => {
  // Hono lets this pattern match `/voice/speech` itself as well. It runs handlers in the order
  // they were added, so this must stay ahead of the routes.
  api.use('/voice/speech/*', (_context, next) => {
    if (way === 'personal') throw new Refusal(503, 'VOICE_UNAVAILABLE', 'The cloud voices need the real service');
    return next();
  });

  api.post('/voice/speech', async (context) => {
    const { text, provider, format } = await readBody(context, speechRequest);
    const voice = store.of(cloudVoice, context.var.user.id);
    voice.spoken.push({ provider, text, via: format === 'pcm' ? 'stream' : 'file' });
    if (format === 'mp3') {
      // There is no MP3 encoder here. The app's decoder goes by the content, and reads a WAV file just as well.
      const file = encodeWav(hum(text, voice.charactersPerSecond), cloudSpeechSampleRate);
      return new Response(file, { headers: { 'content-type': 'audio/wav' } });
    }
    context.header('content-type', 'audio/pcm');
    context.header('x-sample-rate', String(voice.announcedSampleRate));
    return stream(context, async (body) => {
      for await (const piece of soundPieces(voice, text)) {
        if (body.aborted) return;
        await body.write(piece);
      }
    });
  });

  api.get(
    '/voice/speech/live',
    liveSocket('pavu-speech', (socket, context) => serveLiveVoice(socket, store.of(cloudVoice, context.var.user.id))),
  );
};
