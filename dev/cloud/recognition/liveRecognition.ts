/*
 * Serves speech recognition over a socket with lines from a script. A start message opens the
 * session; after it, binary chunks go through the speech detector, which tells whether to wait,
 * guess or settle. Guesses only peek at the coming line, while settling takes it from the script.
 * An end message settles what is left and closes the socket.
 */
import { tryParseJson } from '@common/json';
import { bytesPerSample, captureSampleRate } from '@common/voice/pcm';
import { spokenLanguageCodes } from '@common/voice/spokenLanguages';
import { sleep } from '@main/shell/timing';
import { SpeechDetector } from '@main/voice/listening/speechDetector';
import type { WebSocket } from 'ws';
import { z } from 'zod';
import { peekLine, type ReceivedSpeech, type Recognizer, remember, takeLine } from './recognizer';

/** Six quiet chunks are the tail that a call's speech gate lets through. */
const speechLimits = { speechEndSilenceChunks: 6, maximumUtteranceChunks: Infinity };
/**
 * Every third chunk with sound reveals one more word.
 */
const chunksPerWord = 3;

export const vocabularySchema = z.strictObject({
  keyterms: z.array(z.string().min(1)).max(50),
  languageHints: z.array(z.enum(spokenLanguageCodes)).min(1).max(4),
});

const clientMessageSchema = z.discriminatedUnion('type', [
  vocabularySchema.extend({
    type: z.literal('start'),
    sampleRate: z.literal(captureSampleRate),
    purpose: z.enum(['transcription', 'whisper']),
  }),
  z.strictObject({ type: z.literal('end') }),
]);

/** One recognition socket. While there is sound the next line comes out word by word, and a pause settles it. */
export class LiveRecognition {
  private readonly detector = new SpeechDetector(speechLimits);
  /**
   * Null until the start message, and so also the sign that audio and an end message may come.
   */
  private speech: ReceivedSpeech | null = null;
  /**
   * Counts chunks with sound since the last settling; quiet ones that the detector answers with
   * waiting are left out.
   */
  private chunksInUtterance = 0;
  private hasSettledWords = false;

  constructor(
    private readonly socket: WebSocket,
    private readonly state: Recognizer,
  ) {}

  serve(): void {
    // Text messages can arrive as bytes too, so only isBinary tells audio from commands.
    this.socket.on('message', (data, isBinary) => {
      if (isBinary && data instanceof Uint8Array) this.hear(data);
      else this.obey(data.toString());
    });
  }

  private obey(text: string): void {
    // A message that does not fit the schema gives undefined here and ends in the refusal, as does
    // a second start.
    const message = clientMessageSchema.safeParse(tryParseJson(text)).data;
    if (message?.type === 'start' && !this.speech) this.start(message);
    else if (message?.type === 'end' && this.speech) void this.end();
    else this.refuse(`Unexpected message: ${text}`);
  }

  private start({ purpose, keyterms, languageHints }: Omit<ReceivedSpeech, 'via' | 'chunks'>): void {
    const socket = {
      isOpen: true,
      // Words said this way pass through settle, so they count as settled words and take nothing
      // from the script.
      say: (text: string) => this.settle(text),
      send: (message: object) => this.send(message),
    };
    this.socket.on('close', () => {
      socket.isOpen = false;
    });
    this.speech = { via: 'live', purpose, keyterms, languageHints, chunks: [], socket };
    // The same object is remembered, so chunks pushed later and the change of isOpen show up
    // there.
    remember(this.state, this.speech);
    this.send({ type: 'started' });
  }

  private hear(chunk: Uint8Array): void {
    if (!this.speech || chunk.byteLength % bytesPerSample !== 0) {
      this.refuse('Audio must follow the start message and hold whole samples');
      return;
    }
    this.speech.chunks.push(chunk);

    const { type } = this.detector.push(chunk);
    if (type === 'waiting') return;
    if (type === 'ended') this.settleUtterance();
    else if (++this.chunksInUtterance % chunksPerWord === 0) this.guess();
  }

  private guess(): void {
    // The sixth chunk gives 6 / 3 = 2 words, so "What can you do?" appears as "What can". From the
    // twelfth on the whole line is sent.
    if (!this.hasLine) return;
    const text = peekLine(this.state)
      .split(' ', this.chunksInUtterance / chunksPerWord)
      .join(' ');
    this.send({ type: 'transcript', text, isFinal: false, speechFinal: false });
  }

  /** A speaker who draws breath does not get the default line twice. */
  private get hasLine(): boolean {
    return this.state.script.length > 0 || !this.hasSettledWords;
  }

  private settleUtterance(): void {
    // Without sound since the last pause no line is used up, as when the end follows a settled
    // utterance.
    if (this.chunksInUtterance > 0 && this.hasLine) this.settle(takeLine(this.state));
    this.chunksInUtterance = 0;
  }

  private settle(text: string): void {
    this.hasSettledWords = true;
    this.send({ type: 'transcript', text, isFinal: true, speechFinal: true, confidence: this.state.confidence });
    this.send({ type: 'utteranceEnd' });
  }

  private async end(): Promise<void> {
    // Chunks that arrive during this wait still count towards the last utterance.
    if (this.state.finalWordsDelayMs > 0) await sleep(this.state.finalWordsDelayMs);
    this.settleUtterance();
    this.send({ type: 'done' });
    this.socket.close(1000);
  }

  private refuse(message: string): void {
    // The error must go out before the socket closes with 1008, the code for a policy violation.
    this.send({ type: 'error', code: 'VALIDATION_FAILED', message });
    this.socket.close(1008);
  }

  private send(message: object): void {
    this.socket.send(JSON.stringify(message));
  }
}
