import type { AudioCommand, AudioEvent } from '@common/voice/audioProtocol';
import { convertFloatSamplesToPCM16 } from '@common/voice/pcm';
import { audioWindowBridge } from '@main/shell/windows/audioWindowBridge';
import { onTestFinished, vi } from 'vitest';

const samplesPerChunk = 1600;

/** `count` chunks of 100 ms whose loudness and peak are both `level`. */
export function soundChunks(level: number, count: number): Uint8Array[] {
  return Array.from({ length: count }, () => convertFloatSamplesToPCM16(new Float32Array(samplesPerChunk).fill(level)));
}

/** Takes the audio page's place for the running test: it keeps the commands, and the test sends the events. */
export function installFakeAudioPage() {
  const commands: AudioCommand[] = [];
  vi.spyOn(audioWindowBridge, 'send').mockImplementation(async (command) => void commands.push(command));
  onTestFinished(() => void audioWindowBridge.removeAllListeners());
  const emit = (event: AudioEvent) => void audioWindowBridge.emit('audioEvent', event);

  return {
    commands,
    emit,
    crash: () => void audioWindowBridge.emit('crashed', 'The audio engine stopped unexpectedly'),
    finishLoading: () => void audioWindowBridge.emit('loaded'),
    commandsOf: <Type extends AudioCommand['type']>(type: Type) =>
      commands.filter((command): command is Extract<AudioCommand, { type: Type }> => command.type === type),
    /** The microphone hears `count` chunks at `level`. */
    hear(level: number, count: number): void {
      for (const pcm16Data of soundChunks(level, count)) emit({ type: 'microphoneChunk', pcm16Data });
    },
  };
}
