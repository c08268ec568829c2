import { cloudSpeechSampleRate } from '@common/voice/pcm';
import { spokenLengthOf } from '@common/voice/spokenLength';
import { stripVoiceCues } from '@common/voice/voiceMarkup';

const pentatonicHertz = [196, 220, 262, 294, 330];
const loudness = 0.15;

/** The stand-in has no voice, so it hums: a note for each word, for as long as saying the word would take. */
export function hum(text: string, charactersPerSecond: number): Float32Array {
  const words = stripVoiceCues(text).match(/\S+/g) ?? [];
  return Float32Array.from(words.flatMap((word) => noteFor(word, (spokenLengthOf(word) + 1) / charactersPerSecond)));
}

function noteFor(word: string, seconds: number): number[] {
  const hertz = pentatonicHertz[(word.charCodeAt(0) + word.length) % pentatonicHertz.length] ?? 0;
  const length = Math.round(seconds * cloudSpeechSampleRate);
  return Array.from({ length }, (_, index) => {
    const phase = (2 * Math.PI * hertz * index) / cloudSpeechSampleRate;
    const swell = Math.sqrt(Math.sin((Math.PI * index) / length));
    return loudness * swell * (Math.sin(phase) + Math.sin(2 * phase) / 3);
  });
}
