/*
 * Runs a real DeskLive against a signed-in test cloud, a fake relay socket and hand-driven timers.
 * A test starts a take-over, plays the relay by dispatching messages, closures or errors on the
 * socket, then compares the state with what was sent. Delivery is synchronous, so expectations can
 * follow at once. The sockets opened are listed in a static array, which is emptied for each test.
 */
import type { DeskFrame } from '@common/desk/deskLive';
import { signedInCloud } from '@dev/testing/signedInCloud';
import { afterEach, expect, it, vi } from 'vitest';
import { DeskLive } from './deskLive';

/**
 * DeskLive compares `readyState` with `WebSocket.OPEN`, and this class replaces that global, so it
 * needs the static constant as well as the instance field.
 */
class FakeSocket extends EventTarget {
  static readonly OPEN = 1;
  static opened: FakeSocket[] = [];
  readyState = FakeSocket.OPEN;
  readonly sent: unknown[] = [];

  constructor() {
    super();
    FakeSocket.opened.push(this);
  }

  send(text: string): void {
    this.sent.push(JSON.parse(text));
  }

  /**
   * The event fires within the call, so DeskLive has to let go of its socket before closing it, or
   * its own closing would count as a lost connection.
   */
  close(): void {
    this.readyState = 3;
    this.dispatchEvent(new Event('close'));
  }

  receive(...messages: object[]): void {
    for (const message of messages) this.dispatchEvent(new MessageEvent('message', { data: JSON.stringify(message) }));
  }
}

async function liveUnderTest() {
  const cloud = await signedInCloud();
  FakeSocket.opened = [];
  vi.stubGlobal('WebSocket', FakeSocket);
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const live = new DeskLive();
  // Gives the newest socket, and fails the test when the start opened none.
  async function start(site = 'shop.example'): Promise<FakeSocket> {
    await live.start(site);
    return FakeSocket.opened.at(-1) ?? expect.unreachable();
  }
  return { cloud, live, start };
}

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('passes frames and input only while live, and answers pings', async () => {
  const { live, start } = await liveUnderTest();
  const frames: DeskFrame[] = [];
  live.on('frame', (frame) => frames.push(frame));
  const relay = await start('https://www.shop.example/cart');
  // The site is the one in the cloud's answer, which replaces the address that was passed in.
  expect(live.currentState).toMatchObject({ status: 'waiting', site: 'shop.example' });

  // Neither gets through: a frame is dropped until the status is "live", and "news" is no known
  // type.
  relay.receive({ type: 'frame', data: 'early' }, { type: 'news' });
  live.send({ type: 'text', text: 'early' });
  // The frame without data is dropped whole. The next one is kept with the default size, as a
  // width of 0 isn't positive and the height is absent.
  relay.receive({ type: 'ready' }, { type: 'frame' }, { type: 'frame', data: 'QQ==', width: 0 }, { type: 'ping' });
  live.send({ type: 'text', text: 'hello' });
  // Well past the 130 seconds allowed for connecting: "ready" must have stopped that timer.
  vi.advanceTimersByTime(200_000);

  expect(frames).toEqual([{ src: 'data:image/jpeg;base64,QQ==', width: 1280, height: 800 }]);
  expect(relay.sent).toEqual([{ type: 'pong' }, { type: 'text', text: 'hello' }]);
  expect(live.currentState.status).toBe('live');
});

