/*
 * Checks the sound itself: microphone audio going out, answers coming back through the
 * loudspeaker, the fallbacks between voices, meeting recordings, and speech handled on this
 * machine. Tests script the recognizer, brain or voice, make Pavu listen or speak, then compare
 * what these received and what the speaker was given, in places down to single samples.
 * `untilSilent` is awaited between turns, so that one answer's speech has ended before the next
 * begins.
 */
import { sum } from '@common/numbers';
import {
  convertFloatSamplesToPCM16,
  convertPCM16ToFloatSamples,
  joinChunks,
  rootMeanSquareOfPCM16,
} from '@common/voice/pcm';
import { standInApiKeys } from '@dev/cloud/brain/brainRoutes';
import { standInBrain } from '@dev/cloud/brain/standInBrain';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { hum } from '@dev/cloud/speech/hum';
import { startStandInCloud } from '@dev/cloud/standInCloud';
import { Loudspeaker } from '@dev/harness/loudspeaker';
import { replaceModels } from '@dev/harness/replaceModels';
import type { RunningPavu } from '@dev/harness/runningPavu';
import { serveTinyModels, tinyVoiceSample } from '@dev/harness/tinyModelHub';
import { waitFor } from '@dev/harness/waitFor';
import { expect, needs, test } from './fixtures';

const question = 'Where is the send button?';
const speechLoudness = 0.05;
/**
 * 100 ms of 16-bit mono sound at 16 kHz: 1,600 samples of 2 bytes make 3,200 bytes.
 */
const bytesPerChunk = 3200;

/** With early answers off, each press is exactly one turn. */
const env = { PAVU_EARLY_TURN: '0' };
test.use({ pavuOptions: { env, desktop: { isReducedMotion: true } } });

const isSpeech = (chunk: Uint8Array) => rootMeanSquareOfPCM16(chunk) > speechLoudness;
const untilSilent = (pavu: RunningPavu) => pavu.waitForState(({ voiceState }) => voiceState === 'idle');

test('speech goes out in chunks of 100 ms, and a socket that drops half-way loses none', async ({ pavu, cloud }) => {
  needs('speech');
  const { received } = Object.assign(cloud.stateOf(recognizer), { defaultLine: question });
  cloud.stateOf(cloudVoice).charactersPerSecond = 300;
  const speakOn = async (socket: number) => {
    await waitFor('the live recognizer', () => received[socket]);
    await pavu.speak(question);
    return waitFor('speech to arrive', () => received[socket]?.chunks.some(isSpeech) && received[socket].chunks);
  };

  const live = await pavu.turnStartedBy(() => pavu.holdShortcut(() => speakOn(0)));
  expect(live.userText).toBe(question);
  expect(received).toMatchObject([{ via: 'live', keyterms: expect.arrayContaining(['Pavu']), languageHints: ['en'] }]);
  expect(new Set(received[0]?.chunks.map((chunk) => chunk.byteLength))).toEqual(new Set([bytesPerChunk]));
  await untilSilent(pavu);

  const uploaded = await pavu.turnStartedBy(() =>
    pavu.holdShortcut(async () => {
      await speakOn(1);
      cloud.dropSockets();
      await pavu.waitForLog('Live push-to-talk failed');
      cloud.stateOf(recognizer).defaultLine = `${question} And the reply button?`;
      await pavu.speak('And the reply button?');
    }),
  );
  expect(uploaded.userText).toBe(`${question} And the reply button?`);
  expect(received.map(({ via }) => via)).toEqual(['live', 'live', 'upload']);
  // The upload must begin with the very bytes the lost socket received and go on with the words
  // spoken after it.
  const beforeDrop = joinChunks(received[1]?.chunks ?? []);
  const clip = joinChunks(received[2]?.chunks ?? []);
  expect(Buffer.from(clip.subarray(0, beforeDrop.length)).equals(beforeDrop)).toBe(true);
  // The limit falls to 0.05 / 5 = 0.01 because this averages over the whole remainder, pauses
  // included, and not over one chunk of speech.
  expect(rootMeanSquareOfPCM16(clip.subarray(beforeDrop.length))).toBeGreaterThan(speechLoudness / 5);
});

