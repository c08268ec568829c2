/*
 * Records whether a user has enrolled a voice, and when, without keeping the audio. Posting a
 * well-formed WAV marks the stored profile as enrolled, and deleting resets that same object.
 */
import type { VoiceProfile } from '@common/meetings/meetingsState';
import { captureSampleRate } from '@common/voice/pcm';
import { buildWAVFromPCM16, wavHeaderBytes } from '@common/voice/wav';
import type { UserState } from '../frame/cloudStore';
import { Refusal, reply } from '../frame/replies';
import type { CloudContext, RouteGroup } from '../frame/routeGroup';

/**
 * Copied for each user in initial, because the routes change the stored object in place.
 */
const notEnrolled: VoiceProfile = { isEnrolled: false, enrolledAt: null };

/** Only that there is a print is kept: the stand-in tells no voices apart. */
export const voiceProfile: UserState<VoiceProfile> = { name: 'voice-profile', initial: () => ({ ...notEnrolled }) };

export const voiceProfileRoutes: RouteGroup = ({ api, store, way }) => {
  const profileOf = (context: CloudContext) => store.of(voiceProfile, context.var.user.id);

  api.get('/voice-profile', (context) => reply(profileOf(context)));

  api.post('/voice-profile', async (context) => {
    if (way === 'personal') throw new Refusal(501, 'NOT_AVAILABLE', 'A voice print needs the real Pavu Cloud.');
    const file = Buffer.from(await context.req.arrayBuffer());
    // Rebuilds the file from the bytes after the header and compares the whole of it, so a header
    // with another sample rate or an extra chunk makes the upload fail.
    const wellFormed = buildWAVFromPCM16(file.subarray(wavHeaderBytes), captureSampleRate);
    if (context.req.header('content-type') !== 'audio/wav' || !file.equals(wellFormed)) {
      throw new Refusal(415, 'UNSUPPORTED_MEDIA_TYPE', 'The body must be a 16 kHz mono WAV file');
    }
    return reply(Object.assign(profileOf(context), { isEnrolled: true, enrolledAt: new Date().toISOString() }));
  });

  api.delete('/voice-profile', (context) => reply(Object.assign(profileOf(context), notEnrolled)));
};
