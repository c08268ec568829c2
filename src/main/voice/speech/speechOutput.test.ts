/*
 * Drives SpeechOutput from both ends: text goes in through its public methods, and results are
 * read from the commands that reached the fake audio page and the texts that the cloud voice was
 * asked to speak. The suites follow the three routes a reply can take, which are device sentences,
 * cloud sentences and one live stream for the whole reply, and the falls from one to the next.
 * Cloud, page and speech are made anew before each test, so utterance ids start at 1. Tests emit
 * the page's reports themselves when speech has to start or drain.
 */
import { minuteMs } from '@common/durations';
import { bytesPerSample, cloudSpeechSampleRate } from '@common/voice/pcm';
import type { SpeechProviderId } from '@common/voice/voices';
import { type CloudVoice, cloudVoice } from '@dev/cloud/speech/cloudVoice';
import { eventually } from '@dev/testing/eventually';
import { installFakeAudioPage } from '@dev/testing/fakes/fakeAudioPage';
import { signedInCloud, type TestCloud } from '@dev/testing/signedInCloud';
import { accountService } from '@main/shell/cloud/accountService';
import { remoteConfigService } from '@main/shell/cloud/remoteConfigService';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { pinSpokenLanguage } from '../recognition/spokenLanguages';
import { SpeechOutput } from './speechOutput';

let cloud: TestCloud;
let voice: CloudVoice;
let speech: SpeechOutput;
let page: ReturnType<typeof installFakeAudioPage>;

/**
 * Clips travel in the same command but carry audio data instead of text, so they are left out. The
 * fallback text of a cloud stream is not counted here either.
 */
const onDevice = () => page.commandsOf('enqueueSpeech').flatMap((command) => ('text' in command ? [command.text] : []));
const inCloud = (via: string) => voice.spoken.filter((spoken) => spoken.via === via).map(({ text }) => text);
/**
 * Counts every end since the command list was last emptied, failed ones included. A stream cut off
 * by a stop never adds to it, because its id is forgotten before it could end.
 */
const streamsEnded = (count: number) =>
  eventually(() => expect(page.commandsOf('endSpeechStream')).toHaveLength(count));

/**
 * Leaves the reply open. The provider has to be set first, since beginUtterance decides there and
 * then whether to open a live voice.
 */
function write(providerId: SpeechProviderId, ...pieces: string[]): void {
  speech.providerId = providerId;
  speech.beginUtterance();
  for (const piece of pieces) speech.appendText(piece);
}

function say(providerId: SpeechProviderId, ...pieces: string[]): void {
  write(providerId, ...pieces);
  speech.finishUtterance();
}

beforeEach(async () => {
  cloud = await signedInCloud();
  voice = cloud.stateOf(cloudVoice);
  voice.pieceDelayMs = 0;
  page = installFakeAudioPage();
  speech = new SpeechOutput('kokoro', 'af_heart');
  // Without this, effectiveProviderId is 'kokoro' whatever provider a test picks.
  speech.isCloudVoiceEntitled = true;
});

afterEach(() => {
  speech.stop();
  // Also undoes the setSystemTime calls, which would otherwise shift the clock for later tests.
  vi.useRealTimers();
});