test('an answer plays in order and without gaps, its caption follows, and Escape silences it', async ({
  pavu,
  cloud,
}) => {
  const opening = 'tides come from the moon. ';
  const answer = `${opening}${'the sea leans toward it while the earth turns underneath. '.repeat(12)}that is all.`;
  cloud.stateOf(standInBrain).answer(/tides/, answer);
  const loudspeaker = await Loudspeaker.of(pavu);
  const voice = cloud.stateOf(cloudVoice);

  await pavu.hear('why are there tides');
  const { captionText: first } = await pavu.waitForState(({ captionText }) => captionText !== '');
  // A caption may not run ahead of the sound: by the time the first one shows, the loudspeaker
  // must have been given pieces.
  expect(await loudspeaker.pieces()).not.toEqual([]);
  const { captionText: later } = await pavu.waitForState(({ captionText }) => captionText.length > first.length);
  expect(answer).toContain(later.replace('…', ''));
  expect(later).not.toContain('that is all');

  await expect.poll(() => voice.spoken.map(({ text }) => text).join('')).toBe(answer);
  // Rebuilds what the voice sent by humming each spoken text again at the same speed. The trip
  // through PCM16 and back gives the samples the rounding of that format, which the exact
  // comparison below needs.
  const voiced = joinChunks(
    voice.spoken.map(({ text }) => convertFloatSamplesToPCM16(hum(text, voice.charactersPerSecond))),
  );
  const samples = convertPCM16ToFloatSamples(voiced);
  await expect.poll(async () => sum((await loudspeaker.pieces()).map(({ length }) => length))).toBe(samples.length);

  // `offset` counts the samples consumed so far. If the first piece has 4,800 samples, the second
  // must begin with `samples[4800]`, so a lost or swapped piece shifts the comparison.
  let offset = 0;
  let previousEnd = 0;
  for (const piece of await loudspeaker.pieces()) {
    expect(piece.firstSample).toBe(samples[offset]);
    // A busy machine can make the speaker run dry. Whatever came in time must join on exactly.
    if (piece.scheduledAt < previousEnd) expect(piece.startsAt).toBeCloseTo(previousEnd, 6);
    offset += piece.length;
    previousEnd = piece.startsAt + piece.duration;
  }

  await pavu.display().keyboard.press('Escape');
  await pavu.waitForState(({ voiceState, captionText }) => voiceState === 'idle' && captionText === '');
  await expect.poll(async () => (await loudspeaker.pieces()).every(({ endedAt }) => endedAt !== null)).toBe(true);
  // `previousEnd` is now when the last piece would have finished. Ending over a second earlier
  // shows that Escape cut it off and that it did not simply play out.
  expect((await loudspeaker.pieces()).at(-1)?.endedAt).toBeLessThan(previousEnd - 1);
});

test('a failing voice steps down from live to sentences to this machine, and stays there', async ({ pavu, cloud }) => {
  const brain = cloud.stateOf(standInBrain);
  const voice = cloud.stateOf(cloudVoice);
  voice.charactersPerSecond = 300;
  const models = await replaceModels(pavu, { transcript: '' });
  const answerAloud = async (answer: string) => {
    brain.answer(new RegExp(`say ${answer}`), answer);
    await pavu.ask(`say ${answer}`);
    await untilSilent(pavu);
  };
  const requests = () => cloud.traffic.received('* /voice/speech*').map(({ path }) => path);

  // The answer is held back until the socket has been refused, so that no words were lost to it.
  cloud.traffic.fail('GET /voice/speech/live', 503);
  const refused = pavu.waitForLog('Live voice failed before speaking, speaking sentence by sentence for 5 min');
  cloud.traffic.intercept('POST /brain/*', (_, proceed) => refused.then(proceed));
  await answerAloud('the first answer.');
  expect(voice.spoken).toMatchObject([{ via: 'stream', text: 'the first answer.' }]);

  cloud.traffic.fail('POST /voice/speech', 503);
  await answerAloud('the second answer.');
  expect(pavu.log).toContain('Cloud voice failed, using Pavu Voice for 2 min');

  await answerAloud('the third answer.');
  expect(await models.synthesized()).toEqual(['the second answer.', 'the third answer.']);
  // The first answer tries the socket and then a sentence, the second tries a sentence and fails,
  // and the third asks the cloud for nothing. That makes three requests, and shows that a step
  // down is remembered between turns.
  expect(requests()).toEqual(['/voice/speech/live', '/voice/speech', '/voice/speech']);
});

