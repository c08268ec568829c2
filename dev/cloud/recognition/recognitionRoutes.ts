/*
 * Offers recognition as a live socket and as an upload. Both draw on the same recognizer state of
 * the user, so a scripted line taken by one is gone for the other.
 */
import { captureSampleRate, peakLevelOfPCM16 } from '@common/voice/pcm';
import { buildWAVFromPCM16, wavHeaderBytes } from '@common/voice/wav';
import { Refusal, reply, validate } from '../frame/replies';
import type { CloudContext, RouteGroup } from '../frame/routeGroup';
import { liveSocket } from '../frame/sockets';
import { LiveRecognition, vocabularySchema } from './liveRecognition';
import { recognizer, remember, takeLine } from './recognizer';

const minimumSpeechPeak = 0.012;

export const recognitionRoutes: RouteGroup = ({ api, store, way }) => {
  const recognizerOf = (context: CloudContext) => store.of(recognizer, context.var.user.id);

  // Somebody who really uses Pavu must never be given scripted words for their own.
  api.on('ALL', ['/voice/listen/live', '/voice/transcribe'], (_, next) => {
    if (way !== 'demo') throw new Refusal(403, 'FEATURE_DISABLED', 'This cloud does not transcribe speech');
    return next();
  });

  api.get(
    '/voice/listen/live',
    liveSocket('pavu-listen', (socket, context) => new LiveRecognition(socket, recognizerOf(context)).serve()),
  );

  api.post('/voice/transcribe', async (context) => {
    // Key terms may be missing, but at least one language hint is required.
    const vocabulary = validate(vocabularySchema, {
      keyterms: context.req.queries('keyterm') ?? [],
      languageHints: context.req.queries('language_hint'),
    });
    // A refused file throws here, before it is remembered or uses up a line.
    const samples = await readSamples(context);
    const state = recognizerOf(context);
    remember(state, { via: 'upload', purpose: 'transcription', ...vocabulary, chunks: [samples] });
    // A silent upload is remembered as well, but gets an empty text and leaves the script alone.
    const hasSound = peakLevelOfPCM16(samples) >= minimumSpeechPeak;
    return reply(hasSound ? { text: takeLine(state), confidence: state.confidence } : { text: '' });
  });
};

async function readSamples({ req }: CloudContext): Promise<Uint8Array> {
  const file = Buffer.from(await req.arrayBuffer());
  const samples = file.subarray(wavHeaderBytes);
  // The file is rebuilt from its samples and compared byte for byte, so a different header or a
  // file cut short is refused.
  if (req.header('content-type') !== 'audio/wav' || !file.equals(buildWAVFromPCM16(samples, captureSampleRate))) {
    throw new Refusal(415, 'UNSUPPORTED_MEDIA_TYPE', 'The body must be a 16 kHz mono 16-bit WAV file');
  }
  return samples;
}
