import { EventEmitter } from 'node:events';
import { type DeskFrame, type DeskLiveState, idleDeskLiveState } from '@common/desk/deskLive';
import { secondMs } from '@common/durations';
import { accountService } from '@main/shell/cloud/accountService';
import { placeErrorText } from '@main/shell/cloud/cloudErrors';
import { normalClosure, openCloudSocket } from '@main/shell/cloud/cloudSocket';
import { Generation } from '@main/shell/generation';
import { Timer } from '@main/shell/timing';
import { jpegDataURL, type LiveSession, livePath, requestLiveSession } from '../deskApi';
import { parseRelayMessage, stateChangesFor, waitingMessage } from './relayMessages';

/** Long enough for a Desk that has to be set up first. */
const connectTimeoutMs = 130 * secondMs;
const endTimeoutMs = 3 * secondMs;

/**
 * A take-over: the user drives the Desk's browser through the cloud's relay, one session at a time.
 * What passes through here includes passwords, so no input is ever logged or kept.
 */
export class DeskLive extends EventEmitter<{ state: [DeskLiveState]; frame: [DeskFrame] }> {
  private state = idleDeskLiveState;
  private socket: WebSocket | null = null;
  /** Moves on with every start and dismissal, so that a start can tell that it is no longer wanted. */
  private readonly generation = new Generation();
  private readonly connectTimer = new Timer();

  get currentState(): DeskLiveState {
    return this.state;
  }

  /** Settles once the cloud has accepted or refused the session; all that follows arrives as state. */
  async start(site: string, recipeId: string | null = null, page = false): Promise<void> {
    if (this.socket) this.end(null);
    this.release();
    const signal = this.generation.advance();
    this.update({ ...idleDeskLiveState, status: 'starting', site, page, message: 'Asking your Desk…' });
    try {
      const session = await requestLiveSession(site, recipeId, page);
      const accessToken = await accountService.getAccessToken();
      if (signal.aborted) return;
      if (accessToken) this.connect(session, accessToken);
      else this.fail('Sign in to Pavu first.');
    } catch (error) {
      // Nobody is looking at a take-over that was dismissed or replaced.
      if (signal.aborted) return;
      this.fail(placeErrorText(error));
      throw error;
    }
  }

  /** The user's word on how it went. The relay gets a moment to confirm it. */
  end(signedIn: boolean | null, trouble = false): void {
    const { socket } = this;
    if (socket?.readyState !== WebSocket.OPEN) {
      if (this.state.status !== 'idle') this.dismiss();
      return;
    }
    this.post({ type: 'end', signedIn, ...(trouble && { trouble }) });
    const giveUp = () => {
      if (socket === this.socket) this.update({ status: 'ended', signedIn, message: null });
      else socket.close(normalClosure);
    };
    const endTimer = setTimeout(giveUp, endTimeoutMs).unref();
    socket.addEventListener('close', () => clearTimeout(endTimer));
  }

  dismiss(): void {
    this.generation.advance();
    this.update(idleDeskLiveState);
  }

  /** Passes a `DeskLiveInput` on as it came; the relay is the judge of its fields. */
  send<Input extends { type: string }>(input: Input): void {
    if (this.state.status !== 'live' || !this.post(input)) return;
    if (input.type === 'value' && this.state.ask) this.update({ ask: null });
    if (input.type === 'report' && this.state.isReportAsked) this.update({ isReportAsked: false });
  }

  private connect({ site, recipe, deskStatus }: LiveSession, accessToken: string): void {
    const socket = openCloudSocket(livePath, 'pavu-desk-live', accessToken);
    this.socket = socket;
    socket.addEventListener('message', ({ data }) => socket === this.socket && this.handle(data));
    socket.addEventListener('error', () => socket === this.socket && this.fail("Couldn't reach Pavu Cloud's relay."));
    socket.addEventListener('close', () => socket === this.socket && this.fail(closedMessage(this.state)));
    this.connectTimer.start(connectTimeoutMs, () => this.fail(timedOutMessage(this.state)));
    this.update({ status: 'waiting', site, recipe: recipe ?? null, message: waitingMessage(deskStatus === 'awake') });
  }

  private handle(data: unknown): void {
    const message = parseRelayMessage(data);
    if (message?.type === 'ping') {
      this.post({ type: 'pong' });
    } else if (message?.type === 'frame') {
      const { width, height } = message;
      if (this.state.status === 'live') this.emit('frame', { src: jpegDataURL(message.data), width, height });
    } else if (message) {
      this.update(stateChangesFor(message));
    }
  }

  /** Gives whether the message went out. */
  private post(message: object): boolean {
    if (this.socket?.readyState !== WebSocket.OPEN) return false;
    this.socket.send(JSON.stringify(message));
    return true;
  }

  private fail(message: string): void {
    console.log(`🖥️ The take-over failed: ${message}`);
    this.update({ status: 'error', message });
  }

  /** The connection lives exactly as long as the status is "waiting" or "live". */
  private update(changes: Partial<DeskLiveState>): void {
    this.state = { ...this.state, ...changes };
    if (this.state.status === 'live') this.connectTimer.stop();
    else if (this.state.status !== 'waiting') this.release()?.close(normalClosure);
    this.emit('state', this.state);
  }

  /** From here on, nothing that the connection does touches the state. */
  private release(): WebSocket | null {
    const { socket } = this;
    this.socket = null;
    this.connectTimer.stop();
    return socket;
  }
}

function closedMessage({ status, message }: DeskLiveState): string {
  return status === 'waiting' && message ? 'The connection closed before your Desk joined.' : 'The connection closed.';
}

function timedOutMessage({ isDeskOnline }: DeskLiveState): string {
  return isDeskOnline
    ? "Your Desk is awake but didn't join. It may be running an older version; update it and try again."
    : "Your Desk didn't come online. Try again in a moment.";
}
