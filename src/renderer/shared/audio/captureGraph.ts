import { captureSampleRate } from '@common/voice/pcm';
import { stopTracks } from './microphones';
// A file of its own, not inlined: the pages' content policy lets scripts come only from the app.
import processorUrl from './pcmCaptureProcessor.js?url&no-inline';

export interface Capture {
  /** Goes on with another stream, which it then owns, and releases the one before. */
  switchTo(stream: MediaStream): void;
  /** Releases the stream and the graph. No block is delivered afterwards. */
  close(): void;
}

/**
 * Delivers the stream's sound as blocks of 16 kHz mono samples; the graph does the resampling, and nothing reaches
 * the speakers. The capture owns the stream from here on, and releases it if it cannot open.
 */
export async function openCapture(stream: MediaStream, onBlock: (samples: Float32Array) => void): Promise<Capture> {
  let audioContext: AudioContext | undefined;
  let ownedStream = stream;
  const release = () => {
    stopTracks(ownedStream);
    if (audioContext) closeAudioContext(audioContext);
  };

  try {
    audioContext = new AudioContext({ sampleRate: captureSampleRate });
    await audioContext.resume();
    await audioContext.audioWorklet.addModule(processorUrl);
    const workletNode = new AudioWorkletNode(audioContext, 'pcm-capture-processor', {
      numberOfOutputs: 0,
      // System audio is stereo; mixed down, a speaker who sits on the right channel is heard too.
      channelCount: 1,
      channelCountMode: 'explicit',
    });
    const graph = audioContext;
    let source = graph.createMediaStreamSource(stream);
    source.connect(workletNode);
    workletNode.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onBlock(data);
    return {
      switchTo(next) {
        source.disconnect();
        stopTracks(ownedStream);
        ownedStream = next;
        source = graph.createMediaStreamSource(next);
        source.connect(workletNode);
      },
      close() {
        workletNode.port.onmessage = null;
        source.disconnect();
        release();
      },
    };
  } catch (error) {
    release();
    throw error;
  }
}

export function closeAudioContext(audioContext: AudioContext): void {
  // Closing fails only for a graph that is already gone.
  audioContext.close().catch(() => {});
}
