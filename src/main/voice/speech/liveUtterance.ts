/*
 * Sends a reply to the live voice while it is still being written, and passes the sound that
 * returns to a playback stream. append sends the sentences and clauses that are ready and keeps
 * the rest in unsentText; endLine sends that rest too, and finish ends the session. A running
 * tally of the characters sent is set against the seconds of sound received, so that a failure can
 * report which text was not heard. Two timers turn a silent connection into such a failure.
 */
import { secondMs } from '@common/durations';
import { bytesPerSample, cloudSpeechSampleRate } from '@common/voice/pcm';
import { spokenLengthOf } from '@common/voice/spokenLength';
import { stripVoiceCues, voiceTextFor } from '@common/voice/voiceMarkup';
import type { ExpressiveSpeechProviderId } from '@common/voice/voices';
import { Timer } from '@main/shell/timing';
import type { ReplyReader } from '../text/replyReader';
import { takeLiveChunks } from '../text/speechCuts';
import { LiveSpeechError, LiveSpeechSession } from './liveSpeechSession';
import type { PlaybackStream } from './playbackQueue';

/**
 * Used only to guess how far the voice had come when it failed: 2 seconds of sound stand for 30
 * characters.
 */
const estimatedCharactersPerSecond = 15;
const firstAudioTimeoutMs = 10 * secondMs;
/** How long a voice that has all its text may send nothing. A dead connection would leave Pavu speaking for ever. */
const stallTimeoutMs = 10 * secondMs;

export interface LiveFailure {
  error: LiveSpeechError;
  wasTextSent: boolean;
  wasHeard: boolean;
  /** Everything from the first piece that was not heard to its end, as it was written. */
  unheardText: string;
}

interface LiveUtteranceHost {
  reserveLivePlayback(): PlaybackStream;
  onFailure(failure: LiveFailure): void;
  onClosed(): void;
}

/** A whole reply voiced over one connection while it is being written. */
export class LiveUtterance {
  private readonly session: LiveSpeechSession;
  private unsentText = '';
  /**
   * Each end is a running total of spoken length, so pieces of 20 and 30 end at 20 and 50.
   */
  private readonly sentSegments: { text: string; endsAtCharacter: number }[] = [];
  private sentCharacters = 0;
  private hasUnflushedText = false;
  private playback: PlaybackStream | null = null;
  private receivedAudioSeconds = 0;
  private readonly firstAudioTimer = new Timer();
  private readonly stallTimer = new Timer();

  constructor(
    readonly providerId: ExpressiveSpeechProviderId,
    private readonly reader: ReplyReader,
    private readonly host: LiveUtteranceHost,
  ) {
    this.session = new LiveSpeechSession(providerId, {
      onAudio: (pcm16Data) => this.play(pcm16Data),
      onDone: () => this.endLive(false),
      onError: (error) => this.fail(error),
    });
  }

  append(text: string): void {
    const { sentences, clauses, rest } = takeLiveChunks(this.unsentText + text);
    this.unsentText = rest;
    if (sentences !== '') {
      // The clauses and the rest go along only as a look ahead for the reader. The flush comes
      // before the clauses are sent, so whole sentences are spoken at once while clauses wait for
      // the next flush.
      this.sendLiveChunk(sentences, clauses + rest);
      this.flushLive();
    }
    this.sendLiveChunk(clauses);
  }

  endLine(): void {
    this.sendLiveChunk(this.unsentText);
    this.unsentText = '';
    this.flushLive();
  }

  finish(): void {
    this.endLine();
    // Without a playback nothing speakable was sent, so there is no sound to wait for and the
    // connection is closed at once.
    if (!this.playback) {
      this.close();
      return;
    }
    this.session.end();
    this.watchForStall();
  }

  close(): void {
    this.firstAudioTimer.stop();
    this.stallTimer.stop();
    this.session.close();
    this.host.onClosed();
  }

  private sendLiveChunk(rawChunk: string, upcoming = ''): void {
    const text = voiceTextFor(this.providerId, this.reader.read(rawChunk, upcoming));
    if (text.trim() === '') return;
    // Voice cues are sent with the text but left out of the count, since the tally is compared
    // with spoken characters.
    const spokenLength = spokenLengthOf(stripVoiceCues(text));
    this.sentCharacters += spokenLength;
    this.sentSegments.push({ text: rawChunk, endsAtCharacter: this.sentCharacters });
    if (spokenLength > 0) {
      this.hasUnflushedText = true;
      // Reserved once, by the first piece with something to say; a piece of nothing but cues takes
      // no place in the playback.
      this.playback ??= this.host.reserveLivePlayback();
    }
    this.session.sendText(text);
  }

  private flushLive(): void {
    if (!this.hasUnflushedText) return;
    this.hasUnflushedText = false;
    this.session.flush();
    // Later flushes do not restart the timer, so the wait counts from the first one, and after the
    // first sound it is never started again.
    if (this.receivedAudioSeconds > 0 || this.firstAudioTimer.isRunning) return;
    this.firstAudioTimer.start(firstAudioTimeoutMs, () => this.timeOut());
  }

  private watchForStall(): void {
    this.stallTimer.start(stallTimeoutMs, () => this.timeOut());
  }

  private timeOut(): void {
    this.fail(new LiveSpeechError('TIMEOUT', 'No audio arrived in time'));
  }

  private play(pcm16Data: Uint8Array): void {
    if (!this.playback) return;
    this.firstAudioTimer.stop();
    // The timer runs only after finish, and each piece of sound then renews it. Before that a
    // silence may just mean that the reply is still being written.
    if (this.stallTimer.isRunning) this.watchForStall();
    this.receivedAudioSeconds += pcm16Data.byteLength / bytesPerSample / cloudSpeechSampleRate;
    this.playback.append(pcm16Data);
  }

  private endLive(hasFailed: boolean): void {
    // The session is closed first, so no more sound can reach the playback once it has been ended.
    // The host therefore gets onClosed before the playback ends.
    this.close();
    this.playback?.end(hasFailed);
  }

  private fail(error: LiveSpeechError): void {
    const heardCharacters = this.receivedAudioSeconds * estimatedCharactersPerSecond;
    // A piece heard in part counts as unheard and is returned whole. With ends at 20, 50 and 70
    // and 2 seconds received, the mark is 30, so the second and third pieces come back, followed
    // by the unsent text.
    const unheardSegments = this.sentSegments.filter(({ endsAtCharacter }) => endsAtCharacter > heardCharacters);
    // The host learns of the failure before onClosed and before the playback ends, while this
    // utterance is still in place.
    this.host.onFailure({
      error,
      wasTextSent: this.sentSegments.length > 0,
      wasHeard: this.receivedAudioSeconds > 0,
      unheardText: unheardSegments.map(({ text }) => text).join('') + this.unsentText,
    });
    this.endLive(true);
  }
}
