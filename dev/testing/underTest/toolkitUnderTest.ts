/*
 * Runs brain tools through the real toolkit and consent gate, with the desktop, the host and the
 * clock replaced. `run` starts a call and then moves the fake clock until the call answers,
 * passing new consent cards to the test on the way. A card reaches `cards` through the gate's
 * event, and the test answers it with `allow` or `decline`, which go back to the same gate. The
 * two sample screens serve both as the desktop's displays and as the host's captures, so the
 * geometry agrees.
 */
import type { ConsentRequest } from '@common/screen/consentRequest';
import { runPavuTool } from '@main/brain/tools/runPavuTool';
import type { ToolResult } from '@main/brain/tools/toolResult';
import type { MemoryStore } from '@main/memory/memoryStore';
import { ActionGate } from '@main/screen/consent/actionGate';
import { PavuToolkit } from '@main/toolkit/pavuToolkit';
import type { ToolkitHost } from '@main/toolkit/toolkitHost';
import type { ScreenInspector } from '@platform/api/displays';
import type { OperatingSystem } from '@platform/desktop';
import { onTestFinished, vi } from 'vitest';
import { fakeCapture } from '../fakes/fakeCapture';
import { fakeDisplay, installFakeDesktop } from '../fakes/fakeDesktop';

/** Screen 1 has two points to a screenshot pixel. Screen 3 lies to its left, one to one; screen 2 gave no picture. */
export const mainScreen = fakeCapture({
  displayBounds: { x: 0, y: 0, width: 800, height: 600 },
  screenshotWidthInPixels: 400,
  screenshotHeightInPixels: 300,
});
/**
 * Its bounds start at negative coordinates: pixel (100, 50) of this picture is the global point
 * (-400, -50).
 */
export const leftScreen = fakeCapture({
  label: 'screen 3 of 3 — secondary screen',
  screenNumber: 3,
  isCursorScreen: false,
  displayBounds: { x: -500, y: -100, width: 500, height: 400 },
  screenshotWidthInPixels: 500,
  screenshotHeightInPixels: 400,
});

/**
 * Without a `memoryStore` the host has null for one, and without `shouldAskBeforeActing` the gate
 * starts with asking turned off.
 */
interface ToolkitOptions {
  os?: OperatingSystem;
  shouldAskBeforeActing?: boolean;
  memoryStore?: MemoryStore;
}

/** The real toolkit and gate on a fake desktop, under a clock that skips every pause. */
export function toolkitUnderTest({ os, shouldAskBeforeActing = false, memoryStore }: ToolkitOptions = {}) {
  const displays = [mainScreen, leftScreen].map((screen) => fakeDisplay(screen.screenNumber, screen.displayBounds));
  const fake = installFakeDesktop({ os, displays });
  const inspector = fakeInspector();
  fake.inspector = inspector;
  // Faked before the gate and toolkit exist, so that timers they set are on this clock. Only these
  // three are replaced; promises and `setImmediate` run as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  onTestFinished(() => void vi.useRealTimers());

  const gate = new ActionGate(shouldAskBeforeActing);
  const cards: ConsentRequest[] = [];
  // The event can also come without a request, which adds no card.
  gate.on('consentChanged', (request) => request && cards.push(request));
  const host = fakeHost(gate, memoryStore ?? null);
  const toolkit = new PavuToolkit(host);

  /** Calls a tool as the brain does. `onCard` stands for the user, and without it a card times out. */
  async function run(name: string, input?: object, onCard?: (card: ConsentRequest) => void): Promise<ToolResult> {
    // A name counts as an app's tool when it has no lower-case letters: `SEND_MAIL` does,
    // `send_mail` does not.
    const apps = { isIntegrationTool: (tool: string) => tool === tool.toUpperCase() };
    const switches = { isComputerUseEnabled: true, areSparksEnabled: true };
    // Cards from earlier runs stay in the list. With two there already, `slice(2)` hands over just
    // those that this call brings up.
    let cardsSeen = cards.length;
    let result: ToolResult | undefined;
    // Not awaited, because the call may be waiting for a timer that only the loop below moves on.
    void runPavuTool({ toolkit, apps }, name, input, switches).then((answer) => (result = answer));
    while (!result) {
      // The async form also lets promises settle between timers. A pause of one second passes in
      // 20 rounds.
      await vi.advanceTimersByTimeAsync(50);
      for (const card of cards.slice(cardsSeen)) onCard?.(card);
      cardsSeen = cards.length;
    }
    return result;
  }

  // Both take a card, so either can be passed to `run` as `onCard`.
  const allow = ({ requestId }: ConsentRequest) => gate.respondToConsent(requestId, true);
  const decline = ({ requestId }: ConsentRequest) => gate.respondToConsent(requestId, false);
  return { fake, inspector, gate, cards, host, toolkit, run, allow, decline };
}

/**
 * The two mocks find no element until a test gives them an answer; the window, controls and text
 * lines are fixed.
 */
export function fakeInspector() {
  return {
    frontWindow: async () => ({ appName: 'Mail', title: 'Inbox', bounds: mainScreen.displayBounds }),
    focusedElement: vi.fn<ScreenInspector['focusedElement']>(async () => null),
    elementAt: vi.fn<ScreenInspector['elementAt']>(async () => null),
    controls: async () => [],
    textLines: async () => [],
  } satisfies ScreenInspector;
}

function fakeHost(actionGate: ActionGate, memoryStore: MemoryStore | null) {
  // Makes a new mock at each use, so calls to one tool are not counted for another.
  const handOff = () => vi.fn(() => ({ text: 'Handed over.' }));
  return {
    actionGate,
    memoryStore,
    emitOverlayEvent: vi.fn<ToolkitHost['emitOverlayEvent']>(),
    setHomeDisplay: vi.fn(),
    recordToolUse: vi.fn<ToolkitHost['recordToolUse']>(),
    scheduleAtSpokenOffset: vi.fn(),
    getLatestScreenCaptures: vi.fn(() => [mainScreen, leftScreen]),
    refreshScreenCaptures: vi.fn(async () => [mainScreen, leftScreen]),
    refineTarget: vi.fn<NonNullable<ToolkitHost['refineTarget']>>(async (target) => target.roughGlobalPoint),
    setActing: vi.fn(),
    isScreenLocked: () => false,
    prepareForSyntheticInput: vi.fn(async () => {}),
    // Goes through to the test's store, and does nothing when there is none.
    forgetFact: async (id) => memoryStore?.forget('fact', id),
    noteMemoryWritten: vi.fn(),
    prepareIntegrationCall: vi.fn<ToolkitHost['prepareIntegrationCall']>(),
    runMeetingsTool: handOff(),
    runWhisperTool: handOff(),
    runPlaceTool: handOff(),
    giveToDesk: handOff(),
    startBackgroundAgent: handOff(),
    handleSparkRequest: handOff(),
    startDailyBrief: handOff(),
    startWatching: handOff(),
  } satisfies ToolkitHost;
}
