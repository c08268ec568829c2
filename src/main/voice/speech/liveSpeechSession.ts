/*
 * Holds one WebSocket to the live voice, with JSON messages going out and either binary sound or
 * JSON status messages coming back. What is sent before the socket opens waits in the outbox and
 * leaves in order once it does. A session ends through close(), and both the done message and a
 * failure call it before they tell the handler, so at most one of onDone and onError is ever
 * called. When the owner closes the session, neither is.
 */
import { secondMs } from '@common/durations';
import { errorMessage } from '@common/errors';
import { tryParseJson } from '@common/json';
import { cloudSpeechSampleRate } from '@common/voice/pcm';
import type { SpeechProviderId } from '@common/voice/voices';
import { accountService } from '@main/shell/cloud/accountService';
import { normalClosure, openCloudSocket } from '@main/shell/cloud/cloudSocket';
import { Timer } from '@main/shell/timing';
import { z } from 'zod';

const startTimeoutMs = 8 * secondMs;

/**
 * A missing or malformed field falls back to its default here, so a start message without a sample
 * rate counts as the expected rate. A message of an unknown type fails to parse, and receive
 * ignores it.
 */
const serverMessage = z.discriminatedUnion('type', [
  z.object({ type: z.literal('started'), sampleRate: z.number().catch(cloudSpeechSampleRate) }),
  z.object({ type: z.literal('done') }),
  z.object({
    type: z.literal('error'),
    code: z.string().catch('ERROR'),
    message: z.string().catch('The live voice failed'),
  }),
]);

export class LiveSpeechError extends Error {
  override readonly name = 'LiveSpeechError';

  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

interface LiveSpeechHandlers {
  onAudio(pcm16Data: Uint8Array): void;
  onDone(): void;
  onError(error: LiveSpeechError): void;
}

/** One connection to the live voice: text goes out and sound comes back. Once it is closed, no handler is called. */
export class LiveSpeechSession {
  private socket: WebSocket | null = null;
  private readonly outbox: string[] = [];
  private isClosed = false;
  private isStarted = false;
  private readonly startTimer = new Timer();

  constructor(
    provider: SpeechProviderId,
    private readonly handlers: LiveSpeechHandlers,
  ) {
    // No socket exists yet, so this goes into the outbox and is the first message to leave, ahead
    // of any text the owner sends right after construction.
    this.send({ type: 'start', provider, format: 'pcm' });
    // The time covers fetching the token and connecting as well, and stops only when the voice
    // says it has started or the session closes.
    this.startTimer.start(startTimeoutMs, () => this.fail('TIMEOUT', 'The live voice did not start in time'));
    this.connect().catch((error) => this.fail('CONNECT_FAILED', errorMessage(error)));
  }

  sendText(text: string): void {
    if (text !== '') this.send({ type: 'text', text });
  }

  /** Has the voice speak what it holds without waiting for more. */
  flush(): void {
    this.send({ type: 'flush' });
  }

  /** No more text follows: the voice finishes and reports that it is done. */
  end(): void {
    this.send({ type: 'end' });
  }

  close(): void {
    // Set before the socket is closed, so that the close event that follows finds fail() muted and
    // is not reported as an error.
    this.isClosed = true;
    this.startTimer.stop();
    this.socket?.close(normalClosure);
    this.socket = null;
  }

  private async connect(): Promise<void> {
    // A token that cannot be had is reported as none.
    const accessToken = await accountService.getAccessToken().catch(() => null);
    // The owner may have closed the session while the token was fetched; a socket opened now would
    // have nobody to close it.
    if (this.isClosed) return;
    if (!accessToken) return this.fail('UNAUTHORIZED', 'Not signed in');

    const socket = openCloudSocket('/voice/speech/live', 'pavu-speech', accessToken);
    this.socket = socket;
    socket.onopen = () => {
      // The loop runs without a pause, so no later message, which send() writes straight to the
      // open socket, can overtake the queued ones.
      for (const message of this.outbox.splice(0)) this.socket?.send(message);
    };
    socket.onmessage = ({ data }) => this.receive(data);
    socket.onerror = () =>
      this.fail(
        'CONNECT_FAILED',
        this.isStarted ? 'The live voice connection broke' : 'The live voice could not connect',
      );
    // A close from the other side is a failure whatever its code, unless the done message came
    // first.
    socket.onclose = ({ code }) => this.fail('CLOSED', `The live voice closed (${code})`);
  }

  private send(message: object): void {
    if (this.isClosed) return;
    if (this.socket?.readyState === WebSocket.OPEN) this.socket.send(JSON.stringify(message));
    else this.outbox.push(JSON.stringify(message));
  }

  private receive(frame: string | ArrayBuffer): void {
    if (this.isClosed) return;
    if (typeof frame !== 'string') {
      if (frame.byteLength > 0) this.handlers.onAudio(new Uint8Array(frame));
      return;
    }
    const message = serverMessage.safeParse(tryParseJson(frame)).data;
    if (message?.type === 'started') {
      this.start(message.sampleRate);
    } else if (message?.type === 'done') {
      // Closed before the handler runs, so that the socket's own close event cannot turn a
      // finished reply into an error.
      this.close();
      this.handlers.onDone();
    } else if (message?.type === 'error') {
      this.fail(message.code, message.message);
    }
  }

  private start(sampleRate: number): void {
    this.isStarted = true;
    this.startTimer.stop();
    // The samples carry no rate of their own and are counted at the expected one, so another rate
    // would falsify their length.
    if (sampleRate === cloudSpeechSampleRate) return;
    this.fail('BAD_FORMAT', `The live voice sent ${sampleRate} Hz audio, expected ${cloudSpeechSampleRate} Hz`);
  }

  private fail(code: string, message: string): void {
    // The first failure wins: a broken socket raises an error event and then a close event, and
    // only the error is reported.
    if (this.isClosed) return;
    this.close();
    this.handlers.onError(new LiveSpeechError(code, message));
  }
}
