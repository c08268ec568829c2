/*
 * Joins the microphone and, if there is one, the system audio through a limiter into a single mono
 * stream. The microphone also feeds an analyser, which gives its loudness apart from the mix. It
 * can be swapped while the output stream stays the same, so a recorder on that stream carries on.
 */
import { secondMs } from '@common/durations';
import { computeRootMeanSquare } from '@common/voice/pcm';
import type { BothSides } from '../capture/bothSides';
import { vadFrameMs } from './speechSpanTracker';

export const mixSampleRate = 48_000;

/** Keeps the sum from clipping when both sides talk at once. */
const limiterOptions = { threshold: -6, knee: 6, ratio: 8, attack: 0.003, release: 0.25 };
/** An analyser's window must be a power of two. */
const analysisWindowSamples = 2 ** Math.ceil(Math.log2((mixSampleRate * vadFrameMs) / secondMs));

export interface Mix {
  /** Both sides in one channel. */
  stream: MediaStream;
  /** The loudness of the microphone alone, just now. */
  readMicLevel(): number;
  replaceMicrophone(stream: MediaStream): void;
}

export function mixBothSides(audioContext: AudioContext, { micStream, systemStream }: BothSides): Mix {
  const limiter = new DynamicsCompressorNode(audioContext, limiterOptions);
  const destination = new MediaStreamAudioDestinationNode(audioContext, {
    channelCount: 1,
    channelCountMode: 'explicit',
    channelInterpretation: 'speakers',
  });
  limiter.connect(destination);

  // Not connected to the analyser, so the other side's voices don't count as microphone activity.
  if (systemStream) audioContext.createMediaStreamSource(systemStream).connect(limiter);

  // 48,000 samples a second over 50 ms make 2400, rounded up to 4096. That is about 85 ms, so
  // readings taken 50 ms apart overlap.
  const analyser = new AnalyserNode(audioContext, { fftSize: analysisWindowSamples });
  const frameSamples = new Float32Array(analysisWindowSamples);
  const connectMicrophone = (stream: MediaStream) => {
    const source = audioContext.createMediaStreamSource(stream);
    source.connect(limiter);
    source.connect(analyser);
    return source;
  };
  let microphone = connectMicrophone(micStream);

  return {
    stream: destination.stream,
    readMicLevel() {
      analyser.getFloatTimeDomainData(frameSamples);
      return computeRootMeanSquare(frameSamples);
    },
    replaceMicrophone(stream) {
      // Cuts the old source off from both the limiter and the analyser.
      microphone.disconnect();
      microphone = connectMicrophone(stream);
    },
  };
}
