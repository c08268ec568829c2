/*
 * Records a microphone into memory: each block is stored and its level reported as it arrives, and
 * stopping joins the blocks into one array.
 */
import { sum } from '@common/numbers';
import { computeRootMeanSquare } from '@common/voice/pcm';
import { openCapture } from '../audio/captureGraph';
import { openMicrophone } from '../audio/microphones';

export interface VoiceRecorder {
  /** Closes the microphone and gives what it heard: mono, at the capture rate. */
  stop(): Float32Array;
  cancel(): void;
}

export async function startVoiceRecorder(
  preferredMicrophoneLabel: string | null,
  onLevel: (level: number) => void,
): Promise<VoiceRecorder> {
  const blocks: Float32Array[] = [];
  const capture = await openCapture(await openMicrophone(preferredMicrophoneLabel), (block) => {
    // Stored by reference, so this relies on the capture handing over a fresh array each time.
    blocks.push(block);
    onLevel(computeRootMeanSquare(block));
  });
  return {
    stop() {
      capture.close();
      return joinBlocks(blocks);
    },
    cancel: () => capture.close(),
  };
}

function joinBlocks(blocks: Float32Array[]): Float32Array {
  const samples = new Float32Array(sum(blocks.map((block) => block.length)));
  let offset = 0;
  for (const block of blocks) {
    // Blocks of 3 and 2 samples land at offsets 0 and 3, filling an array of 5.
    samples.set(block, offset);
    offset += block.length;
  }
  return samples;
}
