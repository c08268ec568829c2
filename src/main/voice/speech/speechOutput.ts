import { EventEmitter } from 'node:events';
import { errorMessage } from '@common/errors';
import { redactSecrets } from '@common/redactSecrets';
import type { AudioEvent } from '@common/voice/audioProtocol';
import { carryVoiceMood, stripMarkdownForSpeech, stripVoiceCues, voiceTextFor } from '@common/voice/voiceMarkup';
import {
  type ExpressiveSpeechProviderId,
  isExpressiveSpeechProvider,
  type SpeechProviderId,
  type VoiceClipProfile,
} from '@common/voice/voices';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { pinnedSpokenLanguage } from '../recognition/spokenLanguages';
import { ReplyReader } from '../text/replyReader';
import { takeCompleteSentence } from '../text/speechCuts';
import { streamCloudVoice } from './cloudVoiceStream';
import { KokoroClipRenderer } from './kokoroClipRenderer';
import { type LiveFailure, LiveUtterance } from './liveUtterance';
import { PlaybackQueue, type PlaybackStream } from './playbackQueue';
import { VoiceHealth } from './voiceHealth';

interface SpeechOutputEvents {
  speakingChange: [isSpeaking: boolean];
  levelChange: [level: number];
  /** The caption length is null for a live reply, and the duration while it is not known. */
  utteranceStarted: [utteranceId: number, captionLength: number | null, durationMs: number | null];
  utteranceEnded: [utteranceId: number];
}

/**
 * Pavu's voice. It degrades instead of failing: a live reply goes on sentence by sentence, and a cloud sentence on
 * the device.
 */
export class SpeechOutput extends EventEmitter<SpeechOutputEvents> {
  isCloudVoiceEntitled = false;
  /** Whether the on-device voice may be loaded before it has anything to say. */
  isLocalVoiceAllowed = false;

  private readonly playback = new PlaybackQueue(
    (command) => audioWindowBridge.send(command),
    () => this.updateSpeakingState(),
  );
  private readonly health = new VoiceHealth();
  private readonly clipRenderer = new KokoroClipRenderer();
  private readonly liveUtterances = new Set<LiveUtterance>();
  private openLiveUtterance: LiveUtterance | null = null;
  private cloudVoiceAbortController = new AbortController();
  private reader = new ReplyReader(pinnedSpokenLanguage);
  private pendingText = '';
  private carriedVoiceMood: string | null = null;
  private hasQueuedFirstChunk = false;
  private isUtteranceOpen = false;
  private isSpeakingNow = false;
  private isMuted = false;
  private isHeld = false;

  constructor(
    public providerId: SpeechProviderId,
    public voiceId: string,
  ) {
    super();
    audioWindowBridge
      .on('audioEvent', (event) => this.handleAudioEvent(event))
      .on('crashed', (message) => this.handleCrash(message));
  }

  get isSpeaking(): boolean {
    return this.isSpeakingNow;
  }

  get nextUtteranceIdToQueue(): number {
    return this.playback.nextUtteranceId;
  }

  get effectiveProviderId(): SpeechProviderId {
    return this.isCloudVoiceEntitled ? this.providerId : 'kokoro';
  }

  /** The voice that would perform markup right now, if any. */
  get activeExpressiveVoice(): ExpressiveSpeechProviderId | null {
    const providerId = this.audibleProviderId;
    return isExpressiveSpeechProvider(providerId) ? providerId : null;
  }

  get clipProfile(): VoiceClipProfile {
    return { providerId: this.audibleProviderId, voiceId: this.voiceId };
  }

  beginUtterance(): void {
    if (this.isMuted) return;
    this.pendingText = '';
    this.reader = new ReplyReader(pinnedSpokenLanguage);
    this.hasQueuedFirstChunk = false;
    this.carriedVoiceMood = null;
    this.isUtteranceOpen = true;
    this.openLiveUtterance?.finish();
    // Connecting now has the voice ready by the time the first words arrive.
    const voice = this.activeExpressiveVoice;
    this.openLiveUtterance = voice && this.shouldSpeakLive ? this.openLive(voice) : null;
  }