describe('on the device', () => {
  test('a reply starts on its first clause and is spoken in plain words', () => {
    speech.isCloudVoiceEntitled = false;
    // The missing entitlement overrides 'fish'. Only the first chunk may be cut at a comma, so the
    // one after "a lot" does not split. The price arrives in two pieces and is read whole, and the
    // closing cue leaves an empty caption, which is dropped.
    say('fish', '[warm] Okay so here is **the** thing, it', ' costs a lot, about $1,2', '50 today. [laughs]');
    expect(onDevice()).toEqual([
      'Okay so here is the thing,',
      'it costs a lot, about one thousand two hundred fifty dollars today.',
    ]);
  });

  test('digits are left to the voice once another language is chosen', () => {
    pinSpokenLanguage('es');
    say('kokoro', 'cayó en 1453.');
    expect(onDevice()).toEqual(['cayó en 1453.']);
  });

  test('an opening number is read in the script that follows, and a mark alone is not spoken', () => {
    // The last piece comes after its sentence was queued. Its caption is punctuation alone, so
    // enqueueSentence skips it.
    say('kokoro', '1453. ', '他说：「好的。就这样吧。', '」');
    expect(onDevice()).toEqual(['1453.', '他说：「好的。', '就这样吧。']);
  });

  test('speaking lasts from the first words until the finished reply has drained', () => {
    write('kokoro');
    expect(speech.isSpeaking).toBe(false);
    speech.appendText('Here is the first part. ');
    // The queue is now empty, but the reply is open and was already speaking, so it goes on
    // counting as speech until finishUtterance.
    page.emit({ type: 'speechQueueDrained', lastUtteranceId: 1 });
    expect(speech.isSpeaking).toBe(true);
    speech.finishUtterance();
    expect(speech.isSpeaking).toBe(false);
  });

  test('what the page says about stopped speech does not touch the speech after it', () => {
    const started = vi.fn();
    speech.on('utteranceStarted', started).speakText('The old line.');
    speech.stop();
    speech.speakText('The new line.');
    // Ids keep counting across a stop, so the new line is 2. The caption length of 1 is gone,
    // which suppresses the event, and a drain through 1 is older than the last id and is ignored.
    page.emit({ type: 'speechStarted', utteranceId: 1 });
    page.emit({ type: 'speechQueueDrained', lastUtteranceId: 1 });
    expect(speech.isSpeaking).toBe(true);
    page.emit({ type: 'speechStarted', utteranceId: 2, durationMs: 900 });
    page.emit({ type: 'speechQueueDrained', lastUtteranceId: 2 });
    expect([started.mock.calls, speech.isSpeaking]).toEqual([[[2, 13, 900]], false]);
  });

  test('a crash of the audio page ends the speech and the clips that it held', async () => {
    const clip = speech.renderKokoroClip('a', 'af_bella');
    speech.speakText('Nobody hears the end of this.');
    page.crash();
    expect([speech.isSpeaking, speech.voiceFailureSince(0)]).toEqual([false, 'The audio engine stopped unexpectedly']);
    await expect(clip).rejects.toThrow('stopped unexpectedly');
  });

  test('muting stops what is said and voices nothing more', () => {
    write('kokoro', 'Half a');
    speech.setMuted(true);
    // The stop inside setMuted has already thrown "Half a" away, so finishing finds nothing to
    // queue.
    speech.finishUtterance();
    speech.speakText('Nobody hears this.');
    speech.speakClip(new Uint8Array(4), 'Nor this.');
    expect(page.commands).toEqual([{ type: 'stopSpeech' }]);
  });

  test('each clip gets its own answer, or gives up waiting', async () => {
    vi.useFakeTimers();
    const clips = Promise.allSettled(['a', 'b', 'c'].map((text) => speech.renderKokoroClip(text, 'af_bella')));
    // Request ids follow the order of the calls. 2 is answered before 1, null means that rendering
    // failed, and 3 gets no answer at all.
    page.emit({ type: 'kokoroClipRendered', requestId: 2, wavData: Uint8Array.of(2) });
    page.emit({ type: 'kokoroClipRendered', requestId: 1, wavData: null });
    await vi.advanceTimersByTimeAsync(3 * minuteMs);
    expect(await clips).toMatchObject([
      { reason: { message: 'Kokoro clip failed' } },
      { value: Uint8Array.of(2) },
      { reason: { message: 'Kokoro clip timed out' } },
    ]);
  });
});

