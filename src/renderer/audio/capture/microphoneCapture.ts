import type { SendAudioEvent } from '@common/voice/audioProtocol';
import { type Capture, openCapture } from '@renderer/shared/audio/captureGraph';
import { listInputDevices, openMicrophone, whenEnded } from '@renderer/shared/audio/microphones';
import { MicrophoneFeed } from './microphoneFeed';
import { pickRescueMicrophone, suitableMicrophones } from './microphoneRanking';

interface MicrophoneRequest {
  allowSilentDeviceRescue: boolean;
  /** The devices opened so far for this start, so that a chain of rescues tries each only once. */
  triedLabels: Set<string>;
}

interface MicrophoneSession {
  stream: MediaStream;
  capture: Capture;
  feed: MicrophoneFeed;
  deviceLabel: string;
}

/** The one microphone that dictation, the listeners and the microphone check take turns with. */
export class MicrophoneCapture {
  /** What is wanted: set by a start, cleared by a stop. Work done for any other request is thrown away. */
  private request: MicrophoneRequest | null = null;
  private activeMicrophoneSession: MicrophoneSession | null = null;

  constructor(private readonly send: SendAudioEvent) {}

  async start(label: string | null, allowSilentDeviceRescue = true): Promise<void> {
    if (this.request) return;
    this.request = { allowSilentDeviceRescue, triedLabels: new Set() };
    await this.open(this.request, label);
  }

  stop(): void {
    this.request = null;
    this.tearDownSession({ shouldFlushPendingAudio: true });
  }

  async reportMicrophones(): Promise<void> {
    this.send({ type: 'microphonesChanged', microphoneLabels: suitableMicrophones(await listInputLabels()) });
  }

  private async open(request: MicrophoneRequest, label: string | null): Promise<void> {
    try {
      const session = await this.openSession(request, label);
      if (this.request !== request) {
        session.capture.close();
        return;
      }
      this.activeMicrophoneSession = session;
      this.send({ type: 'microphoneStarted', microphoneLabel: session.deviceLabel });
      whenEnded(session.stream, () => void this.replaceEndedMicrophone(request, session, label));
    } catch (error) {
      if (this.request === request) this.fail(String(error));
    }
  }

  private fail(message: string): void {
    this.request = null;
    this.send({ type: 'microphoneError', message });
  }

  private async openSession(request: MicrophoneRequest, label: string | null): Promise<MicrophoneSession> {
    const stream = await openMicrophone(label);
    const deviceLabel = stream.getAudioTracks()[0]?.label.replace(/^Default - /, '') ?? 'Unknown microphone';
    request.triedLabels.add(deviceLabel);

    const rescue = () => void this.rescueFromSilentMicrophone(request, deviceLabel);
    const feed = new MicrophoneFeed(this.send, request.allowSilentDeviceRescue ? rescue : null);
    return { stream, capture: await openCapture(stream, (block) => feed.push(block)), feed, deviceLabel };
  }

  /** A conversation may be open for long, and would go deaf when a headset is switched off. */
  private async replaceEndedMicrophone(
    request: MicrophoneRequest,
    session: MicrophoneSession,
    askedLabel: string | null,
  ): Promise<void> {
    if (this.activeMicrophoneSession !== session) return;
    this.tearDownSession({ shouldFlushPendingAudio: false });
    // It would only be opened again, and end again.
    if (askedLabel === null && !session.feed.hasHeardSound) return this.fail('The microphone was disconnected');
    console.warn(`⚠️ Microphone "${session.deviceLabel}" ended, going on with the default one`);
    await this.open(request, null);
  }

  private async rescueFromSilentMicrophone(request: MicrophoneRequest, fromLabel: string): Promise<void> {
    this.tearDownSession({ shouldFlushPendingAudio: false });
    const toLabel = pickRescueMicrophone(await listInputLabels(), request.triedLabels);
    if (this.request !== request) return;
    if (!toLabel) {
      // The listeners notice by themselves that no sound comes.
      this.request = null;
      return;
    }

    console.warn(`⚠️ Microphone "${fromLabel}" is silent, switching to "${toLabel}"`);
    // The device may report another label than the one it is listed under.
    request.triedLabels.add(toLabel);
    this.send({ type: 'microphoneSwitched', fromLabel, toLabel });
    await this.open(request, toLabel);
  }

  private tearDownSession({ shouldFlushPendingAudio }: { shouldFlushPendingAudio: boolean }): void {
    if (shouldFlushPendingAudio) this.activeMicrophoneSession?.feed.flush();
    this.activeMicrophoneSession?.capture.close();
    this.activeMicrophoneSession = null;
  }
}

async function listInputLabels(): Promise<string[]> {
  try {
    return (await listInputDevices()).map((device) => device.label);
  } catch (error) {
    console.warn(`⚠️ Could not list the microphones: ${error}`);
    return [];
  }
}