  appendText(text: string): void {
    if (this.isMuted) return;
    if (this.openLiveUtterance) this.openLiveUtterance.append(text);
    else this.pendingText = this.speakCompleteSentences(this.pendingText + text);
  }

  /** Voices what is waiting for more text, however short it is. The reply stays open. */
  endLine(): void {
    this.openLiveUtterance?.endLine();
    this.enqueueSentence(this.pendingText);
    this.pendingText = '';
  }

  finishUtterance(): void {
    const live = this.openLiveUtterance;
    this.endLine();
    this.openLiveUtterance = null;
    this.isUtteranceOpen = false;
    live?.finish();
    this.updateSpeakingState();
  }

  speakText(text: string): void {
    this.beginUtterance();
    this.appendText(text);
    this.finishUtterance();
  }

  /** Plays a ready MP3 or WAV file, whose words are `text`, after whatever is queued. */
  speakClip(audioData: Uint8Array, text: string): void {
    if (this.isMuted) return;
    this.hasQueuedFirstChunk = true;
    this.playback.enqueue(stripVoiceCues(text).length, { audioData });
  }

  renderKokoroClip(text: string, voiceId: string): Promise<Uint8Array> {
    return this.clipRenderer.render(text, voiceId);
  }

  stop(): void {
    this.cancelCloudVoices();
    this.pendingText = '';
    this.isUtteranceOpen = false;
    this.isHeld = false;
    this.playback.stop();
  }

  /** Speech is prepared but not heard until `release`. */
  hold(): void {
    this.isHeld = true;
    audioWindowBridge.send({ type: 'holdSpeech' });
  }

  release(): void {
    if (!this.isHeld) return;
    this.isHeld = false;
    audioWindowBridge.send({ type: 'releaseSpeech' });
  }

  setMuted(isMuted: boolean): void {
    if (isMuted === this.isMuted) return;
    this.isMuted = isMuted;
    if (isMuted) this.stop();
  }

  preloadVoice(): void {
    if (this.effectiveProviderId !== 'kokoro' || !this.isLocalVoiceAllowed) return;
    audioWindowBridge.send({ type: 'preloadVoice', voiceId: this.voiceId });
  }

  /** Why a voice last produced nothing, if that was at or after `since`. */
  voiceFailureSince(since: number): string | null {
    return this.health.voiceFailureSince(since);
  }

  private get audibleProviderId(): SpeechProviderId {
    return this.health.isCloudVoiceResting ? 'kokoro' : this.effectiveProviderId;
  }

  private get shouldSpeakLive(): boolean {
    return !this.health.isLiveVoiceResting && remoteConfigService.config?.voice?.liveStreaming === true;
  }

  /** Returns the text that is left over. */
  private speakCompleteSentences(text: string): string {
    let rest = text;
    for (;;) {
      // The on-device voice is slow to start, so it is given the first clause of a reply on its own.
      const taken = takeCompleteSentence(rest, !this.hasQueuedFirstChunk && this.effectiveProviderId === 'kokoro');
      if (!taken) return rest;
      rest = taken.rest;
      this.enqueueSentence(taken.sentence, rest);
    }
  }

  private enqueueSentence(sentence: string, upcoming = ''): void {
    const caption = stripVoiceCues(stripMarkdownForSpeech(sentence));
    // A closing quote or the second mark of "？！" may come after its sentence has gone.
    if (/^\p{P}*$/u.test(caption)) return;
    this.hasQueuedFirstChunk = true;

    const captionLength = caption.length;
    const spoken = this.reader.read(sentence, upcoming).trim();
    const plainText = stripVoiceCues(spoken);
    const providerId = this.audibleProviderId;
    if (providerId === 'kokoro') {
      this.playback.enqueue(captionLength, { text: plainText, voiceId: this.voiceId });
      return;
    }
    const cloudText = isExpressiveSpeechProvider(providerId) ? this.performedText(providerId, spoken) : plainText;
    void this.speakInCloud(providerId, cloudText, this.playback.beginStream(captionLength, plainText, this.voiceId));
  }