describe('sentence by sentence in the cloud', () => {
  // Only expressive voices receive the cues. The mood [calm] is carried into the second sentence,
  // while the whisper ends with its own words.
  test.each<[SpeechProviderId, string[]]>([
    ['deepgram', ['This is a secret.', 'Keep it well.']],
    ['fish', ['[calm] This is <whisper>a secret</whisper>.', '[calm] Keep it well.']],
    ['elevenlabs', ['[calm] This is [whispers] a secret.', '[calm] Keep it well.']],
  ])('%s gets its own dialect', async (providerId, texts) => {
    say(providerId, '[calm] This is <whisper>a secret</whisper>. Keep it well.');
    await streamsEnded(2);
    // Both sentences are requested at once and may reach the cloud in either order, hence the
    // sorting.
    expect(inCloud('stream').toSorted()).toEqual(texts.toSorted());
    expect(page.commandsOf('beginSpeechStream')).toMatchObject([
      { utteranceId: 1, fallbackText: 'This is a secret.' },
      { utteranceId: 2, fallbackText: 'Keep it well.' },
    ]);
    expect(new Set(page.commandsOf('appendSpeechStream').map(({ utteranceId }) => utteranceId))).toEqual(
      new Set([1, 2]),
    );
  });

  // The table is built before `cloud` and `voice` are assigned, so each fault is a function that
  // runs inside the test.
  test.each<[string, () => unknown]>([
    ['fish: fish voice error (502 DOWN): no', () => cloud.traffic.fail('POST *', 502, { code: 'DOWN', message: 'no' })],
    [
      'fish: fish voice sent 8000 Hz audio, expected 24000 Hz',
      () => Object.assign(voice, { announcedSampleRate: 8000 }),
    ],
  ])('the device takes over for two minutes after "%s"', async (failure, breakVoice) => {
    breakVoice();
    say('fish', 'The first line.');
    await streamsEnded(1);
    expect(page.commandsOf('endSpeechStream')).toMatchObject([{ hasFailed: true }]);
    expect([speech.voiceFailureSince(0), speech.voiceFailureSince(Date.now() + 1)]).toEqual([failure, null]);

    speech.stop();
    say('fish', 'The second line.');
    // The first line does not show up here, because the page got it as the fallback text of its
    // failed stream. The second never tries the cloud.
    expect([onDevice(), speech.activeExpressiveVoice]).toEqual([['The second line.'], null]);
    vi.setSystemTime(Date.now() + 2 * minuteMs);
    expect(speech.activeExpressiveVoice).toBe('fish');
  });

  test('a stop cuts a stream off and is no failure', async () => {
    voice.pieceDelayMs = 20;
    say('fish', 'A long line that takes a good while to arrive in full.');
    // Waits for the first audio, so that the stop hits a stream that is under way.
    await eventually(() => expect(page.commandsOf('appendSpeechStream')).not.toEqual([]));
    speech.stop();
    // From here on any command for utterance 1 would be a leak from the stopped stream, and the
    // count of ended streams starts again from zero.
    page.commands.length = 0;
    say('fish', 'Next.');
    await streamsEnded(1);
    expect(page.commands).not.toContainEqual(expect.objectContaining({ utteranceId: 1 }));
    expect(speech.voiceFailureSince(0)).toBeNull();
  });
});

