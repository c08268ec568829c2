import type { BrainId } from '@common/brain/brainState';
import { PavuAgent } from '@main/brain/pavuAgent';
import type { ConnectedAppsSource } from '@main/brain/tools/turnToolkit';
import type { TurnInput, TurnOptions, TurnScreen } from '@main/brain/turn/turnInput';
import { fakeToolkit } from '../fakes/fakeToolkit';
import { brainUnderTest } from './brainUnderTest';

export const sampleScreen: TurnScreen = {
  imageData: Buffer.from('jpeg'),
  label: 'main',
  screenNumber: 1,
  screenshotWidthInPixels: 1280,
  screenshotHeightInPixels: 800,
  displayBounds: { x: 0, y: 0, width: 1440, height: 900 },
};

/** The real agent and client against the stand-in's strict brain, with a toolkit that only takes notes. */
export async function agentUnderTest(brainId?: BrainId, apps?: ConnectedAppsSource) {
  const { cloud, brain, client } = await brainUnderTest(brainId);
  const toolkit = fakeToolkit();
  const agent = new PavuAgent(toolkit, apps);
  const heard: string[] = [];

  /** Runs a turn, and answers all that Pavu said in it. */
  async function say(userText: string, input?: Partial<TurnInput>, options?: Partial<TurnOptions>): Promise<string> {
    const turnInput: TurnInput = {
      userText,
      memoryContext: '',
      sparksContext: '',
      placesContext: '',
      deskContext: '',
      callContext: '',
      screenHints: '',
      screenCaptures: [sampleScreen],
      turnId: 'q_1',
      signal: new AbortController().signal,
      onTextDelta: (text) => heard.push(text),
      ...input,
    };
    const turnOptions = { isComputerUseEnabled: true, areSparksEnabled: true, ...options };
    return (await agent.runTurn(client, turnInput, turnOptions)).fullText;
  }

  /** The last text of each message that the latest request held. */
  const lastConversation = () => brain.asked.at(-1)?.messages.flatMap(({ texts }) => texts.slice(-1));
  return { cloud, brain, toolkit, agent, heard, say, lastConversation };
}