test('a meeting is recorded as a WebM file that decodes, with both sides in it', async ({ pavu, cloud }) => {
  needs('speech');
  await pavu.send({ type: 'startMeetingNotes' });
  await pavu.waitForState(({ meetings }) => meetings.recording.phase === 'recording');
  await pavu.speak('Shall we move the launch to Friday, or keep it on Monday?');
  await pavu.speak('Friday is better for us, since the figures arrive on Thursday.', 'system');
  await pavu.send({ type: 'stopMeetingNotes' });

  const { body, headers } = await cloud.traffic.waitForRequest('POST /meetings');
  // The original headers go along because they hold the multipart boundary, without which
  // `formData` cannot split the body.
  const form = await new Response(body instanceof Uint8Array ? new Uint8Array(body) : null, { headers }).formData();
  const file = await new Response(form.get('audio')).bytes();
  expect(Buffer.from(file.subarray(0, 64)).includes('webm')).toBe(true);
  expect(form.get('isSystemAudioCaptured')).toBe('true');
  // The latest moment of microphone speech, in seconds: flattened, `[[0.5, 1.2], [2, 3.4]]` gives
  // 3.4.
  const mySpeechEnd = Math.max(...JSON.parse(String(form.get('micActivity'))).flat());

  // Decoded inside a window because Node has no `AudioContext`. The function runs there without
  // this scope, so the bytes and the time travel as plain arguments.
  const sound = await (await pavu.frame('audio')).evaluate(
    async ({ bytes, mySpeechEnd }) => {
      const decoded = await new AudioContext().decodeAudioData(Uint8Array.from(bytes).buffer);
      const peakOf = (part: Float32Array) => part.reduce((peak, sample) => Math.max(peak, sample), 0);
      const samples = decoded.getChannelData(0);
      // The two sides are split by time, with a second left out between them. If my speech ends at
      // 3.4, the first part stops there and the other side is measured from 4.4 on.
      return {
        channels: decoded.numberOfChannels,
        seconds: decoded.duration,
        myPeak: peakOf(samples.subarray(0, mySpeechEnd * decoded.sampleRate)),
        theirPeak: peakOf(samples.subarray((mySpeechEnd + 1) * decoded.sampleRate)),
      };
    },
    { bytes: [...file], mySpeechEnd },
  );
  expect(sound.channels).toBe(1);
  expect(sound.seconds).toBeGreaterThan(5);
  // The smaller peak has to pass, so neither side can be missing from the mix.
  expect(Math.min(sound.myPeak, sound.theirPeak)).toBeGreaterThan(0.2);
});

const personalTest = test.extend({ cloudWay: 'personal' });

personalTest('with an own key and no service, Pavu hears and speaks on this machine', async ({ startPavu }) => {
  needs('speech');
  // A second cloud plays the vendor whose key is used. It is started by hand, so `finally` closes
  // it even when a check fails.
  const vendor = await startStandInCloud({ way: 'demo' });
  try {
    vendor.stateOf(standInBrain).answer(/sound/, 'right, the volume is at 40%. i can raise it to 60.');
    const pavu = await startPavu({ env: { ...env, PAVU_VENDOR_BASE_URL: vendor.webBaseURL } });
    await pavu.send({ type: 'setPreferredBrain', brainId: 'anthropic-key' });
    await pavu.bridge('saveApiKey', 'anthropic', standInApiKeys.anthropic);
    // The transcript has "Pavo" where the turn below must have "Pavu", so the correction of a
    // misheard name is covered too.
    const models = await replaceModels(pavu, { transcript: 'Hey Pavo, how loud is the sound?' });
    await pavu.waitForState(({ isVoicePreparing }) => !isVoicePreparing);
    const loudspeaker = await Loudspeaker.of(pavu);

    const turn = await pavu.turnStartedBy(() => pavu.holdShortcut(() => pavu.speak('how loud is the sound')));
    await untilSilent(pavu);
    expect(turn).toMatchObject({ outcome: 'answered', userText: 'Hey Pavu, how loud is the sound?' });
    expect(await models.loudestClip()).toBeGreaterThan(0.2);
    // Each sentence is synthesized by itself, with figures written out for the voice: "40%"
    // becomes "40 percent" and "60" becomes "sixty".
    expect(await models.synthesized()).toEqual(['right, the volume is at 40 percent.', 'i can raise it to sixty.']);
    expect((await loudspeaker.pieces()).filter(({ endedAt }) => endedAt !== null)).toHaveLength(2);
  } finally {
    await vendor.close();
  }
});

personalTest('the model runtime that ships with Pavu needs nothing but the files of the models', async ({ pavu }) => {
  needs('speech');
  await serveTinyModels(pavu);
  const loudspeaker = await Loudspeaker.of(pavu);
  const turn = await pavu.turnStartedBy(() => pavu.holdShortcut(() => pavu.speak('hello')));
  // At least two words are needed; a single "hello" does not match.
  expect(turn.userText).toMatch(/^hello( hello)+$/);
  const sound = await waitFor('the voice', async () => (await loudspeaker.pieces())[0]);
  expect(sound.firstSample).toBe(tinyVoiceSample);
});
