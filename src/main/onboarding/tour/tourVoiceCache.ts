/*
 * Renders tour lines to audio files ahead of time and reads them back by content. Lines that are
 * neither on disk nor pending are queued, and a pump starts them up to a limit that depends on the
 * voice; each render that ends runs the pump again until the queue is empty. File names are hashes
 * of provider, voice, fingerprint and text, so there is no index: a file's existence is the
 * record. A failed render is logged, and its line then has no clip.
 */
import { createHash } from 'node:crypto';
import { existsSync, readFileSync } from 'node:fs';
import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { cutTo } from '@common/text';
import { stripVoiceCues, voiceTextFor } from '@common/voice/voiceMarkup';
import { isExpressiveSpeechProvider, type SpeechProviderId, type VoiceClipProfile } from '@common/voice/voices';
import { writeFileAtomically } from '@main/shell/atomicFile';
import { accountService } from '@main/shell/cloud/accountService';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';
import { timeoutSignal } from '@main/shell/timing';
import { userDataPath } from '@main/shell/userData';
import { requireSound } from '@main/voice/speech/cloudVoiceStream';

const kokoroConcurrency = 1;
const cloudConcurrency = 3;
const cloudRenderTimeoutMs = 30 * secondMs;
const keyLength = 32;
const loggedCharacters = 40;

interface RenderJob {
  text: string;
  profile: VoiceClipProfile;
  path: string;
}

/** The tour's lines, rendered ahead and kept on disk, so that each one sounds the moment that it is due. */
export class TourVoiceCache {
  /**
   * Holds only jobs that have not started. A started job is known by its path in renderingPaths,
   * so a check for duplicates has to look at both.
   */
  private waiting: RenderJob[] = [];
  private readonly renderingPaths = new Set<string>();

  constructor(private readonly renderKokoroClip: (text: string, voiceId: string) => Promise<Uint8Array>) {}

  /** Read at once, since a line may be due the next moment. */
  clipFor(text: string, profile: VoiceClipProfile): Uint8Array | null {
    try {
      return new Uint8Array(readFileSync(clipPath(text, profile)));
    } catch {
      // It has not been rendered, and the line is spoken live.
      return null;
    }
  }

  prepare(texts: string[], profile: VoiceClipProfile): void {
    if (!isLocal(profile) && !accountService.currentState.isSignedIn) return;
    const pendingPaths = new Set([...this.renderingPaths, ...this.waiting.map(({ path }) => path)]);
    // The pending paths are not updated while the filter runs, so a text given twice in one call
    // would pass twice without this Set.
    const jobs = [...new Set(texts)]
      .map((text) => ({ text, profile, path: clipPath(text, profile) }))
      .filter(({ path }) => !pendingPaths.has(path) && !existsSync(path));
    if (jobs.length === 0) return;
    console.log(`🧭 Pre-rendering ${jobs.length} tour lines (${profile.providerId}, ${profile.voiceId})`);
    this.waiting.push(...jobs);
    this.pump();
  }

  /** Renders that are under way still finish. */
  stop(): void {
    this.waiting = [];
  }

  private pump(): void {
    const [next] = this.waiting;
    // The limit belongs to the job at the head, but the count covers local and cloud renders
    // together. With two cloud renders under way a local job waits for both (2 >= 1), while one
    // local render still lets a cloud job start (1 < 3).
    if (!next || this.renderingPaths.size >= (isLocal(next.profile) ? kokoroConcurrency : cloudConcurrency)) return;
    this.waiting.shift();
    // The render adds its path before its first await, so the recursive call below already counts
    // it. An await before that point would let the pump start the whole queue.
    void this.render(next);
    this.pump();
  }

  private async render({ text, profile, path }: RenderJob): Promise<void> {
    const startedAt = Date.now();
    const words = stripVoiceCues(text);
    this.renderingPaths.add(path);
    try {
      const clip = await (isLocal(profile)
        ? this.renderKokoroClip(words, profile.voiceId)
        : renderCloudClip(text, profile.providerId));
      // An empty file would pass the existsSync check in prepare and keep the line from being
      // rendered again.
      if (clip.length === 0) throw new Error('no audio');
      writeFileAtomically(path, clip);
      console.log(`🧭 Tour clip ready in ${Date.now() - startedAt} ms: ${cutTo(words, loggedCharacters)}`);
    } catch (error) {
      console.warn('⚠️ Tour clip failed (it will be spoken live):', errorMessage(error));
    }
    // Runs after success and failure alike, and before the pump, which needs the free slot. After
    // a failure the path is neither pending nor on disk, so a later prepare tries again.
    this.renderingPaths.delete(path);
    this.pump();
  }
}

function isLocal({ providerId }: VoiceClipProfile): boolean {
  return providerId === 'kokoro';
}

function clipPath(text: string, profile: VoiceClipProfile): string {
  return userDataPath('voice-cache', 'tour', `${keyFor(text, profile)}.${isLocal(profile) ? 'wav' : 'mp3'}`);
}

/** The fingerprint changes with the cloud's voice settings, and the lines are then rendered again. */
function keyFor(text: string, profile: VoiceClipProfile): string {
  const fingerprint = isLocal(profile) ? 'local' : (remoteConfigService.config?.voice?.fingerprint ?? 'default');
  const identity = [profile.providerId, profile.voiceId, fingerprint, text].join('|');
  return createHash('sha256').update(identity).digest('hex').slice(0, keyLength);
}

async function renderCloudClip(text: string, provider: SpeechProviderId): Promise<Uint8Array> {
  const voiceText = isExpressiveSpeechProvider(provider) ? voiceTextFor(provider, text) : stripVoiceCues(text);
  const response = await accountService.authorizedFetch('/voice/speech', {
    method: 'POST',
    headers: { 'content-type': 'application/json', accept: 'audio/mpeg' },
    body: JSON.stringify({ text: voiceText, provider, format: 'mp3' }),
    signal: timeoutSignal(cloudRenderTimeoutMs),
  });
  if (!response.ok) throw new Error(`voice ${response.status}`);
  // An ok status does not prove that the body is audio. A throw here ends in the catch of the
  // render, before anything is written.
  await requireSound(response);
  return new Uint8Array(await response.arrayBuffer());
}