  private performedText(providerId: ExpressiveSpeechProviderId, sentence: string): string {
    const { text, mood } = carryVoiceMood(sentence, this.carriedVoiceMood);
    this.carriedVoiceMood = mood;
    const performed = voiceTextFor(providerId, text);
    console.log(`🎭 ${providerId}: ${redactSecrets(performed)}`);
    return performed;
  }

  private async speakInCloud(providerId: SpeechProviderId, text: string, stream: PlaybackStream): Promise<void> {
    const { signal } = this.cloudVoiceAbortController;
    try {
      await streamCloudVoice(providerId, text, signal, stream.append);
      stream.end(false);
    } catch (error) {
      if (signal.aborted) return;
      console.warn('⚠️ Cloud voice failed, using Pavu Voice for 2 min:', errorMessage(error));
      this.health.noteVoiceFailure(`${providerId}: ${errorMessage(error)}`);
      this.health.restCloudVoice();
      stream.end(true);
    }
  }

  private openLive(providerId: ExpressiveSpeechProviderId): LiveUtterance {
    const live: LiveUtterance = new LiveUtterance(providerId, this.reader, {
      reserveLivePlayback: () => {
        this.hasQueuedFirstChunk = true;
        return this.playback.beginStream(null, '', this.voiceId);
      },
      onFailure: (failure) => this.handleLiveFailure(live, failure),
      onClosed: () => {
        this.liveUtterances.delete(live);
        if (this.openLiveUtterance === live) this.openLiveUtterance = null;
      },
    });
    this.liveUtterances.add(live);
    return live;
  }

  private handleLiveFailure(live: LiveUtterance, { error, wasTextSent, wasHeard, unheardText }: LiveFailure): void {
    const when = wasHeard ? 'mid-reply' : 'before speaking';
    console.warn(
      `⚠️ Live voice failed ${when}, speaking sentence by sentence for 5 min (${error.code}): ${error.message}`,
    );
    this.health.noteVoiceFailure(`live ${live.providerId} (${error.code}): ${error.message}`);
    this.health.restLiveVoice();
    // A voice that took text and gave nothing back would do no better with single sentences.
    if (wasTextSent && !wasHeard) this.health.restCloudVoice();

    if (live === this.openLiveUtterance) this.pendingText = this.speakCompleteSentences(unheardText);
    else this.enqueueSentence(this.speakCompleteSentences(unheardText));
  }

  private cancelCloudVoices(): void {
    this.cloudVoiceAbortController.abort();
    this.cloudVoiceAbortController = new AbortController();
    for (const live of this.liveUtterances) live.close();
  }

  /** What was queued is lost with the page. A reply that is still being written goes on from its next sentence. */
  private handleCrash(message: string): void {
    this.health.noteVoiceFailure(message);
    this.cancelCloudVoices();
    this.playback.forget();
  }

  private handleAudioEvent(event: AudioEvent): void {
    switch (event.type) {
      case 'speechStarted': {
        const captionLength = this.playback.takeCaptionLength(event.utteranceId);
        if (captionLength === undefined) break;
        this.emit('utteranceStarted', event.utteranceId, captionLength, event.durationMs ?? null);
        break;
      }
      case 'speechEnded':
        this.emit('utteranceEnded', event.utteranceId);
        break;
      case 'speechLevel':
        // A level that was under way during a stop would leave the orb swollen.
        if (this.isSpeakingNow) this.emit('levelChange', event.level);
        break;
      case 'speechQueueDrained':
        this.playback.noteDrained(event.lastUtteranceId);
        break;
      case 'voiceError':
        console.warn('⚠️ Voice error:', event.message);
        this.health.noteVoiceFailure(`kokoro: ${event.message}`);
        break;
    }
  }

  /** An open reply counts as speaking through its pauses, but not before its first words. */
  private updateSpeakingState(): void {
    const isSpeaking = this.playback.isBusy || (this.isUtteranceOpen && this.isSpeakingNow);
    if (isSpeaking === this.isSpeakingNow) return;
    this.isSpeakingNow = isSpeaking;
    if (!isSpeaking) this.emit('levelChange', 0);
    this.emit('speakingChange', isSpeaking);
  }
}
