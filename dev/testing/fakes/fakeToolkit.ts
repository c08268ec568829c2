import type { TurnToolkit } from '@main/brain/tools/turnToolkit';
import { vi } from 'vitest';

/** A toolkit on which every tool works and does nothing. Looking gives a picture. */
export function fakeToolkit() {
  const images = [{ mimeType: 'image/jpeg', base64Data: 'AAAA' }];
  return {
    isWaitingForUser: false,
    drawing: { runBeat: vi.fn<TurnToolkit['drawing']['runBeat']>() },
    beginDrawing: vi.fn<TurnToolkit['beginDrawing']>(),
    runTool: vi.fn<TurnToolkit['runTool']>(({ type }) => ({
      text: 'Done.',
      ...(type === 'look_at_screen' && { images }),
    })),
    runIntegrationTool: vi.fn<TurnToolkit['runIntegrationTool']>(async () => ({ text: 'Done.' })),
  };
}
