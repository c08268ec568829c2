import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { dispatch, type Handlers } from '@common/handlers';
import { redactedExcerpt } from '@common/redactSecrets';
import { bytesPerSample, captureSampleRate } from '@common/voice/pcm';
import { accountService } from '@main/shell/cloud/accountService';
import { normalClosure, openCloudSocket } from '@main/shell/cloud/cloudSocket';
import { isTracing } from '@main/shell/environment';
import { Timer } from '@main/shell/timing';
import { type LiveServerMessage, type LiveTranscript, parseLiveServerMessage } from './liveMessages';
import { languageHints } from './spokenLanguages';

const startTimeoutMs = 10 * secondMs;
const maximumQueuedBytes = 3 * captureSampleRate * bytesPerSample;
const closureWithoutStatus = 1005;
const tracedCharacters = 160;
const framesPerTrace = 50;

class LiveTranscriptionError extends Error {
  override readonly name = 'LiveTranscriptionError';

  /** "TIMEOUT", "UNAUTHORIZED", "CONNECT_FAILED", "CLOSED", or a code of the server's. */
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

export interface LiveTranscriptionHandlers {
  onStarted?(): void;
  onTranscript(transcript: LiveTranscript): void;
  onUtteranceEnd(): void;
  onDone?(): void;
  onError(error: LiveTranscriptionError): void;
}

/** One socket to the cloud's live recognizer. It connects at once, and reports nothing once it has closed. */
export class LiveTranscriptionSession {
  private readonly startTimer = new Timer();
  private socket: WebSocket | null = null;
  private queue: Uint8Array[] = [];
  private bytesBeforeStart = 0;
  private framesSent = 0;
  private isStarted = false;
  private isEnding = false;
  private isClosed = false;

  private readonly messageHandlers: Handlers<LiveServerMessage> = {
    started: () => this.begin(),
    transcript: ({ type: _, ...transcript }) => this.handlers.onTranscript(transcript),
    utteranceEnd: () => this.handlers.onUtteranceEnd(),
    done: () => this.finish(),
    error: ({ code, message }) => this.fail(code, message),
  };

  constructor(
    private readonly keyterms: readonly string[],
    private readonly handlers: LiveTranscriptionHandlers,
    private readonly purpose: 'transcription' | 'whisper' = 'transcription',
  ) {
    this.startTimer.start(startTimeoutMs, () => this.fail('TIMEOUT', 'The live recogniser did not start in time'));
    this.connect().catch((error) => this.fail('CONNECT_FAILED', errorMessage(error)));
  }

  get isOpen(): boolean {
    return !this.isClosed;
  }

  get isReady(): boolean {
    return this.isStarted && this.isOpen;
  }

  /** The recognizer was so slow to start that the queue overflowed: its words would have a hole in them. */
  get hasDroppedAudio(): boolean {
    return this.bytesBeforeStart > maximumQueuedBytes;
  }

  sendAudio(frame: Uint8Array): void {
    if (this.isClosed || this.isEnding) return;
    if (this.isStarted) {
      this.sendFrame(frame);
      return;
    }
    this.bytesBeforeStart += frame.byteLength;
    if (!this.hasDroppedAudio) this.queue.push(frame);
  }

  /** No more audio: the server sends the rest of its words, then "done". */
  end(): void {
    if (this.isClosed || this.isEnding) return;
    this.isEnding = true;
    if (this.isStarted) this.sendMessage({ type: 'end' });
    else if (this.socket?.readyState !== WebSocket.OPEN) this.close();
  }

  close(): void {
    if (this.isClosed) return;
    this.isClosed = true;
    this.startTimer.stop();
    this.queue = [];
    this.socket?.close(normalClosure);
  }

  private async connect(): Promise<void> {
    // A token that cannot be had is reported as none.
    const accessToken = await accountService.getAccessToken().catch(() => null);
    if (this.isClosed) return;
    if (!accessToken) {
      this.fail('UNAUTHORIZED', 'Not signed in');
      return;
    }

    const socket = openCloudSocket('/voice/listen/live', 'pavu-listen', accessToken);
    this.socket = socket;
    socket.onopen = () => {
      trace(`socket open (protocol "${socket.protocol}")`);
      const { keyterms, purpose } = this;
      this.sendMessage({
        type: 'start',
        sampleRate: captureSampleRate,
        keyterms,
        languageHints: languageHints(),
        purpose,
      });
    };
    socket.onmessage = ({ data }) => this.receive(data);
    socket.onerror = () =>
      this.fail(
        'CONNECT_FAILED',
        this.isStarted ? 'The live recogniser connection broke' : 'The live recogniser could not connect',
      );
    socket.onclose = ({ code }) => {
      if (this.isEnding && (code === normalClosure || code === closureWithoutStatus)) this.finish();
      else this.fail('CLOSED', `The live recogniser closed (${code})`);
    };
  }

  private receive(data: unknown): void {
    if (this.isClosed || typeof data !== 'string') return;
    const message = parseLiveServerMessage(data);
    if (message?.type !== 'transcript') trace(redactedExcerpt(data, tracedCharacters));
    if (message) dispatch(this.messageHandlers, message);
  }

  private begin(): void {
    this.isStarted = true;
    this.startTimer.stop();
    for (const frame of this.queue.splice(0)) this.sendFrame(frame);
    if (this.isEnding) this.sendMessage({ type: 'end' });
    this.handlers.onStarted?.();
  }

  private finish(): void {
    if (this.isClosed) return;
    this.close();
    this.handlers.onDone?.();
  }

  private fail(code: string, message: string): void {
    if (this.isClosed) return;
    this.close();
    this.handlers.onError(new LiveTranscriptionError(code, message));
  }

  private sendFrame(frame: Uint8Array): void {
    this.socket?.send(new Uint8Array(frame));
    if (this.framesSent++ % framesPerTrace === 0) {
      trace(`${this.framesSent} frames sent (${frame.byteLength} bytes each), buffered ${this.socket?.bufferedAmount}`);
    }
  }

  private sendMessage(message: object): void {
    this.socket?.send(JSON.stringify(message));
  }
}

function trace(text: string): void {
  if (isTracing()) console.log(`🎧 live listen: ${text}`);
}