it('follows a guide through its questions', async () => {
  const { live, start } = await liveUnderTest();
  const relay = await start();
  // Bad fields are replaced one by one: "pin" becomes "text", the absent label "Value" and "two"
  // 0, while `of` stays 3.
  const ask = { type: 'ask', field: 'pin', step: 'two', of: 3 };

  relay.receive({ type: 'ready' }, { type: 'focus', field: 'otp' }, ask, { type: 'recipe', instruction: 'Tap yes' });
  expect(live.currentState).toMatchObject({
    focus: { field: 'otp', label: '' },
    ask: { field: 'text', label: 'Value', step: 0, of: 3 },
    progress: { state: 'running', instruction: 'Tap yes' },
  });
  // The question goes as soon as its answer is sent, without a word from the relay.
  live.send({ type: 'value', text: '1234', submit: true });
  expect(live.currentState.ask).toBeNull();

  // An unknown focus field counts as no focus. Being stuck withdraws the open question and the
  // instruction, and asks for a report.
  relay.receive(ask, { type: 'focus', field: 'pin' }, { type: 'recipe', state: 'stuck', instruction: 'Tap yes' });
  expect(live.currentState).toMatchObject({
    focus: null,
    ask: null,
    isReportAsked: true,
    progress: { instruction: null },
  });
  live.send({ type: 'report', screenshot: false });
  expect(live.currentState.isReportAsked).toBe(false);
});

it.each<[string, (relay: FakeSocket) => void]>([
  ["Your Desk didn't come online.", () => vi.advanceTimersByTime(130_000)],
  [
    "Your Desk is awake but didn't join.",
    (relay) => {
      // Changes the text of the time-out, but doesn't extend the time.
      relay.receive({ type: 'waiting', isDeskOnline: true });
      vi.advanceTimersByTime(130_000);
    },
  ],
  ['The connection closed before your Desk joined.', (relay) => relay.close()],
  ["Couldn't reach Pavu Cloud's relay.", (relay) => relay.dispatchEvent(new Event('error'))],
  ['The session failed.', (relay) => relay.receive({ type: 'error' })],
])('fails with "%s"', async (message, happen) => {
  const { live, start } = await liveUnderTest();
  const relay = await start();
  happen(relay);
  expect(live.currentState).toMatchObject({
    status: 'error',
    site: 'shop.example',
    message: expect.stringContaining(message),
  });
  expect(relay.readyState).not.toBe(FakeSocket.OPEN);
});

it("ends on the user's word when the relay does not confirm it", async () => {
  const { live, start } = await liveUnderTest();
  const relay = await start();
  relay.receive({ type: 'ready' });
  // The status stays "live" for three seconds so that the relay can confirm; then the user's own
  // word is taken.
  live.end(false, true);
  expect(relay.sent).toEqual([{ type: 'end', signedIn: false, trouble: true }]);
  expect(live.currentState.status).toBe('live');
  vi.advanceTimersByTime(3000);
  expect(live.currentState).toMatchObject({ status: 'ended', signedIn: false, message: null });
});

it('keeps a replaced take-over from touching its successor', async () => {
  const { live, start } = await liveUnderTest();
  const old = await start();
  old.receive({ type: 'ready' });
  const next = await start('next.example');
  next.receive({ type: 'ready' });

  // The old socket is no longer the current one, so this must not end the new session. After three
  // seconds without a closure it is closed.
  old.receive({ type: 'ended', signedIn: true });
  vi.advanceTimersByTime(3000);

  expect(old.sent).toEqual([{ type: 'end', signedIn: null }]);
  expect(old.readyState).not.toBe(FakeSocket.OPEN);
  expect(live.currentState).toMatchObject({ status: 'live', site: 'next.example' });
});

it('does not open the relay for a take-over that was dismissed while starting', async () => {
  const { cloud, live } = await liveUnderTest();
  const release = cloud.traffic.hold('POST /me/desk/live');
  const starting = live.start('shop.example');
  // Comes while the request is held, so the start finds its signal aborted and returns without an
  // error.
  live.dismiss();
  release();
  await starting;
  expect(FakeSocket.opened).toEqual([]);
  expect(live.currentState.status).toBe('idle');
});

it('tells both the caller and the panel when the cloud refuses', async () => {
  const { live } = await liveUnderTest();
  await expect(live.start('nowhere')).rejects.toThrow("That doesn't look like a site.");
  expect(live.currentState).toMatchObject({ status: 'error', message: "That doesn't look like a site." });
});