describe('live', () => {
  const reply = ['Sure, I can help you. Let me look', ' at it, okay? That is all'];

  // The live route is taken only if the remote config has liveStreaming switched on.
  beforeEach(() => remoteConfigService.refresh());

  test('a reply is one utterance, voiced at each sentence end', async () => {
    // A reply of cues alone takes no place in the queue, so the next one still gets id 1.
    say('fish', '[laughs]');
    say('fish', ...reply);
    await streamsEnded(1);
    expect(inCloud('live')).toEqual(['Sure, I can help you. ', 'Let me look at it, okay? ', 'That is all']);
    expect(page.commandsOf('beginSpeechStream')).toMatchObject([{ utteranceId: 1, fallbackText: '' }]);
    expect(page.commands.at(-1)).toEqual({ type: 'endSpeechStream', utteranceId: 1, hasFailed: false });
  });

  test('a line that ends is voiced while the reply stays open', async () => {
    write('fish', 'turning it up to 50');
    speech.endLine();
    await eventually(() => expect(inCloud('live')).toEqual(['turning it up to fifty']));
  });

  test.each<[string, () => unknown]>([
    ['(UNAUTHORIZED): Not signed in', () => accountService.signOut()],
    ['(CONNECT_FAILED): The live voice could not connect', () => cloud.traffic.fail('GET /voice/speech/live', 503)],
    ['(BAD_FORMAT): The live voice sent 8000 Hz', () => Object.assign(voice, { announcedSampleRate: 8000 })],
  ])('after %s, before any text, the reply goes to the cloud in sentences', async (failure, breakVoice) => {
    breakVoice();
    // Opening the reply connects at once, so the failure comes before any text was sent. That
    // rests the live voice but not the cloud voice.
    write('fish');
    await eventually(() => expect(speech.voiceFailureSince(0)).toContain(`live fish ${failure}`));
    speech.appendText('Here it is then. ');
    expect(page.commandsOf('beginSpeechStream')).toMatchObject([{ fallbackText: 'Here it is then.' }]);
  });

  test('a failure mid-reply repeats only what was not heard, and rests the live voice for five minutes', async () => {
    voice.liveFault = { kind: 'close', afterFlushes: 1 };
    write('fish', ...reply);
    // One end is the live stream's, the other that of "Let me look at it, okay?". "That is all" is
    // incomplete and waits as pending text, so the next piece completes it.
    await streamsEnded(2);
    speech.appendText(' for now.');
    speech.finishUtterance();
    await streamsEnded(3);
    expect(speech.voiceFailureSince(0)).toBe('live fish (CLOSED): The live voice closed (1011)');
    expect(inCloud('stream')).toEqual(['Let me look at it, okay?', 'That is all for now.']);

    voice.liveFault = null;
    say('fish', 'Too early.');
    // "Too early." is the fourth stream and goes out as a sentence. Only after this jump may a
    // reply go live again.
    vi.setSystemTime(Date.now() + 5 * minuteMs);
    say('fish', 'Live again.');
    await streamsEnded(5);
    expect([inCloud('stream').at(-1), inCloud('live').at(-1)]).toEqual(['Too early.', 'Live again.']);
  });

  test('after a crash of the audio page, the rest of a reply is spoken in sentences', async () => {
    write('fish', 'Sure, I can help you. ');
    page.crash();
    speech.appendText('Here is the rest.');
    speech.finishUtterance();
    await streamsEnded(1);
    expect(inCloud('stream')).toEqual(['Here is the rest.']);
    page.emit({ type: 'speechQueueDrained', lastUtteranceId: 2 });
    expect(speech.isSpeaking).toBe(false);
  });

  test('a finished reply that fails is made up for without touching the one being written', async () => {
    voice.liveFault = { kind: 'error', afterFlushes: 0 };
    say('fish', ...reply);
    write('deepgram', 'The next');
    // Text was sent and nothing was heard, so the cloud voice rests too and everything falls to
    // the device. The failed reply is no longer the open one, so its unfinished end is queued at
    // once and "The next" stays pending.
    await streamsEnded(1);
    speech.finishUtterance();
    expect(onDevice()).toEqual(['Sure, I can help you.', 'Let me look at it, okay?', 'That is all', 'The next']);
  });

  test('what was not heard is read again from the written text', async () => {
    voice.liveFault = { kind: 'error', afterFlushes: 0 };
    say('fish', 'It is 5 - 10 minutes away.');
    await streamsEnded(1);
    expect(onDevice()).toEqual(['It is five - ten minutes away.']);
  });

  test('a voice that stays silent for ten seconds is replaced by the device', async () => {
    installSilentVoice();
    write('fish', 'Is anybody there? Hel');
    await vi.advanceTimersByTimeAsync(9_999);
    expect(onDevice()).toEqual([]);
    await vi.advanceTimersByTimeAsync(1);
    // "Hel" is held back, since the reply is still open and may complete the word.
    expect(onDevice()).toEqual(['Is anybody there?']);
    expect(speech.voiceFailureSince(0)).toBe('live fish (TIMEOUT): No audio arrived in time');
  });

  test('a voice may wait for more text, but not fall silent once it has all of it', async () => {
    const { sendSecondOfSound } = installSilentVoice();
    write('fish', 'One moment. ');
    await vi.advanceTimersByTimeAsync(0);
    sendSecondOfSound();
    // A minute of silence is no failure here: what was sent has been voiced and the reply is still
    // open.
    await vi.advanceTimersByTimeAsync(minuteMs);
    speech.appendText('Here is what I have found out for you.');
    speech.finishUtterance();
    await vi.advanceTimersByTimeAsync(9_000);
    sendSecondOfSound();
    // 18,999 ms have passed since the reply was finished, but only 9,999 since the last sound,
    // which is what counts.
    await vi.advanceTimersByTimeAsync(9_999);
    expect(speech.voiceFailureSince(0)).toBeNull();
    // Moves the clock synchronously, so the checks below run before the replacement stream can end
    // as well.
    vi.advanceTimersByTime(1);
    expect(page.commandsOf('endSpeechStream')).toMatchObject([{ utteranceId: 1, hasFailed: true }]);
    expect(page.commandsOf('beginSpeechStream')[1]?.fallbackText).toBe('Here is what I have found out for you.');
  });
});

/** A live voice that starts and then says nothing by itself, on a clock that the test moves. */
function installSilentVoice() {
  // Set when a socket is constructed, so a reply must have connected before sendSecondOfSound is
  // called.
  let deliver: (data: string | ArrayBuffer) => void;
  class SilentSocket {
    static OPEN = 1;
    onmessage?: (event: { data: string | ArrayBuffer }) => void;

    constructor() {
      deliver = (data) => this.onmessage?.({ data });
      // Deferred because onmessage can be assigned only after the constructor returns. A message
      // delivered at once would be lost.
      queueMicrotask(() => deliver('{"type":"started"}'));
    }

    close(): void {}
  }
  vi.useFakeTimers();
  vi.spyOn(accountService, 'getAccessToken').mockResolvedValue('token');
  vi.stubGlobal('WebSocket', SilentSocket);
  // One second of 16-bit samples: at 24,000 Hz that is 48,000 bytes.
  return { sendSecondOfSound: () => deliver(new ArrayBuffer(cloudSpeechSampleRate * bytesPerSample)) };
}
