/*
 * Maps the speech commands onto one `SpeechPlayer`, so that stop, hold and release act on the same
 * player that the speech was given to. Kokoro synthesis is passed in as a function, which lets the
 * player be tested without a model.
 */
import type { Handlers } from '@common/handlers';
import type { SendAudioEvent, SpeechCommand } from '@common/voice/audioProtocol';
import { synthesizeWithKokoro } from '../models/kokoroVoice';
import { SpeechPlayer } from './speechPlayer';

export function speechHandlers(send: SendAudioEvent): Handlers<SpeechCommand> {
  const player = new SpeechPlayer(send, synthesizeWithKokoro);
  return {
    enqueueSpeech: (command) => {
      // The two forms of this command differ in their fields: encoded audio is decoded, while text
      // is synthesized with the given voice.
      if ('audioData' in command) player.enqueueEncodedSpeech(command.utteranceId, command.audioData);
      else player.enqueueKokoroSpeech(command.utteranceId, command.text, command.voiceId);
    },
    beginSpeechStream: (command) => player.beginStream(command.utteranceId, command),
    appendSpeechStream: ({ utteranceId, pcm16Data }) => player.appendToStream(utteranceId, pcm16Data),
    endSpeechStream: ({ utteranceId, hasFailed }) => player.endStream(utteranceId, hasFailed),
    stopSpeech: () => player.stop(),
    holdSpeech: () => player.hold(),
    releaseSpeech: () => player.release(),
  };
}
