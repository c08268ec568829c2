import type { CallSource } from '@common/voice/audioProtocol';
import { recognizer } from '@dev/cloud/recognition/recognizer';
import { eventually, until } from '@dev/testing/eventually';
import { installFakeAudioPage, soundChunks } from '@dev/testing/fakes/fakeAudioPage';
import { signedInCloud } from '@dev/testing/signedInCloud';
import { AdaptiveTranscriptionProvider } from '@main/voice/recognition/adaptiveTranscriptionProvider';
import { expect, onTestFinished, test, vi } from 'vitest';
import { CallListener } from './callListener';

/** A call whose two sides stream to the stand-in's live recognizer. */
async function liveCall() {
  const cloud = await signedInCloud();
  const audio = installFakeAudioPage();
  const transcriptionProvider = new AdaptiveTranscriptionProvider();
  transcriptionProvider.isCloudTranscriptionEnabled = true;
  const listener = new CallListener({
    transcriptionProvider,
    canStreamLive: () => true,
    keyterms: () => ['Pavu'],
    preferredMicrophoneLabel: () => null,
  });
  onTestFinished(() => void listener.stop());
  // Left pending so that the audio page's answer can be emitted while `start` is waiting for it.
  const starting = listener.start();
  audio.emit({ type: 'callListeningStarted', isSystemAudioCaptured: true });
  await starting;
  const changes = vi.fn();
  listener.on('change', changes);
  // One change for each side whose socket started. The handler is added after `start`, so the
  // earlier changes to starting and listening aren't counted.
  await eventually(() => expect(changes).toHaveBeenCalledTimes(2));

  const heard = cloud.stateOf(recognizer);
  const play = (source: CallSource, level: number, count: number) => {
    for (const pcm16Data of soundChunks(level, count)) audio.emit({ type: 'callAudioChunk', source, pcm16Data });
  };
  // The sockets connect in either order; sound tells which is theirs.
  play('them', 0, 20);
  // Two loud chunks open the gate after the silence. Nothing is played for the user's side, so the
  // socket that reaches four chunks must be theirs.
  play('them', 0.2, 2);
  const theirs = await until(() => heard.received.find(({ chunks }) => chunks.length === 4));
  return {
    listener,
    audio,
    heard,
    play,
    theirs,
    sendTheirWords: (text: string, isFinal: boolean) => theirs.socket?.send({ type: 'transcript', text, isFinal }),
    expectLines: (...lines: string[]) =>
      eventually(() => expect(listener.transcript.map(({ text }) => text)).toEqual(lines)),
    expectTheirInterim: (text: string) => eventually(() => expect(listener.state.interim.them).toBe(text)),
  };
}

test('their words show while spoken, and a question is a line without waiting for the pause', async () => {
  const call = await liveCall();
  call.sendTheirWords('Tell me,', true);
  call.sendTheirWords('why do', false);
  await call.expectTheirInterim('Tell me, why do');
  // A final text takes the place of the guess instead of following it, so "why do" isn't repeated.
  // It ends in a question mark, which finishes the line without `speechFinal`.
  call.sendTheirWords('why do you ask?', true);
  await call.expectLines('Tell me, why do you ask?');
  expect(call.listener.state.interim.them).toBe('');
});

test('a guess that the recognizer takes back leaves the panel', async () => {
  const call = await liveCall();
  let shown = '';
  call.listener.on('change', ({ interim }) => {
    shown = interim.them;
  });
  call.sendTheirWords('uh huh', false);
  await eventually(() => expect(shown).toBe('uh huh'));
  // An empty final text wipes the guess, and the end of speech then finds no words: the panel gets
  // a change, but the transcript gets no line.
  call.theirs.socket?.send({ type: 'transcript', text: '', isFinal: true, speechFinal: true });
  await eventually(() => expect(shown).toBe(''));
  expect(call.listener.transcript).toEqual([]);
});

test('words that the recognizer never ends become a line once the gate has stayed closed', async () => {
  const call = await liveCall();
  // Having settled one line, the stand-in reports no further end of speech.
  call.theirs.socket?.say('');
  // Six quiet chunks are as long as the gate's tail, so it closes. Words that arrive behind a
  // closed gate start the 1500 ms settle timer, and that is what makes the line here.
  call.play('them', 0, 6);
  call.sendTheirWords('and that is that', false);
  await call.expectLines('and that is that');
});

test('while Pavu speaks nothing of their side is sent or kept', async () => {
  const call = await liveCall();
  call.sendTheirWords('half a', false);
  await call.expectTheirInterim('half a');
  call.listener.setPavuSpeaking(true);
  call.play('them', 0.2, 10);
  // Can be checked at once, because the state is read from the side itself and not from the
  // throttled change event.
  expect(call.listener.state.interim.them).toBe('');

  call.listener.setPavuSpeaking(false);
  call.theirs.socket?.say('Back again.');
  await call.expectLines('Back again.');
  // Still the four chunks from the setup: none of the ten loud ones played during the pause got
  // through.
  expect(call.theirs.chunks).toHaveLength(4);
});

test('a side whose socket fails keeps its words and goes on per utterance, off the record', async () => {
  // Spied on before the call begins, so that everything logged during it is checked at the end.
  const log = vi.spyOn(console, 'log');
  const call = await liveCall();
  call.sendTheirWords('The tangerine', false);
  call.theirs.socket?.send({ type: 'error', code: 'BUSY', message: 'Try later' });
  await call.expectLines('The tangerine');
  // One working socket is enough for `isLive`, and the user's side still has its own.
  expect(call.listener.state.isLive).toBe(true);

  call.heard.script.push('is marmalade.');
  call.play('them', 0.2, 2);
  // The first two entries are the live sockets, so the third is the per-utterance session that
  // takes over. The six loud chunks give it speech, and the six quiet ones are the silence that
  // ends the utterance.
  await until(() => call.heard.received[2]?.chunks.length);
  call.play('them', 0.2, 6);
  call.play('them', 0, 6);
  await until(() => call.listener.formatCallBlock().includes('is marmalade.'));
  expect(log.mock.calls.join()).not.toMatch(/tangerine|marmalade/);
});

test('the brain is no longer told that it hears both sides once the system audio has ended', async () => {
  const { listener, audio } = await liveCall();
  const changes = vi.fn();
  listener.on('change', changes);
  audio.emit({ type: 'callSystemAudioEnded' });
  expect(changes).toHaveBeenCalledWith(expect.objectContaining({ phase: 'listening', isSystemAudioCaptured: false }));
  expect(listener.formatCallBlock()).toContain("you hear only the user's side");
});
