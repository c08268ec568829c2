import type { AudioCommand, AudioEvent } from '@common/voice/audioProtocol';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';

type MicrophoneOptions = Omit<Extract<AudioCommand, { type: 'startMicrophone' }>, 'type'>;

/** One user's hold on the audio page's microphone. It only ever stops a microphone that it started. */
export class MicrophoneLease {
  private isRunning = false;

  /** `onAudioEvent` hears the audio page while the lease is held. */
  constructor(private readonly onAudioEvent?: (event: AudioEvent) => void) {}

  get isMicrophoneRunning(): boolean {
    return this.isRunning;
  }

  start(options: MicrophoneOptions): void {
    if (this.isRunning) return;
    this.isRunning = true;
    if (this.onAudioEvent) audioWindowBridge.on('audioEvent', this.onAudioEvent);
    void audioWindowBridge.send({ type: 'startMicrophone', ...options });
  }

  stop(): void {
    if (!this.isRunning) return;
    this.isRunning = false;
    if (this.onAudioEvent) audioWindowBridge.off('audioEvent', this.onAudioEvent);
    void audioWindowBridge.send({ type: 'stopMicrophone' });
  }
}
