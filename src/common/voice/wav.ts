/*
 * Builds a WAV file in memory by joining little-endian header fields and the sample bytes. Float
 * samples are first converted to 16-bit PCM and then take the same path.
 */
import { bytesPerSample, convertFloatSamplesToPCM16, joinChunks } from './pcm';

export const wavHeaderBytes = 44;

const formatChunkBytes = 16;
const integerFormat = 1;
const channelCount = 1;

/** A mono 16-bit WAV file around the samples. */
export function buildWAVFromPCM16(pcm16Data: Uint8Array, sampleRate: number): Uint8Array<ArrayBuffer> {
  // The order and widths of the fields are the format itself. The first size leaves out the 8
  // bytes up to its own end: 8 data bytes give 36 + 8 = 44.
  return joinChunks([
    tag('RIFF'),
    uint32(wavHeaderBytes - 8 + pcm16Data.byteLength),
    tag('WAVE'),
    tag('fmt '),
    uint32(formatChunkBytes),
    uint16(integerFormat),
    uint16(channelCount),
    uint32(sampleRate),
    uint32(sampleRate * bytesPerSample),
    uint16(bytesPerSample),
    uint16(bytesPerSample * 8),
    tag('data'),
    uint32(pcm16Data.byteLength),
    pcm16Data,
  ]);
}

export function encodeWav(samples: Float32Array, sampleRate: number): Uint8Array<ArrayBuffer> {
  return buildWAVFromPCM16(convertFloatSamplesToPCM16(samples), sampleRate);
}

function tag(name: string): Uint8Array {
  return Uint8Array.from(name, (letter) => letter.charCodeAt(0));
}

/**
 * The array keeps the low 8 bits of each entry, so no masking is needed.
 */
function uint16(value: number): Uint8Array {
  return Uint8Array.of(value, value >>> 8);
}

function uint32(value: number): Uint8Array {
  return Uint8Array.of(value, value >>> 8, value >>> 16, value >>> 24);
}
