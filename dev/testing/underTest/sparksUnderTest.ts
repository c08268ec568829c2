/*
 * Runs background sparks through a real `AgentManager` whose model client talks to the scripted
 * brain from `brainUnderTest`. A test scripts the brain, calls `spawn`, and then waits with
 * `until` or `untilAsked`, since a spark works on after `spawn` has returned its id. The host is
 * made of mocks, and it outlives a restart, so its recorded calls and the brain's add up over both
 * managers.
 */
import type { BrainId } from '@common/brain/brainState';
import { emptyCloudState } from '@common/shell/cloudState';
import type { AgentDetail } from '@common/sparks/agentDetail';
import type { AgentStatus } from '@common/sparks/agentsState';
import { AgentManager } from '@main/sparks/agentManager';
import type { AgentManagerHost } from '@main/sparks/manager/agentManagerHost';
import type { AgentSpawnOptions } from '@main/sparks/manager/newSpark';
import type { CapturedScreenContext } from '@main/sparks/manager/screenContextSource';
import { expect, onTestFinished, vi } from 'vitest';
import { eventually } from '../eventually';
import { fakeCapture } from '../fakes/fakeCapture';
import { brainUnderTest } from './brainUnderTest';

const sampleScreenContext: CapturedScreenContext = {
  context: { capturedAt: 1, appName: 'Safari', windowTitle: 'Desks', browserTab: null, screenshotThumbnail: null },
  screenshot: fakeCapture({ imageData: Buffer.from('jpeg') }),
};

/** The real manager, store, tools and brain client, against the stand-in's strict brain. */
export async function sparksUnderTest(brainId: BrainId = 'cloud') {
  const { cloud, brain, client } = await brainUnderTest(brainId);
  // Where a test's script ends, so does the spark. The demo's would go on to ask a question.
  brain.answer(() => true, 'Nothing to add.');
  // `satisfies` checks the host against the interface but keeps the mock types, so tests can still
  // change what a function returns.
  const host = {
    screenContext: {
      captureAgentScreenContext: vi.fn(async () => sampleScreenContext),
      withBrowserTab: vi.fn(async (captured: CapturedScreenContext) => captured),
    },
    buildAgentBrain: vi.fn<AgentManagerHost['buildAgentBrain']>(() => client),
    getMemoryStore: vi.fn<AgentManagerHost['getMemoryStore']>(() => null),
    getPlacesManager: vi.fn<AgentManagerHost['getPlacesManager']>(() => null),
    getCloudState: vi.fn(() => emptyCloudState),
    announceSpark: vi.fn(),
    openControlCenter: vi.fn(),
  } satisfies AgentManagerHost;

  let manager = new AgentManager(host);
  // Reads the variable when the test ends, so it shuts down the manager of the last restart.
  onTestFinished(() => manager.shutdown());

  function detailOf(agentId: string): AgentDetail {
    // `expect.unreachable` throws, so an unknown id fails the test and the return type needs no
    // null.
    return manager.reader.getDetail(agentId) ?? expect.unreachable(`There is no spark ${agentId}`);
  }

  return {
    cloud,
    brain,
    host,
    detailOf,
    // A getter, because `restart` replaces the manager; a plain property would go on giving the
    // first one.
    get manager() {
      return manager;
    },
    spawn(options: Partial<AgentSpawnOptions> = {}): string {
      return manager.spawn({ task: 'find a desk', useScreenContext: false, ...options }) ?? expect.unreachable();
    },
    /** Waits until the spark has the status. */
    async until(agentId: string, status: AgentStatus): Promise<AgentDetail> {
      await eventually(() => expect(detailOf(agentId).summary).toMatchObject({ status }));
      return detailOf(agentId);
    },
    // Counts all requests since the brain was set up, so after two earlier ones the next is
    // awaited with 3.
    untilAsked: (count: number) => eventually(() => expect(brain.asked).toHaveLength(count)),
    /** Quits, and starts again on the same files. */
    async restart(): Promise<void> {
      manager.shutdown();
      // Gives callbacks that are already queued one turn of the event loop before a new manager is
      // built.
      await new Promise(setImmediate);
      manager = new AgentManager(host);
    },
  };
}
