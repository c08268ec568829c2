import type { AudioCommand, AudioEvent } from '@common/voice/audioProtocol';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';

type MicrophoneOptions = Omit<Extract<AudioCommand, { type: 'startMicrophone' }>, 'type'>;

/**
 * One user's hold on the audio page's microphone. It only ever stops a microphone that it started. A crash of the page
 * is a microphone error, and a lease that is kept through it gets its microphone back with the new page.
 */
export class MicrophoneLease {
  private options: MicrophoneOptions | null = null;

  /** `onAudioEvent` hears the audio page while the lease is held. */
  constructor(private readonly onAudioEvent: (event: AudioEvent) => void = () => {}) {}

  get isMicrophoneRunning(): boolean {
    return this.options !== null;
  }

  start(options: MicrophoneOptions): void {
    if (this.options) return;
    this.options = options;
    audioWindowBridge.on('audioEvent', this.onAudioEvent).on('crashed', this.reportCrash).on('loaded', this.open);
    this.open();
  }

  stop(): void {
    if (!this.options) return;
    this.options = null;
    audioWindowBridge.off('audioEvent', this.onAudioEvent).off('crashed', this.reportCrash).off('loaded', this.open);
    void audioWindowBridge.send({ type: 'stopMicrophone' });
  }

  private readonly open = (): void => {
    if (this.options) void audioWindowBridge.send({ type: 'startMicrophone', ...this.options });
  };

  private readonly reportCrash = (message: string): void => this.onAudioEvent({ type: 'microphoneError', message });
}
